/*
 * The game runs here on tiny maps built in memory, and the tests send it from map to map, into
 * saves and back to the menu. A request such as GoToMap or LoadFromSlot only begins a journey;
 * Travel then runs it to its end, and after that the test looks at what arrived. Two checks of the
 * fixture describe the permitted ends: a whole game on one map, or no game at all. Saves are also
 * cut short or rewritten on disk between writing and loading, to see what the flow does with them.
 */
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/MenuRequest.h"
#include "game/flow/GameFlowController.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "combat/items/ItemPickup.h"
#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponInHand.h"
#include "engine/audio/AudioRuntime.h"
#include "engine/audio/SoundBank.h"
#include "engine/Host.h"
#include "engine/input/InputSystem.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "entities/EffectEvent.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "entities/StoryFlags.h"
#include "foundation/Log.h"
#include "game/LevelInstance.h"
#include "game/saves/SaveFiles.h"
#include "hud/HudController.h"
#include "kinds/OptionWords.h"
#include "mapcompiler/MapCompiler.h"
#include "menus/UiRoot.h"
#include "player/PlayerEntity.h"
#include "render/effects/EffectsManager.h"
#include "story/objectives/KeepsakeTracker.h"
#include "story/objectives/ObjectiveTracker.h"
#include "story/StoryProgress.h"
#include "support/RunningGame.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/lights/Lighting.h"
#include "world/sound/SoundInstance.h"
#include "world/sound/SoundSystem.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <malloc.h>

namespace {

// A room with an exit in the east; who comes through one arrives at the gate.
std::vector<std::byte> SmallMap(const std::string& exitTo) {
    MapSource source;
    source.AddRoom({0, 0, 0}, {512, 512, 256}, "stone/wall");
    source.World().keys.emplace_back("chapter", "1");
    // The start without a label stands in the middle and serves a new game. The labelled one near
    // the west wall is for arrivals.
    source.AddEntity("player_start", {256, 256, 64});
    SourceEntity& lamp = source.AddEntity("light", {200, 200, 100});
    lamp.keys.emplace_back("light", "300");
    AddOption(lamp.keys, Kinds::Light, "lights_people");
    source.AddEntity("player_start", {64, 128, 64}).keys.emplace_back("label", "gate");
    SourceEntity& volume = source.AddEntity("repeating_volume", {});
    // The volume fills the east from x = 400 and sets off the exit by its label, so walking east
    // is enough to travel.
    volume.keys.emplace_back("target", "way_out");
    volume.brushes.push_back(SourceBrush::Box({400, 0, 0}, {512, 512, 128}, {.texture = "special/trigger"}));
    SourceEntity& exit = source.AddEntity("map_exit", {450, 256, 32});
    exit.keys.emplace_back("label", "way_out");
    // What follows the dollar sign is the label of the start to arrive at.
    exit.keys.emplace_back("map", exitTo + "$gate");
    return CompileMap(source);
}

// Two groups to travel between, one that can't be entered, one that ends the game and the last scene.
MapGroupTable TestUnits() {
    // Indexed by group number. Group 0 stays empty, since a position in group 0 means that no game
    // is running.
    std::vector<MapGroup> groups(MapGroupTable::EpilogueGroup + 1);
    groups[1].maps = {{.name = "north_0"}, {.name = "north_1"}};
    groups[2].maps = {{.name = "south_0"}, {.name = "south_1"}, {.name = "rest_0"}};
    // The fixture cuts the first of these in half and never adds the second, so both fail on the
    // way, each in its own manner.
    groups[3].maps = {{.name = "damaged"}, {.name = "absent"}};
    // Twelve maps, so that a two-digit index occurs too; the fixture adds a map for the first and
    // the last of them.
    for (int i = 0; i < 12; ++i)
        groups[4].maps.push_back({.name = "far_" + std::to_string(i)});
    // The checksum marks an entry that has no map behind it. Going there ends the game.
    groups[MapGroupTable::CreditsGroup].maps = {{.name = "end", .checksum = MapEntry::NotAMapChecksum}};
    groups[MapGroupTable::EpilogueGroup].maps = {{.name = "last"},
                                                 {.name = "after_last", .checksum = MapEntry::NotAMapChecksum}};
    return MapGroupTable(std::move(groups));
}

// The game as it runs, on maps of a single room each.
struct FlowTest : testing::Test, RunningGame {
    FlowTest() {
        for (const char* name : {"north_0", "north_1", "south_1", "rest_0", "last"})
            AddMap(name, SmallMap("south_0"));
        for (const char* name : {"south_0", "far_0", "far_11"})
            AddMap(name, SmallMap("north_0"));
        std::vector<std::byte> damaged = SmallMap("north_0");
        // Half a map: the file is found, but its contents end too early.
        damaged.resize(damaged.size() / 2);
        AddMap("damaged", damaged);
        // Comes last, after the maps have been added that the table names.
        Open(TestUnits());
    }

