/*
 * Starts sounds in the world and keeps the list of their instances. Play finds the place of an
 * entity and hands over to PlayAt, which reuses or creates an instance, sets it up and starts it
 * unless the player is out of hearing. FollowEntities later moves and muffles what is in the list.
 * Music is a single engine sound outside that list. After StopAll, sounds attached to an entity
 * wait paused until NotifyLevelChanged.
 */
#include "world/sound/SoundSystem.h"

#include "assets/map/MapData.h"
#include "assets/map/MapFormat.h"
#include "assets/settings/VolumeSettings.h"
#include "assets/sounds/SoundEventCatalogue.h"
#include "engine/audio/AudioRuntime.h"
#include "engine/Routine.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "foundation/Quaternions.h"
#include "foundation/SpaceConversions.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/physics/Pose.h"
#include "world/sound/SoundInstance.h"
#include "world/speech/PersonalVoices.h"

#include <algorithm>

using engine::AudioRuntime;
using engine::SoundGroup;

namespace {

// The sound has been started and waits.
engine::Routine ResumeLater(std::shared_ptr<SoundInstance> sound, float delay) {
    // The coroutine has its own reference, so the instance outlives the wait even when the list
    // drops it.
    co_await engine::WaitSeconds{delay};
    sound->SetPaused(false);
}

bool IsHeardByPlayer(Vector3 position) {
    const PlayerCharacter* player = Player();
    // Without a player or a level there is nothing to test against, and everything counts as
    // heard.
    return !player || !HasLevel() || Collision().Visibility().IsInHearableSet(position, ViewpointOf(*player));
}

bool IsWallBetween(Vector3 position, Vector3 ears) {
    const MapData* map = Collision().Map();
    if (!map || map->models.empty()) return false;
    const int32_t world = map->models[0].headNode;
    // Only the tree of model 0, the map itself, is traced, so brush entities in between don't
    // count as walls.
    return Collision().TraceThroughTree(ears, {}, {}, position, world, ContentMask::Opaque).fraction < 1;
}

} // namespace

SoundSystem::~SoundSystem() {
    for (const auto& instance : instances)
        AudioRuntime::StopAllOf(instance->Event().id);
    if (music) music->Stop();
}

Vector3 SoundSystem::PlaceOf(const Entity& entity) {
    const bool isBrush = entity.collisionKind == CollisionKind::Brush;
    // The position of a brush entity need not lie inside it: at 0 with bounds from 100 to 140 on
    // an axis, it sounds from 120.
    return isBrush ? entity.position + (entity.boundsMin + entity.boundsMax) * 0.5f : entity.position;
}

void SoundSystem::ListenWith(const PlayerCharacter& player) {
    const PlayerViewState& view = player.Record().viewState;
    // The listener turns the other way round: a view yaw of 0 becomes 90, and 90 becomes 0.
    AudioRuntime::PutListener(ToSoundPlace(view.moveState.origin + view.viewOffset),
                              EulerRotation({0, 90 - view.viewAngles.y, 0}));
}

std::shared_ptr<SoundInstance> SoundSystem::Play(SoundEventId event, Entity* entity, const SoundReach& reach) {
    auto instance = PlayAt(event, entity ? PlaceOf(*entity) : ZeroVector, reach);
    // Null doesn't mean silence. A delayed or dull sound plays on unattached, at the place where
    // it began.
    if (!instance || !entity) return instance;
    instance->AttachToEntity(entity);
    const Character* speaker = instance->Event().group == SoundGroup::Voices ? entity->AsActor() : nullptr;
    // No need to undo this: ForgetLastStart sets the pitch back to 1 before the instance serves
    // another speaker.
    if (speaker) instance->SetPitch(VoiceSpeed(*speaker));
    return instance;
}

std::shared_ptr<SoundInstance> SoundSystem::PlayAt(SoundEventId event, Vector3 position, const SoundReach& reach) {
    constexpr float thinWalls = 600;
    const bool isAtListener = reach.distance == SoundReach::AtListener;
    auto instance = FindOrCreateInstance(event, reach);
    if (!instance) return nullptr;
    instance->sound->playsOnce = reach.once;
    instance->PutAt(position);
    instance->SetMaxDistance(reach.distance);
    // Needs the place and the reach from above, and comes before Start so that the sound begins
    // with the right muffling.
    instance->Listen();
    const bool isTested = !reach.throughWalls && instance->Event().is3D && !isAtListener;
    const bool isHeard = !isTested || IsHeardByPlayer(position);
    // Out of hearing, a one-shot less than 600 units away is still started. There is a player to
    // measure from, since IsHeardByPlayer says yes without one.
    const bool isDull =
        !isHeard && instance->Event().isOneShot && Distance(position, ViewpointOf(*Player())) < thinWalls;
    // The instance was not started, but stays in the list for a later request.
    if (!isHeard && !isDull) return nullptr;
    instance->Start();
    if (reach.delay != 0) {
        instance->SetPaused(true);
        engine::Routines().Start(ResumeLater(instance, reach.delay));
    }
    // The caller gets only what plays now and is fully heard; a dull or delayed sound can't be
    // stopped or changed through the result.
    return isHeard && reach.delay == 0 ? instance : nullptr;
}

