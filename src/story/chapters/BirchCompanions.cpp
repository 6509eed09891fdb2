/*
 * Gives the abbey's people their answers when the player speaks to them, and takes Holt or Bray
 * from his offer to the opened door. AnswerPlayer sends those two to OpenerAnswers and finds lines
 * for the others; later WalkToGoal acts on arrival at the goal and LeaveGoal on departure from it.
 * What has happened is kept in story flags, which BirchTalk.cpp reads and sets too.
 * OpenWithoutOpeners relies on them to open the door when both men are dead, and it runs after a
 * death as well as when somebody meets the player.
 */
#include "combat/shots/ShotSystem.h"
#include "entities/Achievement.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "foundation/GameMath.h"
#include "story/chapters/Chapters.h"
#include "story/DoorOrders.h"
#include "story/objectives/Achievements.h"
#include "story/StoryProgress.h"
#include "story/StoryTalk.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/Pose.h"

using namespace Saying;

// Sergeant Holt and Watchman Bray open the locked door behind which the passport lies: one with a charge, the other
// with his tools. Only one of them comes along.

namespace {

bool IsOpener(const Character& character) {
    return character.person == Person::Holt || character.person == Person::Bray;
}

// The checks go from the latest state of the errand to the earliest, and the first that applies
// ends the talk. A passport already handed over therefore outweighs everything below it.
bool OpenerAnswers(const StoryTalk& talk) {
    bool isHolt = talk.speaker.person == Person::Holt;
    if (talk.Has(BirchFlag::GaveAbbotPassport)) {
        talk.Say(IsNeededHere);
        return true;
    }
    if (!talk.Has(BirchFlag::MetAbbot)) {
        talk.Say(OpenerWaitsForAbbot);
        return true;
    }
    // The rival may not be found at all. Then nothing stands in the way of the offer.
    Character* rival = Story().FindCharacter(isHolt ? Person::Bray : Person::Holt);
    if (rival && IsCompanion(*rival)) {
        talk.Say(OpenerLeavesItToOther);
        return true;
    }
    // The offer is made once for each relation. Afterwards, or without a relation to mark, false
    // goes back through AnswerPlayer to its caller.
    if (!talk.relation || talk.HasRelationFlag(RelationFlag::PriceQuoted)) return false;
    talk.relation->flags |= RelationFlag::PriceQuoted;
    talk.Say(isHolt ? HoltOffersHelp : BrayOffersHelp);
    return true;
}

// What somebody knows of the place where he stands.
Lines WordsOfPlace(int32_t person) {
    switch (person) {
    case Person::Ulm: return UlmTellsOfCandles;
    case Person::Gess: return GessTellsOfGate;
    case Person::Wenna: return WennaTellsOfBell;
    case Person::Rusk: return RuskTellsOfNights;
    case Person::Asa: return AsaTellsOfPilgrims;
    case Person::Tolan: return TolanTellsOfShelves;
    case Person::FirstMonk: return EwaldTellsOfFinch;
    default: return {};
    }
}

// Called when Aldous has arrived. He is stopped and set to stand before Maud is looked up, so
// without her he still ends his walk, but doesn't turn and hears nothing.
void FaceBellringer(Character& novice) {
    novice.walk.target = nullptr;
    StartRole(novice, MoveRole::Stand);
    novice.dialogue.isOpen = true;
    Character* bellringer = Story().FindCharacter(Person::Maud);
    if (!bellringer) return;
    novice.gait.desiredYaw = GameMath::VectorToYaw(bellringer->position - novice.position);
    TurnCalmly(novice);
    bellringer->dialogue.isOpen = true;
    StoryTalk(*bellringer, novice).Say(MaudGetsMoney);
}

} // namespace

