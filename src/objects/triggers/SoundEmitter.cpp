/*
 * Plays a sound once per use, or switches a loop on and off. The constructor turns the map keys
 * into a sound event, a volume and a reach, and may start the loop straight away. Whether
 * sounds.loopEvent is set is the one sign that the loop is on: SwitchLoop, ResumeAtLevelStart,
 * Save and Load all go by it. A use can also start the spoken lines that belong to the sound's
 * name.
 */
#include "objects/triggers/SoundEmitter.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "entities/MapKeys.h"
#include "entities/SaveRecords.h"
#include "world/collision/CollisionWorld.h"
#include "world/sound/LoopSound.h"
#include "world/sound/SoundInstance.h"
#include "world/sound/SoundSystem.h"
#include "world/speech/VoiceLineBank.h"

namespace {

constexpr std::string_view SoundEnding = ".snd";

// The map writes one of three classes, -1 for a sound that is everywhere, or the distance itself at which it ends.
float DistanceFor(float written, std::string_view soundName) {
    constexpr std::string_view recordings = "talk/";
    constexpr float everywhere = -1;
    const bool isEverywhere = soundName.starts_with(recordings) || soundName.find("music") != std::string_view::npos;
    // 0 also stands for a key that isn't there. A name that starts with "talk/" or contains
    // "music" is then heard everywhere, and any other gets class 1, a distance of 20.
    if (written == 0) written = isEverywhere ? everywhere : 1;
    if (written == everywhere) return SoundReach::AtListener;
    if (written == 1) return 20;
    if (written == 2) return 10;
    // 1, 2 and 3 are classes, so these can't be written as distances: 2 gives 10 and 3 gives about
    // 33.3, but 4.5 stays 4.5.
    return written == 3 ? 33.333336f : written;
}

} // namespace

SoundEmitter::SoundEmitter(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    answersUse = true;
    if (const auto name = keys.Text("sound"); !name.empty()) Init(name, keys);
    Collision().LinkEntity(*this);
}

void SoundEmitter::Init(std::string_view soundName, const MapKeys& keys) {
    // Kept as the map wrote it, without the added ending, because Use looks up the spoken lines by
    // this name.
    givenName = soundName;
    volume = keys.Float("volume", 1);
    reach = DistanceFor(keys.Float("attenuation"), soundName);
    std::string eventName(soundName);
    if (eventName.find(SoundEnding) == std::string::npos) eventName += SoundEnding;
    sound = SoundEventCatalogue::FindEvent(eventName);
    if (spawnOptions & SoundOption::LoopsAtOnce) StartLoop();
}

bool SoundEmitter::IsLooping() const {
    return (spawnOptions & (SoundOption::LoopsAtOnce | SoundOption::LoopsWhenUsed)) != 0;
}

void SoundEmitter::StartLoop() {
    SetLoopSound(*this, sound, reach);
    // There may be no loop to set after the call, so it is tested first.
    if (sounds.loop) sounds.loop->SetVolume(volume);
}

void SoundEmitter::Use(Entity*, Entity*) {
    // Returns before anything else, so such a use neither plays a sound nor switches the loop.
    if (const CueList* lines = CueScriptPlayer::FindLines(kindId, givenName); lines && lines->IsOfTheDead()) return;
    std::shared_ptr<SoundInstance> playing;
    if (IsLooping()) {
        SwitchLoop();
    } else if (playing = Sound().Play(sound, this, {.distance = reach, .once = true}); playing) {
        playing->SetVolume(volume);
    }
    // For a looping emitter, or when Play gave nothing, playing is empty here, and the lines are
    // started all the same.
    if (!givenName.empty()) VoiceLines().cuePlayer.Start(*this, playing);
}

void SoundEmitter::SwitchLoop() {
    if (sounds.loopEvent.IsSet()) SetLoopSound(*this, {});
    else StartLoop();
}

void SoundEmitter::ResumeAtLevelStart() {
    if (!sounds.loopEvent.IsSet()) return;
    // Switched off and started again, so that the loop is set up anew with its reach and volume.
    // One that is off stays off.
    SetLoopSound(*this, {});
    StartLoop();
}

void SoundEmitter::Save(SaveRecordGroup& group) {
    Entity::Save(group);
    group.AddRecord({.id = Kind, .ints = {sounds.loopEvent.IsSet()}});
}

void SoundEmitter::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    const EntitySaveRecord* record = group.FindOptionalRecord(Kind);
    if (!record || record->ints.empty()) return;
    const bool wasOn = record->ints.front() != 0;
    // The constructor may already have started the loop, so the saved state is compared, not just
    // applied. If the player had switched off a LoopsAtOnce emitter, the save says 0 while the
    // loop is on, and it is switched off here.
    if (wasOn != sounds.loopEvent.IsSet()) SwitchLoop();
}