    void ExpectWholeGame(std::string_view map) {
        EXPECT_TRUE(IsPlaying());
        EXPECT_EQ(Flow().GetCurrentMapName(), map);
        EXPECT_EQ(Level().mapName, map);
        // Compares the pointers and not the contents: collision has to use the very map that the
        // current level owns, not one left from before.
        EXPECT_EQ(Collision().Map(), Flow().Position().levels[Flow().Position().current.index]->mapData.get());
        EXPECT_TRUE(engine::Screen::CursorLocked());
        EXPECT_EQ(engine::Time::TimeScale(), 1);
    }
    void ExpectNoGame() {
        EXPECT_FALSE(HasLevel());
        EXPECT_EQ(Player(), nullptr);
        EXPECT_EQ(Collision().Map(), nullptr);
        // Group 0 and empty level slots together mean that nothing of the old game is still held.
        EXPECT_EQ(Flow().Position().current.group, 0);
        for (const auto& level : Flow().Position().levels)
            EXPECT_EQ(level, nullptr);
        EXPECT_TRUE(Ui().IsMenuOpen());
    }
};

} // namespace

TEST_F(FlowTest, ANewGameRunsSixtyStepsASecondWhateverTheFrameRate) {
    Start("north_0");
    // Two seconds are 60 frames at the one rate and 288 at the other, and both have to give 120
    // steps.
    for (double framesPerSecond : {30.0, 144.0}) {
        const int before = Level().stepCount;
        for (int i = 0; i < framesPerSecond * 2; ++i)
            host.Frame(1 / framesPerSecond);
        EXPECT_NEAR(Level().stepCount - before, 120, 1);
    }
    const int before = Level().stepCount;
    // A single frame adds about a third of a second at most, 20 steps of 60 a second, so a long
    // pause isn't made up for.
    host.Frame(60); // the machine was suspended
    EXPECT_NEAR(Level().stepCount - before, 20, 1);
}

TEST_F(FlowTest, EveryWayEndsWithAWholeGameOrNone) {
    struct Case {
        const char* request;
        const char* arrival; // none: in the main menu
        const char* cause;   // what the log says, if anything went wrong
    };
    // A request is a map name, with a start label after a dollar sign or an exclamation mark in
    // front. The unknown name is the one failure that leaves the player where he was; the damaged
    // and the absent map end in the menu.
    for (const Case& way : {Case{"north_1", "north_1", nullptr}, Case{"south_1$gate", "south_1", nullptr},
                            Case{"!south_0", "south_0", nullptr}, Case{"far_11", "far_11", nullptr},
                            Case{"damaged", nullptr, "maps/damaged"}, Case{"absent", nullptr, "maps/absent"},
                            Case{"end", nullptr, nullptr}, Case{"nowhere", "north_0", "nowhere"}}) {
        SCOPED_TRACE(way.request);
        Start("north_0");
        // A mark on the player's story, to see below whether it came along.
        Player()->storyFlags = 1;
        // True even for maps that can't be reached, since that shows only on the way.
        ASSERT_TRUE(Flow().GoToMap(way.request));
        Travel();
        const bool isSameChapter = way.arrival && std::string_view(way.arrival).starts_with("north");
        // Flags last within a group of maps and are gone in another one. Without a game there is
        // no player to ask, and the first half guards against that.
        EXPECT_EQ(Player() && Player()->storyFlags != 0, isSameChapter);
        if (way.arrival) ExpectWholeGame(way.arrival);
        else ExpectNoGame();
        EXPECT_TRUE(!way.cause || log.Contains(way.cause));
        // Some frames more, so that whatever was left half done gets the chance to fail.
        Frames(10);
    }
}

