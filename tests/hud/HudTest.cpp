/*
 * Checks what the HUD tells the player: captions for what he looks at, subtitles, objectives,
 * hints, notices and damage arrows. The prompt tests build a small level, place the player, let
 * him look ahead and read the caption. The others use a fixture that steps the host and the HUD
 * together and then look at the parts of the HUD. Hud(), Level(), Settings() and the input devices
 * are reached globally, so the order of steps within a test matters: a film, a binding or a held
 * key stays until the test takes it back.
 */
#include "entities/Character.h"
#include "entities/GameState.h"
#include "hud/HudController.h"

#include "combat/damage/DamageSystem.h"
#include "combat/items/ItemTable.h"
#include "engine/Host.h"
#include "engine/input/InputSystem.h"
#include "entities/HudEvent.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "game/saves/SettingsManager.h"
#include "hud/HintText.h"
#include "hud/InteractionPrompts.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"
#include "objects/movers/WallSwitch.h"
#include "player/CommandWords.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"
#include "world/EntityWorld.h"
#include "world/Hint.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace {

// Members are built in the order they stand in, so host and game exist before Hud() is asked for,
// and they are destroyed in the reverse order.
struct HudTest : testing::Test {
    engine::Host host{{.headless = true, .content = "content/sources"}};
    TestGame game;
    HudController& hud = Hud();

    void Pass(float seconds) {
        // Time goes by in whole frames of 0.1 seconds, at least one for any positive span:
        // Pass(0.2f) makes two, and Pass(1.0f / 60) still makes one.
        for (float passed = 0; passed < seconds; passed += 0.1f) {
            host.Frame(0.1);
            hud.Update();
        }
    }
};

// As he does in each of his steps.
void LookAhead() {
    // The two searches come first, for what can be used and for who can be spoken to, since the
    // prompt is made from what they have found.
    Commands().LookForUsable(*LocalPlayer());
    Commands().LookForListener(*LocalPlayer());
    UpdateInteractionPrompt();
}

} // namespace

// A gate that slides upward, by hand or by a lever elsewhere, seen from its foot.
TEST(Prompts, AnOpenDoorNoLongerSaysHowItOpens) {
    engine::Host host{{.headless = true, .content = "content/sources"}};
    for (const auto& [label, words] :
         {std::pair{"gate", "It opens from somewhere else"}, std::pair{"", "Open the door"}}) {
        // The label decides between the two captions: a gate that carries one is opened from
        // elsewhere, and one without is opened by hand.
        KindLevel level({{.kind = Kinds::SlidingDoor,
                          .keys = {{"angle", "-1"}, {"label", label}, {"wait", "-1"}, {"travel_inset", "90"}},
                          .size = {64, 8, 96}}});
        Entity& gate = *level.Find(Kinds::SlidingDoor);
        PlayerEntity& player = level.Player();
        player.health = 100;
        // The gate is 64 wide, so x = 32 is its middle, and yaw 90 looks along +y from y = -60
        // towards it.
        player.position = {32, -60, 24};
        player.Record().viewState.viewAngles = {0, 90, 0};
        LookAhead();
        EXPECT_TRUE(Hud().GetCaptionText().ends_with(words)) << Hud().GetCaptionText();
        gate.BeUsed(nullptr, nullptr);
        level.RunSeconds(3);
        // He is lifted along with the gate until his eye is 24 units above its new position. So he
        // still looks straight at it, and the caption is empty because it is open, not because it
        // has left his view.
        player.position.z = gate.position.z + 24 - player.eyeHeight;
        LookAhead();
        EXPECT_EQ(Hud().GetCaptionText(), "");
    }
}

TEST(Prompts, ADeadPlayerReadsWhatHasKilledHim) {
    engine::Host host{{.headless = true, .content = "content/sources"}};
    for (const auto& [cause, words] :
         {std::pair{DamageCause::Lightning, "lightning"}, std::pair{DamageCause::KillBox, "something heavy"},
          std::pair{DamageCause::Bite, "a bite"}}) {
        // A new level for every cause, since the player of the last one is dead.
        KindLevel level({});
        PlayerEntity& player = level.Player();
        // With 1 health left and no protection against the 100 damage, this one blow kills him, so
        // its cause is what the name is taken from.
        player.health = 1;
        Damage().ApplyDamage(player, {.damage = 100, .flags = DamageFlag::NoProtection, .cause = cause});
        EXPECT_EQ(NameOfKiller(player), words);
    }
}

