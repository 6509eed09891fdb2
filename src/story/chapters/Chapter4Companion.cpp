#include "entities/GameState.h"
#include "entities/StoryHooks.h"
#include "story/chapters/Chapters.h"
#include "story/StoryScripts.h"
#include "story/StoryTalk.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"

// The scout (80) comes along when he has been asked often enough, and opens a locked door. 70 does the same for
// himself.

namespace {

constexpr int32_t Scout = 80, Runaway = 70;

} // namespace

bool Chapter4::UseCharacter(const StoryTalk& talk) {
    constexpr int32_t joined = 0x800000;
    if (talk.speaker.characterId != Scout || talk.Has(joined)) return true;
    if (talk.ReplyOnce(0x200, 55, 0) || talk.ReplyOnce(0x400, 55, 1) || talk.ReplyOnce(0x800, 55, 2)) return false;
    talk.Join();
    HideWeapons(talk.speaker, false);
    talk.Set(joined);
    return true;
}

void Chapter4::PointAt(Entity& player, const Entity& target) {
    constexpr DoorOpener openers[] = {{Scout, 91, false}};
    SendToDoor(player, target, "escort_door", openers);
}

void Chapter4::Arrive(Entity& character) {
    if (!HasArrived(character)) return;
    if (character.characterId == Runaway) character.SetMove(91);
    if (character.characterId != Scout) return;
    character.walkTarget = nullptr;
    UseByLabel("escort_arrival", character);
    character.SetMove(92);
}

void Chapter4::ActAtTarget(Entity& character) {
    constexpr int32_t hidingPlace = 55, isHidden = 0x100000;
    int32_t number = character.characterId;
    if (number != Scout && number != Runaway) return;
    StartRole(character, MoveRole::Run);
    if (number == Scout) return;
    UseByLabel("errand", character);
    Entity* place = World().FindNextByKind(0, hidingPlace);
    if (!place) return;
    place->actorState.flags |= ActorFlag::TakenAsGoal;
    character.walkTarget = place;
    character.actorState.flags |= ActorFlag::Hurries | ActorFlag::HasGoal;
    StartRole(character, MoveRole::Run);
    Story().SetStoryFlag(*Player(), isHidden);
}

void Chapter4::RememberDead(const Entity& victim) {
    constexpr int32_t merchantGaveKey = 0x1000, metMerchant = 0x2000;
    Entity& player = *Player();
    if (victim.characterId != Scout || (player.storyFlags & merchantGaveKey)) return;
    Story().SetStoryFlag(player, 0x100);
    Story().SetStoryFlag(player, player.storyFlags & metMerchant ? 0x200000 : 0x400000);
}