// Nobody has time for the player before the abbot trusts him. Who follows already has no more to say.
bool BirchChapter::AnswerPlayer(Character& character) {
    StoryTalk talk(character);
    if (IsCompanion(talk.speaker)) return false;
    if (IsOpener(character)) return OpenerAnswers(talk);
    if (talk.Has(BirchFlag::GaveAbbotPassport)) return false;
    // Who isn't listed in WordsOfPlace gets empty lines. He then takes no turns and goes straight
    // to the two refusals below.
    const Lines words = WordsOfPlace(character.person);
    const bool knowsPlace = words.count > 0 && talk.relation;
    const int32_t turn = knowsPlace ? talk.relation->talkStep++ : 0;
    if (knowsPlace && turn % 2 == 0) talk.Say(words.Line(turn / 2 % words.count)); // every other time
    else if (talk.Has(BirchFlag::WasRefused)) talk.Say(AbbeyIsSilent);
    else talk.Say(AbbeyWaitsForAbbot);
    // Set only after the line is chosen, or AbbeyWaitsForAbbot could never be heard. It is set
    // after words about the place as well.
    talk.Set(BirchFlag::WasRefused);
    return true;
}

// TalkOfNovice waits for this flag before Aldous speaks of his debt.
void BirchChapter::NoteCompanion(const Character& character) {
    if (IsOpener(character)) Story().SetStoryFlag(BirchFlag::HasCompanion);
}

bool BirchChapter::TakesDoorOrders(const Character& character) {
    return IsOpener(character);
}

void BirchChapter::PointAt(const Entity& target) {
    constexpr DoorOpener openers[] = {{Person::Holt, false}, {Person::Bray, true}};
    SendToDoor(target, "order_door", openers);
}

void BirchChapter::WalkToGoal(Character& character) {
    // Until he arrives nothing is changed, so this can be asked again and again on the way.
    if (!HasArrived(character)) return;
    switch (character.person) {
    case Person::Holt:
        character.walk.target = nullptr; // or he would go on towards it
        return StartRole(character, MoveRole::StoryCrouch);
    case Person::Bray:
        character.walk.target = nullptr;
        UseByLabel("arrival", character);
        return StartRole(character, MoveRole::StoryCrouch);
    case Person::Aldous: return FaceBellringer(character);
    default: return;
    }
}

void BirchChapter::LeaveGoal(Character& character) {
    if (!IsOpener(character)) return;
    bool isHolt = character.person == Person::Holt;
    StartRole(character, MoveRole::Run);
    if (isHolt) {
        UseByLabel("charge", character);
        // The charge starts where Holt stands, so he is inside its radius of 256 until he has run
        // that far. That is why he needs the running role here.
        Shots().LaunchCharge(character, character.position, {},
                             {.damage = 120, .speed = 750, .fuse = 5, .radius = 256});
    } else {
        ShowWeapons(character);
    }
    StoryTalk talk(character);
    talk.Say(isHolt ? HoltOpensDoor : BrayOpensDoor);
    // From now on OpenWithoutOpeners returns early, even if both men die later.
    talk.Set(BirchFlag::DoorIsOpen);
}

void BirchChapter::RememberDead(const Character& victim) {
    if (victim.person == Person::Holt) Story().SetStoryFlag(BirchFlag::HoltDied);
    if (victim.person == Person::Bray) Story().SetStoryFlag(BirchFlag::BrayDied);
    // Comes after both flags, so that the second death already counts in the check.
    OpenWithoutOpeners();
}

// Without both the door opens by itself, and all begins anew. They may have died in another map.
void BirchChapter::OpenWithoutOpeners() {
    PlayerCharacter& player = *Player();
    constexpr int32_t bothDied = BirchFlag::HoltDied | BirchFlag::BrayDied;
    const int32_t flags = player.storyFlags;
    // The masked flags must equal both bits together. One death leaves one bit missing, and the
    // door stays as it is.
    if ((flags & BirchFlag::DoorIsOpen) || (flags & bothDied) != bothDied) return;
    // On a map without this label the flags are kept, so that a later call on the right map can
    // still act on them.
    if (!World().FindByLabel("both_dead")) return;
    UseByLabel("both_dead", player);
    UnlockedAchievements().UnlockAchievement(Achievement::BothOpenersLost);
    // Clears all flags but this one. The two deaths go with them, so the door isn't opened this
    // way again until both bits are set anew.
    player.storyFlags &= BirchFlag::PaidGuide; // whose door stays open
}