std::shared_ptr<SoundInstance> SoundSystem::Play(int32_t entry, Entity* entity, const SoundReach& reach) {
    return Play(SoundEventCatalogue::Entry(entry), entity, reach);
}

std::shared_ptr<SoundInstance> SoundSystem::PlayAt(int32_t entry, Vector3 position, const SoundReach& reach) {
    return PlayAt(SoundEventCatalogue::Entry(entry), position, reach);
}

std::shared_ptr<SoundInstance> SoundSystem::FindOrCreateInstance(SoundEventId event, const SoundReach& reach) {
    if (!event.IsSet()) return nullptr;
    for (const auto& instance : instances) {
        if (instance->Event().id != event) continue;
        // Whoever had it before loses it here, so a finished sound must not be held on to as one's
        // own.
        if (instance->GetPlaybackState() == SoundPlaybackState::Stopped) {
            auto found = instance;
            found->ForgetLastStart();
            return found;
        }
        // One at the listener is enough, but each map of a group has its own.
        const bool isThere = instance->sound->staysAtListener && !instance->IsOfAnotherLevel();
        const bool isAlike = reach.distance == SoundReach::AtListener && reach.once == instance->sound->playsOnce;
        // Start leaves it running, and Play attaches it to the new entity instead of the old one.
        // One-shots never share, so that quick repeats can overlap.
        if (isThere && isAlike && !instance->Event().isOneShot) return instance;
    }
    auto sound = AudioRuntime::Create(event);
    return sound ? instances.emplace_back(std::make_shared<SoundInstance>(std::move(sound))) : nullptr;
}

void SoundSystem::PlayMusic(SoundEventId event) {
    if (music) music->Stop();
    music = event.IsSet() ? AudioRuntime::Create(event) : nullptr;
    if (music) music->Start();
}
void SoundSystem::PauseMusic(bool paused) {
    if (music) music->isPaused = paused;
}
void SoundSystem::LetMusicEnd() {
    // The pointer is kept, so IsMusicPlaying still asks this sound.
    if (music) music->Release();
}
bool SoundSystem::IsMusicPlaying() const {
    return music && music->State() != SoundPlaybackState::Stopped;
}
void SoundSystem::FadeMusic() {
    if (music) music->FadeOut();
}

void SoundSystem::PauseWorld(bool paused) {
    // Interface and music are left out, so they go on while the world stands still.
    for (SoundGroup group : {SoundGroup::Effects, SoundGroup::Ambience, SoundGroup::Voices})
        AudioRuntime::SetGroupPaused(group, paused);
}

float SoundSystem::MufflingAt(Vector3 place) {
    constexpr float corner = 0.6f, depthOfDoors = 24;
    const PlayerCharacter* player = Player();
    if (!player || !HasLevel()) return 0;
    const Vector3 way = ViewpointOf(*player) - place;
    // Doors and switches stand in a wall, not behind it.
    const Vector3 front = place + way * std::min(depthOfDoors / std::max(Length(way), 1.0f), 1.0f);
    // Fully muffled under water or outside the hearable set; a wall in the straight line alone
    // gives 0.6, as sound still comes round the corner.
    if (player->liquid.level == LiquidLevel::Under || !IsHeardByPlayer(front)) return 1;
    return IsWallBetween(front, ViewpointOf(*player)) ? corner : 0;
}

void SoundSystem::SetIndoors(bool indoors) {
    // Listen uses this for ambience that stays at the listener, where no walls are tested.
    roof = indoors ? 0.85f : 0;
    AudioRuntime::SetEcho(indoors ? 1 : 0);
}

void SoundSystem::SetVolumes(const VolumeSettings& volumes) {
    AudioRuntime::SetVolume(volumes.everything);
    for (SoundGroup group : {SoundGroup::Effects, SoundGroup::Ambience, SoundGroup::Interface})
        AudioRuntime::SetGroupVolume(group, volumes.effects);
    AudioRuntime::SetGroupVolume(SoundGroup::Voices, volumes.voices);
    AudioRuntime::SetGroupVolume(SoundGroup::Music, volumes.music);
}

void SoundSystem::Preload(SoundEventId event) {
    if (event.IsSet()) AudioRuntime::Preload(event);
}

void SoundSystem::StopAll() {
    isBetweenLevels = true;
    while (!instances.empty()) {
        // Release erases the entry from the list, so this takes its own reference and starts from
        // the back anew each time.
        auto last = instances.back();
        AudioRuntime::StopAllOf(last->Event().id);
        last->Release();
    }
}

void SoundSystem::FollowEntities() {
    for (const auto& instance : instances)
        instance->FollowEntity();
}

void SoundSystem::NotifyLevelChanged() {
    // Must come first, as CheckLevel keeps every attached sound paused while this is set.
    isBetweenLevels = false;
    for (const auto& instance : instances)
        instance->CheckLevel();
}
