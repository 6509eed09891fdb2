#include "characters/quarrels/CharacterQuarrels.h"
#include "combat/damage/DamageTypes.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/MapFlags.h"
#include "entities/PlayerRecord.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "story/chapters/Chapters.h"
#include "story/films/Film.h"
#include "story/StoryTalk.h"
#include "story/StoryTimers.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"

// What characters act out in the first chapter, step by step, when they reach a point or the camera does.

namespace {

float Now() {
    return Level().levelTime;
}

void Notice(Character& character, Character& other) {
    EvaluatePair(character, other, Distance(character.position, other.position));
}

void LookAt(Character& character, Character& other) {
    Notice(character, other);
    character.TurnTo(&other);
    character.dialogue.partner = &other;
}

// Varr begins, and Corden with all his friends turn to him.
void BeginQuarrel(Character& character) {
    Character* other = Story().FindCharacter(Person::Corden);
    if (!other) return;
    character.enemy = other;
    Notice(character, *other);
    StartRole(character, MoveRole::BackOff);
}

void JoinQuarrel(Character& character) {
    constexpr float earshot = 256;
    Character* other = Story().FindCharacter(Person::Varr);
    if (!other) return;
    LookAt(character, *other);
    Relations().ForEachParticipant([&](Character& friendOfHis) {
        bool hears = Distance(friendOfHis.position, character.position) < earshot;
        if (&friendOfHis == &character || friendOfHis.side != character.side || !hears) return;
        LookAt(friendOfHis, *other);
        if (Relation* relation = Relations().FindRelation(friendOfHis, *other)) relation->flags |= RelationFlag::Silent;
    });
}

void WaitForSecondClerk(Character& character) {
    character.voice.spokeUntil = Now() + 2;
    character.PickIdleMove();
    character.gait.pauseUntil = Now() + 7;
}

void TakeSecondClerkAlong(Character& character) {
    constexpr float briskly = 140;
    Character* second = Story().FindCharacter(Person::SecondClerk);
    character.gait.turnSpeed = briskly;
    if (!second) return;
    second->voice.spokeUntil = second->gait.pauseUntil = Now() + 2;
    second->PickIdleMove();
    second->gait.turnSpeed = briskly;
    second->leader = &character;
}

// Ansel is beaten up. The film asks for it once more: a load has given him his club back, and taken his bruises.
void BeatPilot(Character& pilot) {
    constexpr float lying = 160;
    if (pilot.gait.turnSpeed != lying) {
        pilot.gait.turnSpeed = lying;
        pilot.position.z += 3;
        RestartRole(pilot, MoveRole::Beaten);
    }
    HideWeapons(pilot);
    for (size_t part : {BodySlot::Head, BodySlot::Torso})
        (*pilot.model.slots)[part].layers[0].currentState = 1;
}

// She has slid off the table and crouches before it, until the film shows her.
void SendPilotOff(Character& pilot) {
    if (const Entity* place = World().FindByLabel("before_table")) {
        pilot.position = place->position;
        pilot.eulerAngles = place->eulerAngles;
        Collision().LinkEntity(pilot);
    }
    SetCrouched(pilot, true);
    RestartRole(pilot, MoveRole::CrouchDown);
    World().Create<PilotRise>();
}

// The film that shows it ends soon afterwards.
void Collapse(Character& character) {
    character.gait.turnSpeed = 240;
    RestartRole(character, MoveRole::Collapse);
    character.boundsMax.z = CrouchedHeight;
    for (Entity* film : EntitiesOfKind(Kinds::Film))
        static_cast<Film*>(film)->EndSoon(2);
}

void Remove(int32_t person) {
    if (Character* character = Story().FindCharacter(person)) World().Free(*character);
}

// The watch looks over to the fire of Dace and Lodd, or no longer does.
void DuckAtFire(bool down) {
    for (int32_t person : {Person::Dace, Person::Lodd}) {
        Character* character = Story().FindCharacter(person);
        if (!character) continue;
        SetCrouched(*character, down);
        StartRole(*character, down ? MoveRole::CrouchDown : MoveRole::StandUp);
    }
}

// Dace and Lodd leave the fire for their post.
void LeaveFire() {
    if (Entity* post = World().FindByKind(Kinds::MeetingHome)) {
        post->stateFlags |= StateFlag::KeepsWalkers;
        for (int32_t person : {Person::Dace, Person::Lodd}) {
            Character* character = Story().FindCharacter(person);
            if (!character) continue;
            if (person == Person::Dace) character->home = post;
            character->walk.target = post;
            character->dialogue.isOpen = true; // as after a call
            character->post = nullptr;
            character->labels.target.clear();
        }
    }
    if (Entity* fire = World().FindByKind(Kinds::MeetingPoint)) World().Free(*fire);
}

} // namespace