// Whoever stands right against a switch looks over it. Once its machine has what it needs, there is nothing to press.
TEST(Prompts, ASwitchAnswersToWhoStandsCloseUntilItsWorkIsDone) {
    engine::Host host{{.headless = true, .content = "content/sources"}};
    // The switch faces 180, towards -x, and after a wait of 1 it comes out again, well within the
    // 4 seconds that the test runs on.
    KindLevel level({{.kind = Kinds::WallSwitch,
                      .keys = {{"angle", "180"}, {"target", "machine"}, {"wait", "1"}},
                      .size = {8, 14, 20},
                      .origin = {0, 0, 40}}});
    const std::string coil(ItemTable::Find(ItemIndex::Coil)->name);
    level.Spawn({.kind = Kinds::ItemGate, .keys = {{"label", "machine"}, {"target", "none"}, {"item", coil}}});
    const Entity& button = *level.Find(Kinds::WallSwitch);
    PlayerEntity& player = level.Player();
    player.health = 100;
    // He stands 16 units before its near side, level with its middle, and view angles of zero look
    // along +x, straight at it.
    player.position = {button.absBoundsMin.x - 16, button.Middle().y, 25};
    player.Record().viewState.viewAngles = {};
    LookAhead();
    EXPECT_NE(Hud().GetCaptionText(), "");
    UserCommand command;
    // The first press comes without the coil. The switch goes in and out again, but the machine
    // has not got what it needs, so the prompt is still there afterwards.
    Commands().Execute(player, command, CommandWord::Interact);
    EXPECT_TRUE(static_cast<const WallSwitch&>(button).IsPressed());
    level.RunSeconds(4);
    ASSERT_FALSE(static_cast<const WallSwitch&>(button).IsPressed());
    LookAhead();
    EXPECT_NE(Hud().GetCaptionText(), "");
    // Now he has the one coil. The second press hands it over, the count falls from 1 to 0, and
    // with the machine served the switch offers nothing more.
    player.Record().carried.inventory[ItemIndex::Coil] = 1;
    Commands().Execute(player, command, CommandWord::Interact);
    level.RunSeconds(4);
    EXPECT_EQ(player.Record().carried.inventory[ItemIndex::Coil], 0);
    LookAhead();
    EXPECT_EQ(Hud().GetCaptionText(), "");
    Entity& machine = *level.Find(Kinds::ItemGate);
    // The prompt depends on the machine at the moment of looking: as soon as it answers again, the
    // switch does too.
    machine.answersUse = true;
    LookAhead();
    EXPECT_NE(Hud().GetCaptionText(), "");
    // With its target gone the switch has nothing to set off, so it falls silent. The reference to
    // the machine must not be used after this.
    World().Free(machine);
    LookAhead();
    EXPECT_EQ(Hud().GetCaptionText(), "");
}

