/*
 * Brings a map to the state that follows a scripted sequence, chosen by map name and sequence
 * label. ApplyOutcome resets the voice cues and cuts the subtitles, then changes the entities of
 * maps that need special treatment. Last it takes the first fitting row of a table, which reports
 * a story event and may use a map exit. Uses still waiting in DelayedUse entities are run early or
 * freed, so that they don't act on the map after the film is over.
 */
#include "characters/base/AnimatedMonster.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/MapDescriptor.h"
#include "entities/StoryHooks.h"
#include "objects/triggers/MapProgress.h"
#include "player/PlayerEntity.h"
#include "story/objectives/ObjectiveTracker.h"
#include "story/sequences/ScriptedSequence.h"
#include "story/StoryScripts.h"
#include "world/DelayedUse.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/speech/VoiceLineBank.h"

// What films bring about in the game's own maps, when nobody sees them to the end.

namespace {

struct Outcome {
    std::string_view map;
    std::string_view sequence; // its label; empty: any
    StoryEvent storyEvent;
    bool leavesMap;
};

// The first fitting row wins, so a row with a label must stand before the row of the same map
// without one. In birch_3, "film_last" gives BellsExplained and every other label falls through to
// BellsMentioned.
constexpr Outcome Outcomes[] = {
    {"opening_0", "", {}, true},
    {"amber_8", "", {}, true},
    {"birch_2", "", StoryEvent::VaultKeyMentioned, false},
    {"birch_3", "film_last", StoryEvent::BellsExplained, true},
    {"birch_3", "", StoryEvent::BellsMentioned, false},
    {"copper_2", "", StoryEvent::FilmOfCopper, true},
    {"dune_3", "", StoryEvent::FilmOfDune, true},
    {"dune_6", "", StoryEvent::FilmOfDune, true},
    {"ember_4", "", StoryEvent::FilmOfEmber, true},
    {"granite_2", "", StoryEvent::GameFinished, true},
    {"granite_1", "film_close", StoryEvent::LastHallReached, true},
    {"epilogue_0", "", {}, true},
};

void RemoveFirst(int32_t kind) {
    if (Entity* found = World().FindNextByKind(1, kind)) World().Free(*found);
}

// The one to this map, or the first. Who would have used it later mustn't do so any more.
void LeaveMap(std::string_view mapName = {}) {
    Entity* exit = World().FindNextByKind(1, MapExit::Kind);
    // Without a name the first exit is kept. With one, the search goes on from the next slot until
    // the target fits or no exit is left.
    while (exit && !mapName.empty() && exit->targetMapName != mapName)
        exit = World().FindNextByKind(exit->slotIndex + 1, MapExit::Kind);
    // Without a fitting exit nothing changes, and the waiting uses are kept.
    if (!exit) return;
    for (Entity* firing : EntitiesOfKind(DelayedUse::Kind))
        if (firing->targetLabel == exit->label) World().Free(*firing);
    exit->DispatchUse(nullptr, Player());
}

// Actors who leave before the end of the film go at once.
void FinishFilmOfBirch() {
    for (Entity* firing : EntitiesOfKind(DelayedUse::Kind)) {
        if (firing->targetLabel != "film_end") continue;
        // The use that removes "film_cast" runs now instead of at its time. Others aimed at
        // "film_end" are freed without firing.
        if (firing->removeLabel == "film_cast") firing->RunThink();
        else World().Free(*firing);
    }
}

} // namespace

void ScriptedSequence::ApplyOutcome() {
    const std::string_view map = Level().mapName;
    VoiceLines().cuePlayer.Reset();
    ShowInHud({.kind = HudEventKind::SubtitlesCut});

    if (map == "amber_0") {
        for (int32_t actor : {Person::FirstClerk, Person::SecondClerk, Person::Ansel})
            if (Entity* character = Story().FindCharacter(actor)) World().Free(*character);
    }
    // amber_1 has no row in the table, so its exit is taken here. The target is named because
    // LeaveMap would otherwise take the first exit it finds.
    if (map == "amber_1" && label == "film_away") LeaveMap("amber_8");
    if (map == "birch_2") FinishFilmOfBirch();
    // Divides the films by label just as the two birch_3 rows of the table do.
    if (map == "birch_3" && label != "film_last") RemoveFirst(Kinds::Aeroplane);
    // The table's granite_1 row is for "film_close" only, so this film reports its story event
    // from CleanUpGranite.
    if (map == "granite_1" && label == "film_break") CleanUpGranite();

    for (const Outcome& outcome : Outcomes) {
        if (outcome.map != map || (!outcome.sequence.empty() && outcome.sequence != label)) continue;
        Objectives().OnStoryEvent(outcome.storyEvent);
        if (outcome.leavesMap) LeaveMap();
        return;
    }
}

// Some of its characters are gone then, and others begin to act.
void ScriptedSequence::CleanUpGranite() {
    RemoveFirst(Kinds::Gulls);
    // Every waiting use goes, whatever its target. This comes before the actors are used below, so
    // that nothing they set going is freed with the old ones.
    for (Entity* firing : EntitiesOfKind(DelayedUse::Kind))
        World().Free(*firing);
    for (int32_t slot = 1; slot < World().GetEntityCount(); ++slot) {
        auto* actor = dynamic_cast<AnimatedMonster*>(World().GetEntity(slot));
        // The cast gives null for entities of other classes, so only active monsters are compared
        // by label.
        if (!actor || !actor->isActive) continue;
        if (actor->label == "film_gone") World().Free(*actor);
        else if (actor->label == "film_go") actor->DispatchUse(nullptr, Player());
    }
    Entity* voice = World().FindNextByLabel(1, "film_voice");
    // Without the voice, the use handler stays and LastHallMentioned isn't reported; the changes
    // above have been made all the same.
    if (!voice) return;
    World().Free(*voice);
    useHandler = UseId::None;
    Objectives().OnStoryEvent(StoryEvent::LastHallMentioned);
}
