/*
 * Shows the subtitles of a recording while it plays. Start looks up the lines by the emitter's
 * kind and name and sets the clock to zero; each Advance then adds the step's time and shows the
 * next line once it is due. While lines remain, a death among the speakers can stop the sound and
 * end them early. No current list means there is nothing to show.
 */
#include "world/speech/CueScriptPlayer.h"

#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/Storyteller.h"
#include "world/EntitySearch.h"
#include "world/sound/SoundInstance.h"

#include <algorithm>
#include <fmt/format.h>

namespace {

// Some people stand in a level twice, for two parts of its story.
bool LiesDead(int32_t speaker) {
    bool isDead = false;
    for (const Entity* entity : ActiveEntities()) {
        const Character* person = entity->AsActor();
        if (!person || person->person != speaker) continue;
        // One living double is enough for false; somebody who isn't in the level isn't dead
        // either.
        if (person->IsAlive()) return false;
        isDead = true;
    }
    return isDead;
}

} // namespace

std::string CueList::TextKey(size_t line) const {
    return fmt::format("cue_{}_{}", recording, line);
}

bool CueList::IsOfTheDead() const {
    if (event != StoryEvent::None) return false;
    return std::ranges::any_of(cues, [](const Cue& cue) { return LiesDead(cue.speaker); });
}

const CueList* CueScriptPlayer::FindLines(int32_t kind, std::string_view recording) {
    const std::span<const CueList> lists = AllCueLists();
    const auto found = std::ranges::find_if(
        lists, [&](const CueList& list) { return recording == fmt::format("talk/{}.snd", list.recording); });
    // The name has matched by now, but the lines still count only if the right kind of entity
    // plays them.
    if (found == lists.end()) return nullptr;
    const CueSource source = kind == Kinds::CameraPoint ? CueSource::Film : CueSource::Emitter;
    return found->source == source ? &*found : nullptr;
}

void CueScriptPlayer::Start(Entity& emitter, std::shared_ptr<SoundInstance> sound) {
    const CueList* found = FindLines(emitter.kindId, emitter.givenName);
    if (!found) return;
    recording = std::move(sound);
    current = found;
    clock = 0;
    next = 0;
    if (found->event != StoryEvent::None) Story().OnStoryEvent(found->event);
}

void CueScriptPlayer::Reset() {
    current = nullptr;
    recording = nullptr;
}

bool CueScriptPlayer::IsInterrupted() {
    if (!recording || !current->IsOfTheDead()) return false;
    recording->Stop();
    Reset();
    return true;
}

void CueScriptPlayer::Advance(float seconds) {
    // The order matters, as IsInterrupted reads current.
    if (!current || IsInterrupted()) return;
    clock += seconds;
    // A list needs at least one cue. Two that fall due together are shown in successive steps.
    const Cue& cue = current->cues[next];
    if (clock < cue.time) return;
    bool isPlayer = cue.speaker == Person::Traveller;
    ShowInHud(News::Subtitle{.speaker = CharacterNames::DisplayName(cue.speaker),
                             .table = "CueScriptTexts",
                             .text = current->TextKey(next),
                             .colour = isPlayer ? SpeakerColour::Player : SpeakerColour::Friend});
    if (++next == current->cues.size()) current = nullptr;
}
