/*
 * Checks how characters talk to each other and to the player, and how bystanders react to noise,
 * blows, weapons and murder. The tests place a few characters, cause an event through a command, a
 * noise or damage, let the level run, and read the outcome from the voice, the animation frame,
 * the enemy or the position. Two marks recur: a change of spokeUntil shows that somebody spoke,
 * and a frame from FirstFrameDown upwards shows a bystander on the ground. Where a test plays the
 * looking itself, it sets the character looked at before it gives the talk command.
 */
#include "characters/decisions/Talk.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/MapFlags.h"
#include "entities/PlayerRecord.h"
#include "player/CommandWords.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"
#include "support/WalkedLevel.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/speech/Occasions.h"

#include <gtest/gtest.h>
#include <utility>

// Some remarks get an answer and some end the chat, or the same two would never be silent.
TEST(TalkTest, ChatsComeToAnEnd) {
    KindLevel level({{.kind = Kinds::Thug, .origin = {0, 0, 30}},
                     {.kind = Kinds::Thug, .keys = {{"angle", "180"}}, .origin = {100, 0, 30}}});
    // The second search passes over the first thug it is given, so the two references are
    // different people.
    Character &listener = *level.FindCharacter(Kinds::Thug), &speaker = *level.FindCharacter(Kinds::Thug, &listener);
    Relations().CreateRecord(listener, speaker);
    int answers = 0;
    constexpr int32_t remarks = Occasion::Chat.plain.count;
    for (int32_t remark = 0; remark < remarks; ++remark) {
        // Time jumps 20 seconds for each remark, so one round does not disturb the next. The
        // speaker fell silent 2 seconds ago and the listener 4 seconds ago, which makes the
        // speaker's remark the latest one.
        const float now = Level().levelTime += 20;
        speaker.voice.lastLine = {Saying::Chat, remark, 0, {}};
        speaker.voice.spokeUntil = now - 2;
        speaker.dialogue.partner = &listener;
        listener.voice.spokeUntil = now - 4;
        listener.dialogue.partner = &speaker;
        listener.dialogue.isOpen = true;
        Talk(listener);
        // An answer sets spokeUntil to now or later. Without one it still holds now - 4 and adds
        // nothing.
        answers += listener.voice.spokeUntil >= now;
    }
    EXPECT_EQ(answers, remarks / 2);
}

class SpokenToFromBehind : public testing::TestWithParam<const char*> {};

// A stranger, and one who may come along.
INSTANTIATE_TEST_SUITE_P(Sides, SpokenToFromBehind, testing::Values("0", "1"));

// The player stands 100 units behind a man who looks east. After ten seconds there must still be
// no relation, so the turning that follows is not caused by his having noticed the player.
TEST_P(SpokenToFromBehind, TurnsRoundAndAnswers) {
    KindLevel level({{.kind = Kinds::Thug, .keys = {{"side", GetParam()}}, .origin = {0, 0, 30}}});
    Character& man = *level.FindCharacter(Kinds::Thug); // looks to the east
    PlayerEntity& player = level.PlacePlayer({-100, 0, 25});
    level.RunSeconds(10);
    ASSERT_FALSE(Relations().FindRelation(man, player));

    KeepFacing(man, player);
    level.RunSeconds(2);
    EXPECT_TRUE(IsFacingTarget(man, player));

    // He is turned away again, so that facing the player at the end is the work of the talk and
    // not left over from KeepFacing.
    man.eulerAngles.y = 0;
    player.Record().viewState.viewAngles = {};
    UserCommand command;
    Commands().Execute(player, command, CommandWord::TalkFirst);
    const float asked = Level().levelTime;
    level.RunSeconds(5);
    EXPECT_GE(man.voice.spokeUntil, asked);
    EXPECT_TRUE(IsFacingTarget(man, player));
}

static constexpr int32_t FirstFrameDown = 238; // of a bystander

TEST(TalkTest, BystandersDuckUntilTheShootingIsOver) {
    KindLevel level({{.kind = Kinds::Bystander, .origin = {0, 0, 30}}});
    const Entity& man = *level.Find(Kinds::Bystander);
    PlayerEntity& player = level.PlacePlayer({300, 0, 25});
    level.RunSeconds(1);
    EXPECT_LT(man.frame, FirstFrameDown);
    // All three noises come within the same moment. He must be down after 3 seconds and up again
    // after 10 more without any noise.
    for (const NoiseOf noise : {NoiseOf::Shot, NoiseOf::Impact, NoiseOf::Movement}) // at a wall, and leaps
        MakeNoise(player, noise);
    level.RunSeconds(3);
    EXPECT_GE(man.frame, FirstFrameDown);
    level.RunSeconds(10);
    EXPECT_LT(man.frame, FirstFrameDown);
}