// The box around somebody is wider than he is, and reaches before the switch beside him.
TEST(Prompts, WhatTheEyeRestsOnComesBeforeWhoStandsBesideIt) {
    engine::Host host{{.headless = true, .content = "content/sources"}};
    // The thug stands straight ahead at x = 60, and the switch lies behind him and to the left,
    // from about x = 80 and y = 20.
    KindLevel level(
        {{.kind = Kinds::Thug, .keys = {{"angle", "180"}}, .origin = {60, 0, 25}},
         {.kind = Kinds::WallSwitch, .keys = {{"angle", "180"}}, .size = {8, 14, 20}, .origin = {80, 20, 50}}});
    PlayerEntity& player = level.PlacePlayer({0, 0, 25});
    const auto captionAt = [&](float yaw) {
        // Both pairs of angles are set, so that the look direction and the view agree.
        player.Record().lookAngles = player.Record().viewState.viewAngles = {0, yaw, 0};
        Level().levelTime += 1; // what he has just passed still answers
        LookAhead();
        return Hud().GetCaptionText();
    };
    EXPECT_NE(captionAt(0).find("Talk to"), std::string::npos);
    player.noise.kind = NoiseOf::Shot;
    player.noise.until = Level().levelTime + 10;
    EXPECT_NE(captionAt(0).find("Talk to"), std::string::npos) << "also just after a shot";
    // At yaw 17 the line of sight is at y = 80 * tan 17 = 24.5 when it reaches x = 80, which is on
    // the switch. It passes the thug at y = 18, near enough for the wider box around him, and yet
    // the switch wins.
    EXPECT_NE(captionAt(17).find("Press"), std::string::npos) << captionAt(17);
    EXPECT_NE(captionAt(-17).find("Talk to"), std::string::npos); // nothing else is there
    // At yaw -25 the line passes the thug 28 units to the side, too far even for the wider box.
    EXPECT_EQ(captionAt(-25), "");
}

TEST(Prompts, NothingAnswersThroughWhatLiesBeforeIt) {
    engine::Host host{{.headless = true, .content = "content/sources"}};
    for (const int32_t kind : {Kinds::WallSwitch, Kinds::SlidingDoor}) {
        // The grille at y = 40 lies between the player and the thing at y = 60, and is both wider
        // and taller than that, 60 by 110 against 40 by 100, so no line of sight slips past it.
        KindLevel level({{.kind = kind, .keys = {{"angle", "90"}}, .size = {40, 8, 100}, .origin = {0, 60, 0}},
                         {.kind = Kinds::SwitchableWall,
                          .options = {"vanishes"},
                          .keys = {{"label", "grille"}},
                          .size = {60, 4, 110},
                          .origin = {0, 40, 0}}});
        Entity& usable = *level.Find(kind);
        PlayerEntity& player = level.PlacePlayer({0, 0, 25});
        player.eyeHeight = 36;
        player.Record().lookAngles = player.Record().viewState.viewAngles = {0, 90, 0};
        // A switch and a door both move when they are used, so a position other than this one
        // shows that the command has reached them.
        const Vector3 rest = usable.position;
        // Closed has to come first: once the grille has been used it is out of the way for the
        // rest of this level.
        for (const bool isOpen : {false, true}) {
            if (isOpen) level.Find(Kinds::SwitchableWall)->BeUsed(nullptr, nullptr);
            LookAhead();
            EXPECT_EQ(!Hud().GetCaptionText().empty(), isOpen) << kind;
            UserCommand command;
            // The command is tried as well as the caption, so that what he reads and what he can
            // do are held to the same rule.
            Commands().Execute(player, command, CommandWord::Interact);
            level.RunSeconds(1);
            EXPECT_EQ(usable.position != rest, isOpen) << kind;
        }
    }
}

TEST_F(HudTest, StaysHiddenWhileThePlayerIsNotHisOwnMaster) {
    PlayerRecord& record = game.Player().Record();
    // Hides the HUD first and then asks for it, so the answer tells whether showing was refused
    // and doesn't depend on the state before.
    const auto canShow = [&] {
        hud.SetHidden(true);
        hud.SetHidden(false);
        return !hud.IsHidden();
    };
    EXPECT_TRUE(canShow());
    record.film = &game.Player(); // any entity will do
    EXPECT_FALSE(canShow());
    // Each reason is taken back before the next is set, so that every refusal has a single cause.
    record.film = nullptr;
    Level().isShop = true;
    EXPECT_FALSE(canShow());
    Level().isShop = false;
    Game().SetSkill(GameState::HighestSkill);
    EXPECT_FALSE(canShow());
}

TEST_F(HudTest, APromptTakesTheCaptionsPlace) {
    // The prompt wipes the caption that stands there, and a caption set later leaves the prompt as
    // it is.
    hud.SetCaptionText("a door");
    hud.SetPromptText("try again");
    EXPECT_EQ(hud.GetCaptionText(), "");
    hud.SetCaptionText("a door");
    EXPECT_EQ(hud.GetPromptText(), "try again");
}

