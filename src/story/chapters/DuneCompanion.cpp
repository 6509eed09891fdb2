/*
 * Leads Farid from his first refusal to his work at a locked door, and carries Yusra's flight on
 * from where her talk left it. AnswerPlayer lets him join, PointAt sends him to a door, and
 * WalkToGoal and LeaveGoal play the arrival and the departure. Deaths and joinings are stored as
 * story flags, which Dalia's talk reads to decide on her key.
 */
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "story/chapters/Chapters.h"
#include "story/DoorOrders.h"
#include "story/Encounters.h"
#include "story/ErrandSpots.h"
#include "story/StoryTalk.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"

using namespace Saying;

// Scout Farid comes along when he has been asked often enough, and opens a locked door. Yusra does the same for
// herself.

void DuneChapter::Prepare(Character& character) {
    ChapterWithGuide::Prepare(character);
    // Without a player he counts as not joined, and his weapons are hidden.
    const bool hasJoined = Player() && (Player()->storyFlags & DuneFlag::FaridJoined);
    if (character.person == Person::Farid && !hasJoined) HideWeapons(character);
}

// The first two requests are refused, the third succeeds. The flags serve Dalia too:
// FaridRefusedOnce shows that he was found, but only FaridAgrees earns the key.
bool DuneChapter::AnswerPlayer(Character& character) {
    StoryTalk talk(character);
    if (character.person != Person::Farid || talk.Has(DuneFlag::FaridJoined)) return false;
    if (talk.SayOnce(DuneFlag::FaridRefusedOnce, FaridWasLeftBehind) ||
        talk.SayOnce(DuneFlag::FaridRefusedTwice, FaridWentAlone))
        return true;
    talk.SayOnce(DuneFlag::FaridAgrees, FaridComesAlong);
    talk.Join();
    ShowWeapons(character);
    talk.Set(DuneFlag::FaridJoined);
    return false;
}

// Farid goes no farther than to the plane.
void DuneChapter::TouchVolume(Entity& volume, const Character& toucher) {
    constexpr float earshot = 400;
    Character* farid = toucher.isPlayer ? Story().FindCharacter(Person::Farid) : nullptr;
    if (!farid || !Follows(*farid, toucher) || Distance(farid->position, toucher.position) > earshot) return;
    // Switched off only when he is near enough to speak. If he is farther off than 400, the volume
    // stays ready for another touch.
    volume.answersTouch = false;
    StoryTalk(*farid).Say(FaridWontFly);
}

bool DuneChapter::TakesDoorOrders(const Character& character) {
    return character.person == Person::Farid;
}

void DuneChapter::PointAt(const Entity& target) {
    constexpr DoorOpener openers[] = {{Person::Farid, false}};
    SendToDoor(target, "escort_door", openers);
}

// Until she or Farid has arrived, nothing happens, so it can be called repeatedly on the way.
void DuneChapter::WalkToGoal(Character& character) {
    const bool isFarid = character.person == Person::Farid;
    if (!HasArrived(character) || (!isFarid && character.person != Person::Yusra)) return;
    character.walk.target = nullptr; // or she would turn to it, and leave the lock alone
    if (isFarid) UseByLabel("escort_arrival", character);
    StartRole(character, MoveRole::StoryCrouch);
}

void DuneChapter::LeaveGoal(Character& character) {
    int32_t person = character.person;
    if (person != Person::Farid && person != Person::Yusra) return;
    StartRole(character, MoveRole::Run);
    if (person == Person::Farid) return;
    UseByLabel("errand", character);
    Entity* place = World().FindByKind(ErrandSpot::Kind);
    // Without a hiding place YusraHides stays unset, since she has nowhere to run.
    if (!place) return;
    RunTo(character, *place);
    Story().SetStoryFlag(DuneFlag::YusraHides);
}

void DuneChapter::RememberDead(const Character& victim) {
    PlayerCharacter& player = *Player();
    // Once Dalia has given her key, his death no longer changes her story. Before that, the flag
    // set below depends on whether the player has met her.
    if (victim.person != Person::Farid || (player.storyFlags & DuneFlag::DaliaGaveKey)) return;
    Story().SetStoryFlag(DuneFlag::FaridDied);
    bool metDalia = player.storyFlags & DuneFlag::MetDalia;
    Story().SetStoryFlag(metDalia ? DuneFlag::DaliaAwaitsNews : DuneFlag::FaridDiedUnknown);
}