TEST(TalkTest, BystandersDuckFromBlows) {
    KindLevel level({{.kind = Kinds::Bystander, .origin = {0, 0, 30}}});
    Character& man = *level.FindCharacter(Kinds::Bystander);
    PlayerEntity& player = level.PlacePlayer({60, 0, 25}, ItemIndex::Pipe);
    level.RunSeconds(1);
    // No noise is made here, so the blow alone has to send him down.
    Damage().ApplyDamage(man, {.inflictor = &player, .attacker = &player, .damage = 8});
    level.RunSeconds(4);
    EXPECT_GE(man.frame, FirstFrameDown);
}

TEST(TalkTest, BystandersWhoSeeAMurderStayDown) {
    KindLevel level(
        {{.kind = Kinds::Bystander, .origin = {0, 0, 30}}, {.kind = Kinds::Bystander, .origin = {0, 80, 30}}});
    // Both are of the same kind, so the witness is found by searching on from the victim.
    Character& victim = *level.FindCharacter(Kinds::Bystander);
    const Character& man = *level.FindCharacter(Kinds::Bystander, &victim);
    PlayerEntity& player = level.PlacePlayer({300, 0, 25});
    level.RunSeconds(1);
    MakeNoise(player, NoiseOf::Shot);
    Damage().ApplyDamage(victim, {.inflictor = &player, .attacker = &player, .damage = 1000});
    // Noise alone keeps a bystander down for less than 13 seconds, as the test of the shooting
    // shows. Still being down after 20 is therefore due to the murder.
    level.RunSeconds(20);
    EXPECT_GE(man.frame, FirstFrameDown);
}

// Who once came near with a weapon in his hand can talk to people again when it is away.
TEST(TalkTest, BystandersFearTheWeaponAndNotWhoCarriesIt) {
    KindLevel level({{.kind = Kinds::Bystander, .keys = {{"angle", "0"}}, .origin = {0, 0, 30}}});
    Character& man = *level.FindCharacter(Kinds::Bystander);
    PlayerEntity& player = level.PlacePlayer({100, 0, 25}, ItemIndex::Pipe);
    MakeHostile(man, player);
    level.Play(5);
    // The pipe in his hand keeps the player an enemy. Only putting it away changes between the two
    // checks, so it must be what ends the fear.
    EXPECT_EQ(man.enemy, &player);
    level.PutWeaponAway();
    level.Play(5); // he may be in the middle of a gesture
    EXPECT_EQ(man.enemy, nullptr);
}

TEST(TalkTest, BystandersForgiveAStrayBullet) {
    for (const char* side : {"1", "0"}) { // of a friend of the player's, and of whoever else lives on
        KindLevel level({{.kind = Kinds::Bystander, .keys = {{"health", "500"}}, .origin = {0, 0, 30}},
                         {.kind = Kinds::Thug, .keys = {{"side", side}}, .origin = {0, 200, 30}}});
        Character& man = *level.FindCharacter(Kinds::Bystander);
        Character& shooter = *level.FindCharacter(Kinds::Thug);
        level.PlacePlayer({100, 0, 25});
        level.Play(1);
        man.TakeHurt(&shooter, 10);
        // Proves that the bullet did make him hostile for a moment. Otherwise the missing enemy
        // after 5 seconds would show nothing. His 500 health keeps the wound of 10 from mattering.
        ASSERT_TRUE(Relations().HasFlag(man, shooter, RelationFlag::MadeHostile));
        level.Play(5);
        EXPECT_EQ(man.enemy, nullptr) << side;
    }
}

// Whoever waits on his round and hears others shoot stays down until it is over, though the player holds no weapon, and
// then walks on.
TEST(TalkTest, BystandersWalkNowhereWhileTheyDuck) {
    MapSource source = BoxLevel::Room();
    AddTo(source, {.kind = Kinds::Bystander, .keys = {{"target", "well"}}, .origin = {0, 200, 30}});
    // He waits 6 seconds at the well at y 300 before he goes on to the door at y -300.
    AddTo(source, {.kind = Kinds::PatrolPoint,
                   .keys = {{"label", "well"}, {"target", "door"}, {"wait", "6"}},
                   .origin = {0, 300, 25}});
    AddTo(source, {.kind = Kinds::PatrolPoint, .keys = {{"label", "door"}}, .origin = {0, -300, 25}});
    AddTo(source, {.kind = Kinds::Thug, .origin = {400, 200, 30}});
    WalkedLevel level(source, Vector3{0, 0, 25}, {400, 0, 25});
    const Character& man = *level.FindCharacter(Kinds::Bystander);
    level.Play(6);
    // Twenty shots half a second apart last 10 seconds, longer than his wait of 6. Without ducking
    // he would leave for the door in the meantime, so he must still be beyond y 250 afterwards.
    for (int i = 0; i < 20; ++i) {
        MakeNoise(*level.FindCharacter(Kinds::Thug), NoiseOf::Shot);
        level.Play(0.5f);
        EXPECT_TRUE(IsCrouched(man)) << i;
    }
    EXPECT_GT(man.position.y, 250);
    // Once it is quiet he has to get up and walk on, which brings him below y 200 on his way to
    // the door.
    level.Play(12);
    EXPECT_LT(man.position.y, 200);
}