TEST_F(HudTest, FourSubtitlesAtMostAndEachForAFewSeconds) {
    Settings().applied.general.subtitles = false;
    hud.subtitleLines.ShowLine("Ivo", "UiTexts", "QUIT");
    EXPECT_TRUE(hud.subtitleLines.Lines().empty()) << "they are switched off";
    Settings().applied.general.subtitles = true;
    hud.subtitleLines.ShowLine("Tom", "UiTexts", "QUIT"); // to somebody else
    // Six lines for four places: QUIT and the first YES have to go, which leaves NO in front.
    for (const char* key : {"QUIT", "YES", "NO", "BACK", "YES", "APPLY"})
        hud.subtitleLines.ShowLine("Ivo", "UiTexts", key, Colour::White);
    ASSERT_EQ(hud.subtitleLines.Lines().size(), 4u);
    EXPECT_EQ(hud.subtitleLines.Lines().front().text, "<color=#FFFFFF>Ivo: <color=#FFFFFF>No");
    // After 5.2 seconds a line has faded to about half, and 1.2 seconds later, at 6.4, it is gone.
    Pass(5.2f);
    EXPECT_NEAR(hud.subtitleLines.Lines().front().Alpha(), 0.5f, 0.06f);
    Pass(1.2f);
    EXPECT_TRUE(hud.subtitleLines.Lines().empty());
}

TEST_F(HudTest, AnObjectiveGoesAfterItsOutcome) {
    hud.SetHidden(false);
    hud.objectivePopups.ShowStarted(1, "objective_0");
    hud.objectivePopups.ShowStarted(2, "objective_1");
    // Twenty seconds without an outcome change nothing. Only the first gets one, and 3.2 seconds
    // later the other stands alone.
    Pass(20);
    EXPECT_EQ(hud.objectivePopups.Popups().size(), 2u);
    hud.objectivePopups.ShowCompleted(1, false);
    Pass(3.2f);
    ASSERT_EQ(hud.objectivePopups.Popups().size(), 1u);
    EXPECT_EQ(hud.objectivePopups.Popups().front().objectiveBit, 2u);
}

TEST_F(HudTest, AllObjectivesStandThereUntilTheyEnd) {
    hud.SetHidden(false);
    // Objectives are told apart by their bit, hence 1, 2, 4 and 8. They share one text, which
    // allows the comparison between two lines further down.
    for (uint64_t objective : {1, 2, 4, 8})
        hud.objectivePopups.ShowStarted(objective, "objective_0");
    Pass(60);
    EXPECT_EQ(hud.objectivePopups.Lines().size(), 4u);
    hud.objectivePopups.ShowCompleted(2, true);
    Pass(0.5f);
    const auto lines = hud.objectivePopups.Lines();
    ASSERT_EQ(lines.size(), 4u);
    // Half a second after the outcome about half of the line is struck out, while its text is
    // still complete and it keeps its place among the four.
    EXPECT_NEAR(lines[1].struckOut, 0.5f, 0.1f);
    EXPECT_EQ(lines[1].text, lines[0].text) << "the whole of it";
    // That makes 3.5 seconds since the outcome, and the line has left.
    Pass(3);
    EXPECT_EQ(hud.objectivePopups.Lines().size(), 3u);
}

TEST_F(HudTest, TakenThingsShowOneAfterAnother) {
    for (int32_t item : {ItemIndex::Bullets, ItemIndex::Pistol, ItemIndex::FirstAid})
        hud.takenItems.Push(item);
    // The first thing is up after 0.2 seconds and has made room for the second after 0.7. The
    // third is still waiting then.
    Pass(0.2f);
    EXPECT_EQ(hud.takenItems.CurrentItem(), ItemIndex::Bullets);
    Pass(0.5f);
    EXPECT_EQ(hud.takenItems.CurrentItem(), ItemIndex::Pistol);
}

