/*
 * Makes up for a film that wasn't seen to its end, so that the level can go on. Voice cues and
 * subtitles are cut first, then what the film's cast would still have done on this map is done at
 * once, and last a table gives the story event and perhaps the way out. All of it goes by map name
 * and film label, so renaming either in a map silently cuts the link.
 */
#include "story/films/FilmOutcomes.h"

#include "characters/base/Actor.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/MapDescriptor.h"
#include "entities/Storyteller.h"
#include "objects/triggers/MapProgress.h"
#include "player/PlayerEntity.h"
#include "story/films/Film.h"
#include "story/objectives/ObjectiveTracker.h"
#include "world/DelayedUse.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/speech/VoiceLineBank.h"

namespace {

// The first row that fits wins, so a row with a film's label must stand before the one for any
// film of its map. On birch_3, film_last gives BellsExplained and the player leaves; another film
// there gives BellsMentioned and he stays.
constexpr FilmOutcome Outcomes[] = {
    {"opening_0", "", {}, "amber_0"},
    {"amber_8", "", {}, "birch_0"},
    {"birch_2", "", StoryEvent::VaultKeyMentioned, ""},
    {"birch_3", "film_last", StoryEvent::BellsExplained, "copper_0"},
    {"birch_3", "", StoryEvent::BellsMentioned, ""},
    {"copper_2", "", StoryEvent::FilmOfCopper, "copper_3"},
    {"dune_3", "", StoryEvent::FilmOfDune, "dune_4"},
    {"dune_6", "", StoryEvent::FilmOfDune, "ember_0"},
    {"ember_4", "", StoryEvent::FilmOfEmber, "fjord_0"},
    {"granite_2", "", StoryEvent::GameFinished, "epilogue_0"},
    {"granite_1", "film_close", StoryEvent::LastHallReached, "granite_2"},
    {"epilogue_0", "", {}, "ending_0"},
};

void RemoveFirst(int32_t kind) {
    if (Entity* found = World().FindNextByKind(1, kind)) World().Free(*found);
}

// The one to this map, or the first. Who would have used it later mustn't do so any more.
void LeaveMap(std::string_view mapName = {}) {
    Entity* exit = World().FindNextByKind(1, MapExit::Kind);
    // Without a name the first exit is taken. With a name that no exit leads to, the search ends
    // at null and the player stays.
    while (exit && !mapName.empty() && exit->targetMapName != mapName)
        exit = World().FindNextByKind(exit->slotIndex + 1, MapExit::Kind);
    if (!exit) return;
    for (Entity* firing : EntitiesOfKind(DelayedUse::Kind))
        if (firing->targetLabel == exit->label) World().Free(*firing);
    exit->BeUsed(nullptr, Player());
}

// Actors who leave before the end of the film go at once.
void FinishFilmOfBirch() {
    for (Entity* firing : EntitiesOfKind(DelayedUse::Kind)) {
        if (firing->targetLabel != "film_end") continue;
        // Its think is called now instead of when it is due, which removes the cast. The others
        // would only use film_end later.
        if (firing->removeLabel == "film_cast") firing->think(*firing);
        else World().Free(*firing);
    }
}

} // namespace

std::span<const FilmOutcome> FilmOutcomes() {
    return Outcomes;
}

void Film::ApplyOutcome() {
    const std::string_view map = Level().mapName;
    VoiceLines().cuePlayer.Reset();
    ShowInHud({.kind = HudEventKind::SubtitlesCut});

    if (map == "amber_0") {
        for (int32_t actor : {Person::FirstClerk, Person::SecondClerk, Person::Ansel})
            if (Character* character = Story().FindCharacter(actor)) World().Free(*character);
    }
    if (map == "amber_1" && label == "film_away") LeaveMap("amber_8");
    if (map == "birch_2") FinishFilmOfBirch();
    if (map == "birch_3" && label != "film_last") RemoveFirst(Kinds::Aeroplane);
    if (map == "granite_1" && label == "film_break") CleanUpGranite();

    for (const FilmOutcome& outcome : Outcomes) {
        if (outcome.map != map || (!outcome.film.empty() && outcome.film != label)) continue;
        Objectives().OnStoryEvent(outcome.storyEvent);
        // The row's map name only tells that he leaves; the exit itself is the first one found.
        if (!outcome.nextMap.empty()) LeaveMap();
        return;
    }
}

// Some of its characters are gone then, and others begin to act.
void Film::CleanUpGranite() {
    RemoveFirst(Kinds::Gulls);
    // Dropped before any actor is used below, so that a delayed use which this sets off isn't
    // dropped too.
    for (Entity* firing : EntitiesOfKind(DelayedUse::Kind))
        World().Free(*firing);
    for (int32_t slot = 1; slot < World().GetEntityCount(); ++slot) {
        auto* actor = dynamic_cast<Actor*>(World().GetEntity(slot));
        if (!actor || !actor->isActive) continue;
        if (actor->label == "film_gone") World().Free(*actor);
        else if (actor->label == "film_go") actor->BeUsed(nullptr, Player());
    }
    Entity* voice = World().FindNextByLabel(1, "film_voice");
    // Without the voice, answersUse stays as it is and no story event is reported.
    if (!voice) return;
    World().Free(*voice);
    answersUse = false;
    Objectives().OnStoryEvent(StoryEvent::LastHallMentioned);
}