// Also not from those who only saw it.
TEST(TalkTest, WhoHurtsPeopleGetsNoFriendlyWord) {
    KindLevel level(
        {{.kind = Kinds::Bystander, .origin = {0, 0, 30}}, {.kind = Kinds::Bystander, .origin = {0, 80, 30}}});
    Character &victim = *level.FindCharacter(Kinds::Bystander),
              &witness = *level.FindCharacter(Kinds::Bystander, &victim);
    PlayerEntity& player = level.PlacePlayer({100, 40, 25});
    level.RunSeconds(1);
    victim.TakeHurt(&player, 10);
    // Gives both of them time to calm down before they are spoken to.
    level.RunSeconds(12);
    // The witness was not hurt, yet a friendly word must bring him to the same category of lines
    // as the victim. The last line is cleared first, so that an earlier cry does not count.
    for (Character* asked : {&victim, &witness}) {
        asked->voice.lastLine = {};
        Game().lookedAtCharacter = asked;
        Commands().Talk(player, Tone::Friendly);
        level.RunSeconds(8);
        EXPECT_EQ(asked->voice.lastLine.category, Occasion::ToCulprit.plain.category);
        EXPECT_GE(asked->voice.lastLine.index, Occasion::ToCulprit.plain.first);
    }
}

TEST(TalkTest, WhoIsOffendedAnswersOnce) {
    KindLevel level({{.kind = Kinds::Bystander, .origin = {0, 0, 30}}});
    Character& man = *level.FindCharacter(Kinds::Bystander);
    PlayerEntity& player = level.PlacePlayer({100, 0, 25});
    level.RunSeconds(1);
    Game().lookedAtCharacter = &man;
    Commands().Talk(player, Tone::Rude);
    level.RunSeconds(8);
    // Reads the time of the answer and sets it to 0 in one step. Should he speak again in the next
    // 40 seconds, it would no longer be 0.
    EXPECT_GT(std::exchange(man.voice.spokeUntil, 0), 0);
    level.RunSeconds(40);
    EXPECT_EQ(man.voice.spokeUntil, 0);
}

TEST(TalkTest, WhoeverStaysIsGreetedTwiceUntilHeComesBack) {
    KindLevel level({{.kind = Kinds::Thug, .keys = {{"side", "0"}, {"angle", "180"}}, .origin = {100, 0, 30}}});
    const Character& man = *level.FindCharacter(Kinds::Thug);
    PlayerEntity& player = level.PlacePlayer({0, 0, 25});
    // Watches for 600 steps of a tenth, a full minute, and counts how often spokeUntil changes.
    // Each change is one thing said.
    const auto countGreetings = [&] {
        int greetings = 0;
        for (int tenth = 0; tenth < 600; ++tenth) {
            const float before = man.voice.spokeUntil;
            level.Play(0.1f);
            greetings += man.voice.spokeUntil != before;
        }
        return greetings;
    };
    EXPECT_EQ(countGreetings(), 2);
    // Takes the player 3000 units away and back, 15 seconds at each place, which has to start the
    // count of greetings afresh. The position is written directly, so the collision world must be
    // told by linking him again.
    for (const float place : {-3000.0f, 0.0f}) {
        player.position.x = place;
        Collision().LinkEntity(player);
        level.RunSeconds(15);
    }
    EXPECT_EQ(countGreetings(), 2);
}

TEST(TalkTest, WhoIsForHireHasHeardOfAMurder) {
    KindLevel level({{.kind = Kinds::Thug, .keys = {{"side", "1"}}, .origin = {0, 0, 30}}});
    const Character& man = *level.FindCharacter(Kinds::Thug);
    PlayerEntity& player = level.PlacePlayer({100, 0, 25});
    level.RunSeconds(1);
    Game().progress.mapFlags |= MapFlag::PeopleDied;
    // The same friendly word is spoken twice. The first time he must tell the rumour, the second
    // time anything but that.
    for (const bool isNews : {true, false}) {
        Game().lookedAtCharacter = level.FindCharacter(Kinds::Thug);
        Commands().Talk(player, Tone::Friendly);
        level.RunSeconds(8);
        EXPECT_EQ(man.voice.lastLine.category == Occasion::Rumour.plain.category, isNews);
    }
}