TEST_F(HudTest, AFilmIsNoPlaceForNotices) {
    // A reference into the player's record, so that assigning to it starts or ends the film for
    // the HUD at once.
    EntityRef& film = game.Player().Record().film;
    hud.ShowNotice("saved");
    hud.takenItems.Push(ItemIndex::Bullets);
    Pass(0.2f);
    EXPECT_EQ(hud.TitleAlpha(), 1);
    film = &game.Player();
    EXPECT_EQ(hud.TitleAlpha(), 0);
    // Taken during the film, it waits through these 3 seconds and appears in the first frame after
    // the film.
    hud.takenItems.Push(ItemIndex::Pistol);
    Pass(3);
    film = nullptr;
    Pass(0.1f);
    EXPECT_EQ(hud.takenItems.CurrentItem(), ItemIndex::Pistol) << "what the film has given is told after it";
    film = &game.Player();
    // A title shown this way is seen during a film, unlike the notice above.
    hud.ShowTitleText("the level's name", 0, 2, 1);
    EXPECT_EQ(hud.TitleAlpha(), 1);
}

TEST_F(HudTest, TheJournalCallsFromTheFourthStepOn) {
    // Three steps pass in silence and the fourth calls.
    for (bool isShown : {false, false, false, true}) {
        hud.journalReminder.Advance();
        EXPECT_EQ(hud.journalReminder.IsShown(), isShown);
    }
    // Hiding doesn't start the count again, so a single further step is enough to call once more.
    hud.journalReminder.Hide();
    hud.journalReminder.Advance();
    EXPECT_TRUE(hud.journalReminder.IsShown());
}

TEST_F(HudTest, ArrowsPointOnlyToWhoeverHasADirection) {
    Entity attacker;
    attacker.slotIndex = 5;
    attacker.position = {100, 0, 0};
    // Nobody, the player himself and the world have no direction to point in, so none of them adds
    // an arrow.
    hud.damageIndicators.Show(nullptr);
    hud.damageIndicators.Show(&game.Player());
    hud.damageIndicators.Show(World().GetWorldEntity());
    attacker.collisionKind = CollisionKind::Trigger; // steam that he stands in
    hud.damageIndicators.Show(&attacker);
    EXPECT_EQ(hud.damageIndicators.Count(), 0u);
    // The same attacker counts as soon as he is no trigger. His arrow is gone after 1.4 seconds.
    attacker.collisionKind = CollisionKind::Brush;
    hud.damageIndicators.Show(&attacker);
    EXPECT_EQ(hud.damageIndicators.Count(), 1u);
    Pass(1.4f);
    EXPECT_EQ(hud.damageIndicators.Count(), 0u);

    struct Case {
        float yaw;
        Vector3 source;
        float angle;
    };
    // The angle is the bearing of the source less the yaw of the view: at yaw 90 a source along +x
    // has the bearing 0, which gives -90. Height plays no part, as the first case with its z of 50
    // shows.
    const Case cases[] = {{0, {100, 0, 50}, 0}, {0, {0, 100, 0}, 90}, {0, {0, -100, 0}, -90}, {90, {100, 0, 0}, -90}};
    for (const Case& one : cases)
        EXPECT_NEAR(DamageIndicatorPool::GetDirectionAngle({}, {0, one.yaw, 0}, one.source), one.angle, 0.01f);
}

TEST_F(HudTest, ALessonGoesForGoodWhenItIsFollowed) {
    // The HUD must be updated while the key is down, or it would miss the press. The second
    // afterwards gives a finished line time to leave.
    const auto press = [&](const char* key) {
        engine::InputSystem::Feed(*engine::InputSystem::Keyboard().Find(key), 1);
        hud.Update();
        engine::InputSystem::Feed(*engine::InputSystem::Keyboard().Find(key), 0);
        Pass(1);
    };
    hud.SetHidden(false);
    hud.hints.Show("HINT_STRIKE", "shoot"); // which also tells how to draw the pipe
    Pass(0.5f);
    // Drawing the pipe isn't what the lesson "shoot" waits for, so the hint stays.
    press("1");
    EXPECT_FALSE(hud.hints.Lines().empty());
    // A lesson listens to the action and not to a fixed key, so the newly bound b fulfils it.
    Input().Button(PlayerAction::Attack).action.ApplyBindingOverride(0, "keyboard/b");
    press("b");
    EXPECT_TRUE(hud.hints.Lines().empty());
    // A lesson once followed is remembered, and the same hint no longer appears under its name.
    hud.hints.Show("HINT_STRIKE", "shoot");
    Pass(0.5f);
    EXPECT_TRUE(hud.hints.Lines().empty());
    hud.hints.Show("HINT_STRIKE");
    EXPECT_FALSE(hud.hints.Lines().empty()) << "here it is no lesson";
    hud.hints.Clear();

    hud.hints.Show("HINT_GATE");
    hud.hints.Show("HINT_CLOCK");
    hud.hints.Show("HINT_JUMP", "jump");
    Pass(0.5f);
    press("space");
    EXPECT_EQ(hud.hints.Lines().size(), 2u) << "the third one still waited";
}

