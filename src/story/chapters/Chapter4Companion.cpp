/*
 * Lets two people of the fourth chapter work at a locked door. Farid is won over by repeated use
 * and then sent to the door by PointAt; Arrive makes him crouch there, and ActAtTarget sets him
 * running again. Yusra goes through the same last two steps, but afterwards picks a goal of her
 * own and runs to it. What becomes of Farid is kept in the player's story flags, for the talk with
 * Dalia.
 */
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/StoryFlags.h"
#include "entities/StoryHooks.h"
#include "story/chapters/Chapters.h"
#include "story/StandingFigures.h"
#include "story/StoryScripts.h"
#include "story/StoryTalk.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"

// Scout Farid comes along when he has been asked often enough, and opens a locked door. Yusra does the same for
// herself.

bool Chapter4::UseCharacter(const StoryTalk& talk) {
    if (talk.speaker.characterId != Person::Farid || talk.Has(Chapter4Flag::FaridJoined)) return true;
    if (talk.ReplyOnce(Chapter4Flag::FaridRefusedOnce, Saying::OfFarid, 0) ||
        talk.ReplyOnce(Chapter4Flag::FaridRefusedTwice, Saying::OfFarid, 1) ||
        talk.ReplyOnce(Chapter4Flag::FaridAgrees, Saying::OfFarid, 2))
        return false;
    talk.Join();
    HideWeapons(talk.speaker, false);
    talk.Set(Chapter4Flag::FaridJoined);
    return true;
}

// Farid goes no farther than to the plane.
void Chapter4::TakeLeave(Entity& volume, const Entity& toucher) {
    constexpr float earshot = 400;
    Entity* farid = toucher.isPlayer ? Story().FindCharacter(Person::Farid) : nullptr;
    // He must be following the very player who touched the volume and be within 400 units.
    // Otherwise the volume keeps its handler, and a later touch can still bring the farewell.
    if (!farid || farid->followTarget != &toucher || Distance(farid->position, toucher.position) > earshot) return;
    // Taken off before he speaks, so that he says goodbye only once.
    volume.touchHandler = TouchId::None;
    StoryTalk(*farid, *Player()).Reply(Saying::OfFarid, 3);
}

void Chapter4::PointAt(Entity& player, const Entity& target) {
    constexpr DoorOpener openers[] = {{Person::Farid, false}};
    SendToDoor(player, target, "escort_door", openers);
}

void Chapter4::Arrive(Entity& character) {
    if (!HasArrived(character)) return;
    // Yusra only crouches. She keeps her walk target, and the entities of "escort_arrival" are set
    // off by Farid alone.
    if (character.characterId == Person::Yusra) StartRole(character, MoveRole::StoryCrouch);
    if (character.characterId != Person::Farid) return;
    character.walkTarget = nullptr;
    UseByLabel("escort_arrival", character);
    StartRole(character, MoveRole::StoryCrouch);
}

void Chapter4::ActAtTarget(Entity& character) {
    int32_t person = character.characterId;
    if (person != Person::Farid && person != Person::Yusra) return;
    StartRole(character, MoveRole::Run);
    // Farid's part ends with getting up; what follows is Yusra's errand.
    if (person == Person::Farid) return;
    UseByLabel("errand", character);
    Entity* place = World().FindNextByKind(0, ErrandSpot::Kind);
    if (!place) return;
    // Marks the spot as somebody's goal before she sets off. Without a spot neither this nor the
    // flag YusraHides is set, and she just keeps running.
    place->actorState.flags |= ActorFlag::TakenAsGoal;
    character.walkTarget = place;
    character.actorState.flags |= ActorFlag::Hurries | ActorFlag::HasGoal;
    StartRole(character, MoveRole::Run);
    Story().SetStoryFlag(*Player(), Chapter4Flag::YusraHides);
}

void Chapter4::RememberDead(const Entity& victim) {
    Entity& player = *Player();
    // Once Dalia has given her key, his death no longer matters to the story and leaves no flag.
    if (victim.characterId != Person::Farid || (player.storyFlags & Chapter4Flag::DaliaGaveKey)) return;
    Story().SetStoryFlag(player, Chapter4Flag::FaridDied);
    // FaridDied is set in both cases. The second flag tells whether Dalia already knows the player
    // and waits for news, or hasn't met him yet.
    bool metDalia = player.storyFlags & Chapter4Flag::MetDalia;
    Story().SetStoryFlag(player, metDalia ? Chapter4Flag::DaliaAwaitsNews : Chapter4Flag::FaridDiedUnknown);
}