TEST_F(FlowTest, TheLastSceneEndsInTheMainMenuWithoutAnError) {
    Start("last");
    // Counted after the start, so that only errors from the ending matter.
    const int errors = log.Count(LogLevel::Error);
    Flow().GoToMap("after_last");
    Travel();
    ExpectNoGame();
    EXPECT_EQ(Game().flow, FlowState::MainMenu);
    EXPECT_EQ(log.Count(LogLevel::Error), errors);
}

TEST_F(FlowTest, TheGameCanBeLeftInEachFrameOfTheWay) {
    constexpr int longest = 60;
    // Each round leaves the journey one frame later than the last. No frame runs between leaving
    // and looking, so the return to the menu has to be complete within the call.
    for (int frames = 1; frames <= longest; ++frames) {
        Start("north_0");
        Flow().GoToMap("south_0");
        Frames(frames);
        Flow().ReturnToMainMenu(UiPage::MainMenu);
        ExpectNoGame();
    }
}

TEST_F(FlowTest, LeavingTheGameClosesTheWeaponWheel) {
    Start("north_0");
    Hud().weaponWheel.Activate();
    // Both checks follow without a frame in between: the wheel is closed and time runs at full
    // speed as soon as the call returns.
    Flow().ReturnToMainMenu(UiPage::MainMenu);
    EXPECT_FALSE(Hud().weaponWheel.IsShown()) << "its choice would go to a player who is gone";
    EXPECT_EQ(engine::Time::TimeScale(), 1);
}

TEST_F(FlowTest, RequestsOnTheWayChangeNothing) {
    Start("north_0");
    Flow().GoToMap("south_0");
    // Far enough to be on the way and not yet there. Both requests are refused, and the first
    // destination stands.
    Frames(3);
    EXPECT_FALSE(Flow().GoToMap("north_1"));
    EXPECT_FALSE(Flow().StartNewGame());
    Travel();
    ExpectWholeGame("south_0");
}