TEST_F(HudTest, AHintSpeaksOfTheDeviceInUse) {
    const auto use = [](engine::InputDevice& device, std::string_view control) {
        // Pressed and let go at once: the device counts as the one used last, and nothing stays
        // held.
        for (const float value : {1.0f, 0.0f})
            engine::InputSystem::Feed(*device.Find(control), value);
    };
    engine::InputDevice& gamepad = engine::InputSystem::ConnectGamepad("xbox");
    use(gamepad, "south");
    const auto says = [](std::string_view hint, std::string_view words) {
        return HintText(hint).find(words) != std::string::npos;
    };
    EXPECT_TRUE(says("HINT_MOVE", "stick"));
    EXPECT_TRUE(says("SAVE_REMINDER", "<glyph=dpad_down"));
    // Binding 1 is the gamepad's, so clearing it leaves him without a button for saving there,
    // while F5 on the keyboard still works below.
    Input().Button(PlayerAction::QuickSave).action.ApplyBindingOverride(1, "");
    hud.hints.RemindToSave();
    hud.hints.Show("HINT_STYLE", "style");
    hud.hints.Update(true, false);
    EXPECT_TRUE(hud.hints.Lines().empty()) << "he has a button for neither";
    use(engine::InputSystem::Keyboard(), "w");
    EXPECT_TRUE(says("SAVE_REMINDER", "F5"));
    EXPECT_TRUE(says("HINT_SNEAK", "Left Shift"));
    Settings().applied.general.alwaysRun = false; // then that key lets him run
    EXPECT_FALSE(says("HINT_SNEAK", "Left Shift"));
}

TEST(Hints, NobodyPutsAwayTheWeaponThatHeNeeds) {
    engine::Host host{{.headless = true, .content = "content/sources"}};
    KindLevel level({{.kind = Kinds::Thug, .keys = {{"side", "2"}}, .origin = {300, 0, 25}},
                     {.kind = Kinds::Hint,
                      .options = {"needs_weapon"},
                      .keys = {{"message", "HINT_WATCH_GATE"}, {"from", "alarm"}, {"until", "gate"}}}});
    PlayerEntity& player = level.PlacePlayer({0, 0, 25});
    // A reference to the thug's own enemy, so each assignment below starts or ends his fight with
    // the player.
    CharacterRef& enemy = level.FindCharacter(Kinds::Thug)->enemy;
    // Offers the lesson anew and answers whether any hint is up after one update, so a hint that
    // is withdrawn in that update counts as not told.
    const auto isToldTo = [] {
        ShowInHud(WeaponLesson);
        Hud().Update();
        return !Hud().hints.Lines().empty();
    };
    EXPECT_TRUE(isToldTo());
    enemy = &player;
    EXPECT_FALSE(isToldTo()) << "somebody fights him";
    enemy = nullptr;
    EXPECT_TRUE(isToldTo()) << "it is of use again";
    // The hint entity holds from the use of "alarm" until that of "gate". The player must also
    // touch it before its need for a weapon reaches him.
    Hint::LabelUsed("alarm");
    World().TouchTriggers(player);
    EXPECT_FALSE(isToldTo()) << "he is to fight";
}