// The pilot lies there from the first picture on, before anybody comes to her. Who has died on the ferry's landing
// isn't in the town.
void AmberChapter::Prepare(Character& character) {
    const bool isDead = character.person == Person::Hale && (Game().progress.mapFlags & MapFlag::HaleDied);
    if (isDead && !World().IsRestoring()) {
        World().FreeTargets("hale_speaks");
        return World().Free(character);
    }
    ChapterWithGuide::Prepare(character);
    if (character.person == Person::Ansel) RestartRole(character, MoveRole::Beaten);
    character.gait.standsStill = character.person == Person::Tom || character.person == Person::Ivo; // the beggars
}

void AmberChapter::RememberDead(const Character& victim) {
    if (victim.person == Person::Hale) Game().progress.mapFlags |= MapFlag::HaleDied;
}

void AmberChapter::PlayStep(Character& character, std::string_view step) {
    int32_t person = character.person;
    if (person == Person::Varr && step == "quarrel_begins") return BeginQuarrel(character);
    if (person == Person::Corden && step == "quarrel_spreads") return JoinQuarrel(character);
    if (person == Person::FirstClerk && step == "clerk_waits") return WaitForSecondClerk(character);
    if (person == Person::FirstClerk && step == "clerks_leave") return TakeSecondClerkAlong(character);
    if (step == "clerks_are_gone") {
        Remove(Person::FirstClerk);
        Remove(Person::SecondClerk);
    }
    if (step == "pilot_collapses") Collapse(character);
    if (step == "smugglers_duck") DuckAtFire(true);
    if (step == "smugglers_rise") DuckAtFire(false);
    if (step == "fire_is_left") LeaveFire();
    Character* pilot = Story().FindCharacter(Person::Ansel);
    if (!pilot) return;
    if (step == "pilot_is_beaten") BeatPilot(*pilot);
    if (step == "pilot_gets_up") SendPilotOff(*pilot);
    if (step == "pilot_leaves") World().Free(*pilot);
}

// Who is told that the abbot has died goes and looks.
bool AmberChapter::GoToTheDead(Character& character, Character* other) {
    if (!other || other->person != Person::Mirren || other->IsAlive()) return false;
    character.walk.target = other;
    character.labels.target.clear();
    other->stateFlags |= StateFlag::DrawsRunners;
    return true;
}

// The signet is handed in here, and a scene of its own answers.
bool AmberChapter::HandIn(PlayerCharacter& player, Entity& volume) {
    Story().SetStoryFlag(AmberFlag::FoundShip);
    int32_t& carried = player.Record().carried.inventory[ItemIndex::Signet];
    const bool wasGiven = (player.storyFlags & AmberFlag::HandedInSignet) != 0; // before this map was built anew
    Character* officer = Story().FindCharacter(Person::Thane);
    if (officer) officer->TurnTo(&player); // his booth has two sides
    if (carried == 0 && !wasGiven) {
        Story().SetStoryFlag(AmberFlag::LacksSignet);
        return false;
    }
    carried = 0;
    if (officer) {
        officer->voice.isSilent = false;
        StoryTalk(*officer, player).Say(Saying::ThaneGetsSignet);
    }
    Story().SetStoryFlag(AmberFlag::HandedInSignet);
    World().UseTargets(volume, &player);
    if (Entity* prop = World().FindByKind(Kinds::Bench)) World().Free(*prop);
    return true;
}

// And has somewhere to go then.
void AmberChapter::RiseAgain(Character& character) {
    ShowWeapons(character);
    StartRole(character, MoveRole::StandUp);
    SetCrouched(character, false);
    if (Entity* timer = World().Create<DelayedGoal>()) timer->ownerEntity = &character;
}
