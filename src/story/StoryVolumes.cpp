/*
 * Turns the player's steps into story flags, or into a push for somebody else. The Touch methods
 * check who has come, and those of places that work once then clear answersTouch, which is saved,
 * so that they stay quiet after loading too. The ambush, the silent line and the farewell leave it
 * set and answer again.
 */
#include "story/StoryVolumes.h"

#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "entities/SavedFields.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "foundation/GameMath.h"
#include "story/Encounters.h"
#include "story/StoryProgress.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"

StoryVolume::StoryVolume(int32_t kind, const MapKeys& keys) : Entity(keys) {
    kindId = kind;
    BecomeVolume(*this);
}

// The kind is saved beside answersTouch because one class serves several kinds, and Touch decides
// by it.
void StoryVolume::ListSaved(SavedFields& saved) {
    saved.Record(kindId, answersTouch);
}

// --- StoryFlagVolume

namespace {

int32_t FlagOf(int32_t kind) {
    switch (kind) {
    case StoryFlagVolume::RaiderPlace: return DuneFlag::SawRaiders;
    case StoryFlagVolume::VisitVolume:                                // an older name for the next one
    case StoryFlagVolume::StoryPlace: return AmberFlag::FoundLanding; // or the one that it names
    case StoryFlagVolume::CoilPlace: return EmberFlag::FoundObservatory;
    default: return EmberFlag::FoundPump;
    }
}

} // namespace

StoryFlagVolume::StoryFlagVolume(int32_t kind, const MapKeys& keys) : StoryVolume(kind, keys) {
    // A map can name a flag by its bit: 5 gives 1 << 5, which is 32. Bit 0 can't be named, since 0
    // stands for no name and leads to FlagOf.
    const int32_t named = kind == StoryPlace ? keys.Int("flag") : 0;
    flag = named > 0 ? 1 << named : FlagOf(kind);
}

void StoryFlagVolume::Touch(Entity* other, const Contact&) {
    PlayerCharacter* player = other->AsPlayer();
    if (!player) return;
    Story().SetStoryFlag(flag);
    if (kindId != RaiderPlace) answersTouch = false;
}

// --- MissingItemVolume

MissingItemVolume::MissingItemVolume(int32_t kind, const MapKeys& keys) : StoryVolume(kind, keys) {}

void MissingItemVolume::Touch(Entity* other, const Contact&) {
    PlayerCharacter* player = other->AsPlayer();
    if (!player) return;
    // Cleared before the look at the coil: whoever brings one on the first visit has used up the
    // place, and neither flag is set by it later.
    answersTouch = false;
    if (player->Record().carried.Has(ItemIndex::Coil)) return;
    Story().SetStoryFlag(BirchFlag::MachinesLackCoil);
    Story().SetStoryFlag(kindId == First ? BirchFlag::SawFirstMachine : BirchFlag::SawSecondMachine);
}

// --- AmbushVolume

AmbushVolume::AmbushVolume(const MapKeys& keys) : StoryVolume(Kind, keys) {}

void AmbushVolume::Touch(Entity* other, const Contact&) {
    if (PlayerCharacter* player = other->AsPlayer(); player && Story().FindCharacter(Person::Brandt))
        SendHelpersAgainst(*player);
}

// --- FusePlace

FusePlace::FusePlace(const MapKeys& keys) : StoryVolume(Kind, keys) {}

void FusePlace::Touch(Entity* other, const Contact& contact) {
    PlayerCharacter* player = other->AsPlayer();
    if (!player) return;
    answersTouch = false;
    // If the player knows of the fuse already, the relay isn't set off either.
    if (player->storyFlags & CopperFlag::MillLacksFuse) return;
    Story().SetStoryFlag(CopperFlag::MillLacksFuse);
    Entity* relay = World().FindByLabel("story_relay");
    if (!relay) return;
    if (relay->answersTouch) relay->BeTouched(player, contact);
    else relay->BeUsed(player, player); // such as a film
}

// --- SilentSide

SilentSide::SilentSide(const MapKeys& keys) : StoryVolume(Kind, keys) {
    front = GameMath::AnglesToAxes(eulerAngles).forward;
}

void SilentSide::Touch(Entity* other, const Contact&) {
    constexpr int32_t beyond = FjordFlag::BeyondSilentLine, behind = FjordFlag::BehindSilentLine;
    PlayerCharacter* player = other->AsPlayer();
    if (!player) return;
    player->territory.crossedAt = Level().levelTime;
    Vector3 way = player->position - Middle();
    // Height doesn't count, only the way over the ground. With the front along x, a player 40
    // units ahead gives 40 and is in front; exactly 0 counts as behind.
    way.z = 0;
    bool isInFront = Dot(way, front) > 0;
    Story().SetStoryFlag(isInFront ? beyond : behind);
    // The next crossing is news again.
    player->storyFlags &= ~(isInFront ? behind : beyond);
    // Unlike the two flags for the sides, this one isn't taken back here on the way home.
    if (isInFront) Story().SetStoryFlag(FjordFlag::CrossedSilentLine);
}

// --- FarewellVolume

FarewellVolume::FarewellVolume(const MapKeys& keys) : StoryVolume(Kind, keys) {}

void FarewellVolume::Touch(Entity* other, const Contact&) {
    // Anybody's touch is passed on, not just the player's; the chapter has to check who it is, as
    // AmberChapter::TouchVolume does.
    if (const Character* character = other->AsCharacter()) Story().Now().TouchVolume(*this, *character);
}