TEST_F(HudTest, OnlyTheLatestHintStaysInAFight) {
    for (const char* key : {"HINT_GATE", "HINT_CLOCK", "HINT_BOILER"})
        hud.hints.Show(key);
    hud.hints.Update(true, false);
    // Each round asks for a frame of 0.1 seconds, so the older hints have two seconds to leave.
    for (int frame = 0; frame < 20; ++frame) {
        hud.hints.Update(true, true);
        Pass(1.0f / 60);
    }
    ASSERT_EQ(hud.hints.Lines().size(), 1u);
    EXPECT_EQ(hud.hints.Lines().front().key, "HINT_BOILER");
}

TEST_F(HudTest, AHintDoesntWaitForOneThatIsDone) {
    hud.SetHidden(false);
    hud.hints.Show("HINT_GATE");
    hud.hints.Show("HINT_CLOCK");
    Pass(1.5f);
    EXPECT_EQ(hud.hints.Lines().front().key, "HINT_GATE");
    // Without this end the second hint would still be waiting. An age above zero shows that its
    // own time has begun.
    hud.hints.End("HINT_GATE");
    Pass(1);
    ASSERT_EQ(hud.hints.Lines().size(), 1u);
    EXPECT_GT(hud.hints.Lines().front().age, 0);
}

TEST_F(HudTest, AHintTellsTheRestWhenItComesBack) {
    hud.SetHidden(false);
    hud.hints.Show("HINT_BOILER");
    EXPECT_FALSE(hud.hints.Lines().front().tellsAll);
    Pass(20);
    // The first showing gives the short form. The second, after 20 seconds, gives the whole, which
    // is the short form, a full stop and the rest.
    hud.hints.Show("HINT_BOILER");
    EXPECT_TRUE(hud.hints.Lines().front().tellsAll);
    EXPECT_TRUE(HintText("HINT_BOILER").starts_with(HintText("HINT_BOILER", false) + ". "));
}

TEST_F(HudTest, ATaskRemindsOfSavingOnceAndInPeace) {
    // The update is given the state of the fight directly, and only the reminder is counted,
    // because the hint of the task may stand there too.
    const auto isReminded = [&](bool isInFight) {
        hud.hints.Update(true, isInFight);
        return std::ranges::count(hud.hints.Lines(), "SAVE_REMINDER", &HudHints::Line::key) > 0;
    };
    ShowInHud(News::Hint{.text = "HINT_GOD", .isBeforeDanger = true});
    Pass(10);
    // A fight puts the reminder away without using it up: it comes back when peace does, twice
    // over.
    for (const bool isInFight : {true, false, true, false})
        EXPECT_EQ(isReminded(isInFight), !isInFight);
    hud.hints.Clear();
    // A second task of the same kind brings no reminder, even in peace.
    ShowInHud(News::Hint{.text = "HINT_GOD", .isBeforeDanger = true});
    EXPECT_FALSE(isReminded(false));
}

TEST_F(HudTest, AKeyHeldSinceBeforeAFilmDoesntSkipIt) {
    const auto hold = [&](float value) {
        engine::InputSystem::Feed(*engine::InputSystem::Keyboard().Find("space"), value);
        hud.Update();
    };
    // The key goes down before the film begins, so these 1.5 seconds of holding don't count. Only
    // letting go and pressing anew fills the prompt, in the same span.
    hold(1);
    game.Player().Record().film = &game.Player();
    hud.skipPrompt.SetShown(true);
    Pass(1.5f);
    EXPECT_FALSE(hud.skipPrompt.IsFull());
    hold(0);
    hold(1);
    Pass(1.5f);
    EXPECT_TRUE(hud.skipPrompt.IsFull());
    hold(0);
}

TEST_F(HudTest, TheNameOfWhatWasTakenFades) {
    PlayerRecord& record = game.Player().Record();
    // The name fades over its last 1.5 seconds: 0.75 left gives 0.75 / 1.5 = 0.5, more than 1.5
    // stays at 1 and a time that has passed gives 0.
    const struct { float left, alpha; } cases[] = {{10, 1}, {1.5f, 1}, {0.75f, 0.5f}, {-1, 0}};
    for (const auto& [left, alpha] : cases) {
        record.taken.shownUntil = Level().levelTime + left;
        EXPECT_FLOAT_EQ(HudTakenItems::NameAlpha(record), alpha) << left;
    }
}