TEST_F(FlowTest, ThePlayerWalksThroughExitsRoundAndRound) {
    engine::InputControl& forward = *engine::InputSystem::Keyboard().Find("w");
    Start("north_0");
    // Fed once and never released, so the key stays down across all journeys and the player goes
    // on walking by himself.
    engine::InputSystem::Feed(forward, 1);
    size_t inUse = 0; // bytes, once both groups have been seen
    for (int round = 0; round < 10; ++round) {
        for (const char* next : {"south_0", "north_0"}) {
            // The limit keeps a player who is stuck from holding up the test for good; the check
            // of the map then fails.
            for (int i = 0; i < 600 && Flow().GetCurrentMapName() != next; ++i)
                Frames(1);
            Travel();
            ExpectWholeGame(next);
            EXPECT_LT(Player()->position.x, 100); // at the gate
            // The player keeps entity number 1 on every map.
            EXPECT_EQ(World().GetEntity(1), Player());
        }
        // Taken after the second round, when both maps have been visited twice and what is loaded
        // once is there. The eight rounds that follow may add less than 100,000 bytes in all.
        if (round == 1) inUse = mallinfo2().uordblks;
    }
    EXPECT_LT(mallinfo2().uordblks, inUse + 100'000);
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

TEST_F(FlowTest, ASaveBringsBackTheWorldAsItWas) {
    for (const char* elsewhere : {"north_1", "south_0"}) { // in the same unit and in another one
        SCOPED_TRACE(elsewhere);
        Start("north_0");
        Character& companion = *ToCharacter(
            World().SpawnByClassName(MapKeys({{"classname", "thug"}, {"side", "1"}, {"origin", "100 100 30"}})));
        Frames(60);
        companion.leader = Player();
        companion.orders.isForStory = true; // he waits until the player points somewhere
        Player()->health = 42;
        Player()->Record().carried.money = 7;
        const Vector3 place = Player()->position;
        const float time = Level().levelTime;
        const int32_t entities = Entities().count;
        // Looks the level up anew at each call, since a load puts other levels in place of these.
        const auto lamps = [] {
            return Flow().Position().levels[Flow().Position().current.index]->lights->lights.size();
        };
        const size_t lampsBefore = lamps();
        // Without a lamp the comparison after the load would hold for nothing.
        EXPECT_GT(lampsBefore, 0);
        Player()->Record().carried.lastWeapon = ItemTable::Find(ItemIndex::Knife);
        Objectives().StartObjective(1);
        // Like the values around it, a number that a fresh game wouldn't show by itself, so a part
        // that was not restored is noticed.
        Keepsakes().foundMask = 5;
        for (int32_t piece = ItemIndex::LeatherCap; piece <= ItemIndex::SteelGreaves; ++piece)
            Player()->Record().SetArmour(piece, 20);
        Progress().MarkJournalLine(AmberFlag::MetTrader);
        Lights().SetStyle(LevelLights::FirstStyle, Lighting::OnPattern);
        Relations().GetTable()->huntsForPlayer[Side::Watch] = time;
        ASSERT_TRUE(Flow().SaveToSlot("test"));

        // Changed after the save, so that a load which leaves the money alone is found out. The
        // journey then replaces the level before the save is read.
        Player()->Record().carried.money = 0;
        Flow().GoToMap(elsewhere);
        Travel();
        ASSERT_TRUE(Flow().LoadFromSlot("test"));
        Travel();
        ExpectWholeGame("north_0");
        EXPECT_EQ(Player()->health, 42);
        EXPECT_EQ(Player()->Record().carried.money, 7);
        // A little room, because the game already runs for some frames before Travel returns.
        EXPECT_LT(Distance(Player()->position, place), 2);
        EXPECT_NEAR(Level().levelTime, time, 0.1);
        // Pictures are blended from the last place to the present one. A stale last place would
        // show everything gliding in from elsewhere.
        for (const Entity* entity : ActiveEntities()) // in the first picture, too
            EXPECT_LT(Distance(entity->renderSnapshot.blendFromOrigin, entity->position), 10) << entity->kindName;
        // Nobody is missing and nobody is there twice, the companion from above included.
        EXPECT_EQ(Entities().count, entities);
        EXPECT_EQ(World().GetEntity(1), Player());
        EXPECT_EQ(lamps(), lampsBefore);
        EXPECT_EQ(Player()->Record().carried.lastWeapon, ItemTable::Find(ItemIndex::Knife));
        EXPECT_EQ(Hud().objectivePopups.Popups().size(), 1);
        EXPECT_EQ(Keepsakes().foundMask, 5);
        for (int32_t piece = ItemIndex::LeatherCap; piece <= ItemIndex::SteelGreaves; ++piece)
            EXPECT_EQ(Player()->Record().GetArmour(piece), 20) << piece;
        EXPECT_EQ(Progress().CurrentJournalFlag(), AmberFlag::MetTrader);
        EXPECT_GT(Lights().GetStyleValue(LevelLights::FirstStyle), 0);
        EXPECT_TRUE(Player()->orders.isForStory);
        EXPECT_TRUE(Relations().GetTable()->huntsForPlayer.contains(Side::Watch)) << "they are still in alarm";
    }
}

TEST_F(FlowTest, WhatOneHasTakenAndFiredIsShownInNoOtherGame) {
    // A load and a new game throw the old game away on different paths, and both have to forget
    // the same things.
    for (const bool loads : {true, false}) {
        Start("north_0");
        ASSERT_TRUE(Flow().SaveToSlot("test"));
        // The level clock goes back with the save. A kick remembered by its time alone would be
        // felt again at this moment.
        const float duringKick = Level().levelTime + 0.05f; // a time that comes again
        ShowEffect(Effect::WeaponFlash{.position = {}, .kick = 1});
        ASSERT_NE(Effects().handKick.At(duringKick).m03, 0);
        // Ten frames later the item is the one on show, and so there is something to forget.
        Hud().takenItems.Push(ItemIndex::Pistol);
        Frames(10);
        ASSERT_EQ(Hud().takenItems.CurrentItem(), ItemIndex::Pistol);
        ASSERT_TRUE(loads ? Flow().LoadFromSlot("test") : Flow().StartNewGame("north_0"));
        // Asked before Travel: the list is emptied by the request itself, not on arrival.
        EXPECT_NE(Hud().takenItems.CurrentItem(), ItemIndex::Pistol);
        Travel();
        EXPECT_EQ(Effects().handKick.At(duringKick).m03, 0);
    }
}

TEST_F(FlowTest, NothingHappensBehindTheCover) {
    Start("north_0");
    ASSERT_TRUE(Flow().SaveToSlot("test"));
    ASSERT_TRUE(Flow().LoadFromSlot("test"));
    // First the journey ends, then the cover lifts. Between the two the level is complete but
    // hidden, and it takes no step until the player can see it.
    while (Flow().Position().way)
        Frames(1);
    const int before = Level().stepCount;
    while (Hud().cover.IsShown())
        Frames(1);
    EXPECT_EQ(Level().stepCount, before);
    Frames(2);
    EXPECT_GT(Level().stepCount, before);
}

// Else a wagon on its way down leaves him behind, and a rope car drops him.
TEST_F(FlowTest, WhoRidesDownRidesOnAfterALoad) {
    MapSource source;
    source.AddRoom({0, 0, 0}, {1024, 512, 512}, "stone/wall");
    // Above the lift, whose top is at 400, so the player drops onto it.
    source.AddEntity("player_start", {150, 250, 426});
    // Hands back the entity so that a brush can be attached in the same statement.
    const auto add = [&](const char* kind, Vector3 place, const std::vector<MapKeys::Pair>& keys) -> SourceEntity& {
        SourceEntity& entity = source.AddEntity(kind, place);
        entity.keys.insert(entity.keys.end(), keys.begin(), keys.end());
        return entity;
    };
    // The first marker is the lift's own lower corner, the second lies 700 further east and 300
    // lower. The way is long enough for the lift to be still moving when the game is saved.
    add("marker", {100, 200, 392}, {{"label", "above"}, {"target", "below"}});
    add("marker", {800, 200, 92}, {{"label", "below"}, {"wait", "-1"}});
    add("lift", {}, {{"target", "above"}, {"speed", "150"}})
        .brushes.push_back(SourceBrush::Box({100, 200, 392}, {200, 300, 400}, {.texture = "stone/wall"}));
    // Takes the place of the map that the fixture added under this name, and so has to come before
    // the start.
    AddMap("south_1", CompileMap(source));
    Start("south_1");
    Frames(60);
    // Measured from the lift, since both move on between the two readings.
    const auto placeOnIt = [] { return Player()->position - World().FindByKind(Kinds::Lift)->position; };
    const Vector3 before = placeOnIt();
    // If he weren't standing on a sinking lift here, the rest would prove nothing.
    ASSERT_TRUE(Player()->standingOn && Player()->standingOn->velocity.z < 0);
    ASSERT_TRUE(Flow().SaveToSlot("test") && Flow().LoadFromSlot("test"));
    Travel();
    Frames(60);
    EXPECT_LT(Distance(placeOnIt(), before), 1);
}

TEST_F(FlowTest, WhatLiesOnAMapStillLiesThereOnTheWayBack) {
    const int32_t moneyKind = FindKindByName("loose_change")->kind;
    Start("north_0");
    Player()->position = {256, 300, 30};
    // The cast holds because this kind of item is a pickup; a kind of another class must not go
    // through it.
    static_cast<ItemPickup*>(World().CreateItemEntity(*Player(), "loose_change"))->money = 40;
    // Time to fall and come to rest, so that the place noted next is the final one.
    Frames(120);
    const Vector3 place = World().FindByKind(moneyKind)->position;
    for (const char* map : {"north_1", "north_0"}) {
        Flow().GoToMap(map);
        Travel();
    }
    // Searched for again, since the entities were replaced on both journeys.
    const Entity* money = World().FindByKind(moneyKind);
    ASSERT_TRUE(money);
    EXPECT_LT(Distance(money->position, place), 0.1f);
    EXPECT_EQ(static_cast<const ItemPickup*>(money)->money, 40);
}

TEST_F(FlowTest, WhatHeDidInAMapThatCannotBeReadNowIsKept) {
    Start("north_0");
    Flow().GoToMap("north_1");
    Travel();
    ASSERT_TRUE(Flow().SaveToSlot("test"));
    // Slot 0 is north_0, the first map of the group, which was left behind for north_1. Its record
    // is counted to compare with later.
    const size_t groups = SaveFiles::Read(0, "test")->levels[0].groups.size();
    Flow().ReturnToMainMenu(UiPage::MainMenu);
    // With the game closed first, an empty file now takes the place of the map, and the load that
    // follows can't read it.
    AddMap("north_0", {});
    ASSERT_TRUE(Flow().LoadFromSlot("test"));
    Travel();
    ExpectWholeGame("north_1");
    // The record of the unreadable map has to be passed on from the old save to this one, with as
    // many groups as before.
    ASSERT_TRUE(Flow().SaveToSlot("test"));
    EXPECT_EQ(SaveFiles::Read(0, "test")->levels[0].groups.size(), groups);
}

TEST_F(FlowTest, AtTheInnNobodyHoldsAWeapon) {
    Start("north_0");
    Frames(30);
    PlayerBelongings& carried = Player()->Record().carried;
    carried.requestedWeapon = ItemTable::Find(ItemIndex::Pipe);
    // With nothing holstered the requested weapon can be drawn. The assertion below makes sure
    // that it is in his hand before he travels.
    carried.holsteredWeapon = nullptr;
    HoldRequestedWeapon(*Player());
    Frames(60);
    ASSERT_TRUE(carried.weapon);
    Flow().GoToMap("rest_0");
    Travel();
    Frames(120);
    EXPECT_TRUE(Level().isInn);
    // Either he has no weapon at all or it is the one that is holstered; a weapon without that is
    // the case refused here.
    EXPECT_FALSE(Player()->Record().carried.weapon && !Player()->Record().carried.holsteredWeapon);
}

TEST_F(FlowTest, MusicEndsWithTheTitleAndWithTheGame) {
    constexpr int32_t title = 894;
    // The song lasts ten minutes, longer than the test runs it, so it can't end by itself and
    // silence has to come from the game.
    engine::AudioRuntime::SetBank(engine::SoundBank({{.id = SoundEventCatalogue::Entry(title),
                                                      .group = engine::SoundGroup::Music,
                                                      .is3D = false,
                                                      .lengthMs = 600000,
                                                      .recordings = {"song"}}}));
    Frames(30);
    ASSERT_TRUE(Sound().IsMusicPlaying());
    Start("north_0");
    // The title music need not stop at once; these frames leave it time to go.
    Frames(600);
    EXPECT_FALSE(Sound().IsMusicPlaying());
    const auto fight = Sound().PlayAt(title, {}, {.distance = SoundReach::AtListener});
    // The music of a running game, however, is stopped by the time this call returns.
    Flow().ReturnToMainMenu(UiPage::MainMenu);
    EXPECT_EQ(fight->GetPlaybackState(), SoundPlaybackState::Stopped);
}

TEST_F(FlowTest, AWeaponThatIsBeingPutAwayIsAwayAfterALoadAndAJourney) {
    Start("north_0");
    for (bool loads : {true, false}) {
        PlayerBelongings& carried = Player()->Record().carried;
        // Weapon and holstered weapon being the same is the state while it is put away. Afterwards
        // the first has to be empty and the second kept.
        carried.weapon = carried.holsteredWeapon;
        ASSERT_TRUE(carried.weapon && Flow().SaveToSlot("test"));
        // Once through a save and once through a journey within the group. The second round goes
        // on from the game that the first one loaded.
        ASSERT_TRUE(loads ? Flow().LoadFromSlot("test") : Flow().GoToMap("north_1"));
        Travel();
        EXPECT_EQ(Player()->Record().carried.weapon, nullptr);
        EXPECT_TRUE(Player()->Record().carried.holsteredWeapon);
    }
}

TEST_F(FlowTest, ALoadThatFailsOnTheWayBringsTheGameBack) {
    Start("north_0");
    ASSERT_TRUE(Flow().SaveToSlot("test"));
    SaveGameRoot game = SaveFiles::Read(0, "test").value();
    // The save stays readable but names the map that was cut in half, so the failure comes on the
    // way and not when the save is opened.
    game.mapName = "damaged";
    ASSERT_TRUE(SaveFiles::Write(0, "test", game));

    // The save has another amount, so 12 shows that the game that was running came back, and not
    // parts of the saved one.
    Player()->Record().carried.money = 12;
    ASSERT_TRUE(Flow().LoadFromSlot("test"));
    Travel();
    ExpectWholeGame("north_0");
    EXPECT_EQ(Player()->Record().carried.money, 12);
    EXPECT_TRUE(log.Contains("damaged could not be loaded"));

    // From the menu there is no game to go back to. The same failure then ends in the menu with a
    // dialog, and a new game can still be started from there.
    Flow().ReturnToMainMenu(UiPage::MainMenu);
    ASSERT_TRUE(Flow().LoadFromSlot("test"));
    Travel();
    ExpectNoGame();
    EXPECT_EQ(Game().flow, FlowState::MainMenu);
    EXPECT_TRUE(Ui().dialog.IsOpen()) << "nobody says why";
    Start("north_1");
    ExpectWholeGame("north_1");
}

// An update of the game often changes only the light of a map, or places something else in it.
TEST_F(FlowTest, AMapThatWasBuiltAnewGoesOnUnlessItHasOtherShapes) {
    Start("north_0");
    const Vector3 start = Player()->position;
    // The distance tells the two outcomes apart: 64 from the start if his place was kept, 0 if he
    // was put back to the start.
    Player()->position += {64, 0, 0};
    Player()->Record().carried.money = 12;
    Player()->Record().carried.inventory[ItemIndex::ValveHandle] = 1;
    // The gate takes the handle when it is used. A map whose gates are shut again would leave him
    // without it.
    World()
        .SpawnByClassName(MapKeys({{"classname", "item_gate"}, {"item", "valve_handle"}, {"target", "water"}}))
        ->BeUsed(nullptr, Player());
    EXPECT_FALSE(Player()->Record().carried.Has(ItemIndex::ValveHandle));
    World().SpawnByClassName(MapKeys({{"classname", "sliding_door"}, {"key", "1"}}))->interaction.lockCode = 0;
    ASSERT_TRUE(Flow().SaveToSlot("test"));
    SaveGameRoot save = SaveFiles::Read(0, "test").value();
    std::string told;
    Game().menuRequests.Add([&](const MenuRequest& request) { told = request.text; });
    // The light comes first because the message is not cleared between the rounds and has to be
    // empty in this one. Changes to the save add up from one round to the next.
    for (const std::string_view changed : {"light", "trigger"}) {
        SCOPED_TRACE(changed);
        for (LevelSnapshot& level : save.levels) {
            // Another checksum makes every saved map look as if it had been built anew since.
            ++level.mapChecksum;
            for (SaveRecordGroup& group : level.groups) {
                // Entities with a model have a shape of their own. The first round changes those
                // without one, the second those with one.
                const bool hasShape = group.mapKeys && !group.mapKeys->Text("model").empty();
                if (!group.mapKeys || hasShape != (changed == "trigger")) continue;
                std::vector<MapKeys::Pair> keys(group.mapKeys->begin(), group.mapKeys->end());
                // One key more is enough for the saved entity to differ from the one in the map.
                // The list is copied and replaced as a whole, since the keys are held by a shared
                // pointer.
                keys.emplace_back("label", "as_it_was");
                group.mapKeys = std::make_shared<MapKeys>(keys);
            }
        }
        ASSERT_TRUE(SaveFiles::Write(0, "test", save));
        ASSERT_TRUE(Flow().LoadFromSlot("test"));
        Travel();
        ExpectWholeGame("north_0");
        // With other shapes his old place might lie inside a wall, so he begins at the start
        // again; his money stays in both cases.
        EXPECT_NEAR(Distance(Player()->position, start), changed == "light" ? 64 : 0, 2);
        EXPECT_EQ(Player()->Record().carried.money, 12);
        EXPECT_EQ(told, changed == "light" ? "" : "MAP_CHANGED");
        // Handle and key are given back just when the locks they opened have been reset. Otherwise
        // they remain used up.
        for (int32_t used : {ItemIndex::ValveHandle, ItemIndex::RedKey})
            EXPECT_EQ(Player()->Record().carried.Has(used), changed == "trigger") << "it is missing again";
        Frames(30);
        EXPECT_TRUE(IsPlaying());
    }
}

TEST_F(FlowTest, WhoSlidesThroughAnExitCanLeafInHisJournal) {
    Start("north_0");
    // Just before the volume at 400 and moving towards it, so he slides in without a key being
    // pressed.
    Player()->position = {380, 256, 40};
    Player()->velocity = {300, 0, 0};
    engine::InputControl& arrow = *engine::InputSystem::Keyboard().Find("rightArrow");
    Hud().inventoryScreen.SetOpen(true);
    for (int i = 0; i < 120; ++i) {
        // Pressed in even frames and released in odd ones, which makes 60 separate presses before,
        // during and after the journey.
        engine::InputSystem::Feed(arrow, i % 2 == 0 ? 1 : 0);
        Frames(1);
    }
    ExpectWholeGame("south_0");
    // The journey closes the screen, although the keys went on to the end.
    EXPECT_FALSE(Hud().inventoryScreen.IsOpen());
}

TEST_F(FlowTest, TheDeadGoBackToTheNewestSaveThatIsWhole) {
    Start("north_0");
    Frames(10); // until the arrival is saved
    ASSERT_TRUE(Flow().SaveToSlot("latest"));
    // Saves are written in the background. Cutting the file before that is done could be undone by
    // the writing.
    SaveFiles::WaitUntilWritten();
    std::filesystem::resize_file(dataFolder + "/slot0/latest.save", 100);
    PlayerEntity& player = *LocalPlayer();
    // Dead in health and in state, as if he had been killed in play.
    player.health = 0;
    player.deathState = DeathState::Dying;
    Frames(10);
    Game().reloadRequested = true;
    Frames(1);
    Travel();
    // The newest file is cut to 100 bytes and can't be read, so the save from his arrival is used.
    // The log still names the one that was passed over.
    ExpectWholeGame("north_0");
    EXPECT_GT(Player()->health, 0);
    EXPECT_TRUE(log.Contains("slot0/latest.save"));
}

TEST_F(FlowTest, ADamagedSaveLeavesTheGameAsItWas) {
    Start("north_0");
    ASSERT_TRUE(Flow().SaveToSlot("test"));
    SaveFiles::WaitUntilWritten();
    const auto path = dataFolder + "/slot0/test.save";
    std::filesystem::resize_file(path, std::filesystem::file_size(path) / 2);
    // Unlike a map that fails on the way, a save that can't be read is refused by the call itself.
    // No journey begins, and the running game needs no repair.
    EXPECT_FALSE(Flow().LoadFromSlot("test"));
    EXPECT_TRUE(log.Contains("slot0/test.save"));
    EXPECT_FALSE(Flow().LoadFromSlot("absent"));
    ExpectWholeGame("north_0");
}
