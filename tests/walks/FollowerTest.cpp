/*
 * Puts a follower into shipped levels and checks that he outlives what happens there and keeps up
 * with the player. The scenes with fixed places clear a level of actors, set a follower down,
 * mostly fire a label, and look at him after a number of frames. The parameterized test opens the
 * ways of its level, then moves the player from start to start and waits for the follower at each.
 * A follower appears where the player is, so the player has to be placed before he is spawned.
 */
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "entities/LiquidLevel.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "objects/movers/DoorMover.h"
#include "objects/triggers/ItemTriggers.h"
#include "player/PlayerEntity.h"
#include "support/player/ScriptedPlayer.h"
#include "support/ShippedGame.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

namespace {

// A level, and what is fired by the deeds that open its ways.
struct Ways {
    const char* level;
    // Labels fired in this order by ComeAlongToEveryStart, after OpenWays has used the switches.
    std::vector<std::string> opened;
    // Held against the target of each wall switch in OpenWays: in dune_3 the switch that fires
    // "fuse_is_lit" isn't used.
    const char* leftAlone = ""; // what a switch there fires, and would close one
};

// Serves TEST_F and TEST_P alike. Only the latter has a parameter, so the helpers take what they
// need as arguments and must not call GetParam.
class Followers : public testing::TestWithParam<Ways> {
protected:
    // A skip in SetUp keeps the test's body from running, so the tests needn't ask again.
    void SetUp() override {
        if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    }
    // Has to run before a follower is spawned, for it spares no actor. The starts are copied out
    // as positions, in the order of the entities.
    static std::vector<Vector3> ClearAndFindStarts() {
        std::vector<Vector3> starts;
        for (Entity* entity : ActiveEntities()) {
            if (entity->kindId == Kinds::PlayerStart) starts.push_back(entity->position);
            if (entity->IsActor()) World().Free(*entity);
        }
        return starts;
    }
    // Whoever comes back by a way has opened it before.
    static void OpenWays(Character& player, std::string_view leftAlone) {
        for (Entity* entity : ActiveEntities()) {
            // What no key opens stays locked, and the follower has to find a way round it. The
            // other locks go before the same entity is used or opened below.
            if (entity->interaction.lockCode != Interaction::LockedWithoutKey) entity->interaction.lockCode = 0;
            const bool worksOnce =
                entity->kindId == Kinds::WallSwitch && entity->waitTime < 0 && entity->labels.target != leftAlone;
            if (worksOnce || entity->kindId == LockOpener::Kind) entity->BeUsed(&player, nullptr);
            // Opens sliding doors that have a label, which something else may be meant to work.
            // Those without one, and turning doors, are left as they are.
            if (entity->kindId != Kinds::SlidingDoor || entity->label.empty()) continue;
            static_cast<DoorMover*>(entity)->Open(&player);
        }
    }
    static void Fire(const std::string& label, Character& player) {
        Entity deed;
        deed.labels.target = label;
        World().UseTargets(deed, &player);
    }
    static Character& SpawnFollower(Character& player, const char* name = "") {
        const Vector3 at = player.position;
        const MapKeys keys(std::vector<MapKeys::Pair>{{"classname", "bruiser"},
                                                      {"origin", fmt::format("{} {} {}", at.x, at.y, at.z)},
                                                      {"side", "1"},
                                                      {"name", name}});
        Character& follower = *ToCharacter(World().SpawnByClassName(keys));
        // The keys name no leader, so he is given one after the spawn.
        follower.leader = &player;
        return follower;
    }
    static const Character& LeaveFollowerAt(Vector3 place, Character& player, Vector3 playersPlace) {
        // The player goes to the follower's place first, because SpawnFollower takes the origin
        // from him, and then to his own. With the rails at y 0 and the player's place at y 110,
        // the two end up 110 apart.
        player.position = place;
        const Character& follower = SpawnFollower(player);
        player.position = playersPlace;
        // Setting the position alone doesn't tell the collision world; this links him where he
        // stands now.
        Collision().LinkEntity(player);
        return follower;
    }
};

} // namespace

TEST_F(Followers, ComeAshoreWhenTheyFallIntoTheHarbour) {
    constexpr Vector3 quay{824, -226, 24}, seabed{728, -126, -216};
    constexpr int breath = 12 * 60;
    ShippedGame game("fjord_1");
    ASSERT_TRUE(game.WaitFor("fjord_1"));
    PlayerCharacter& player = *LocalPlayer();
    ClearAndFindStarts();
    player.position = quay;
    Character& follower = SpawnFollower(player, "medicorla"); // the story needs her
    game.Frames(10);
    follower.position = seabed;
    game.Frames(60);
    // Makes sure that she has been under water, or being dry at the end would prove nothing.
    EXPECT_EQ(follower.liquid.level, LiquidLevel::Under);
    player.eulerAngles = player.Record().lookAngles = {0, -90, 0}; // he doesn't see it
    game.Frames(breath + 60);
    // Both checks count: the seabed is only about 277 from the quay, so the distance alone would
    // hold down there too, while this one alone would accept any other shore.
    EXPECT_EQ(follower.liquid.level, LiquidLevel::Dry);
    EXPECT_LT(Distance(follower.position, quay), 300);
}

// The player lights its fuse and stays beside it, with somebody right behind him.
TEST_F(Followers, GetOverTheBridgeBeforeItBursts) {
    constexpr Vector3 barrel{1086, 24, 410}, middleOfTheBridge{1100, 210, 410};
    ShippedGame game("dune_3");
    ASSERT_TRUE(game.WaitFor("dune_3"));
    PlayerCharacter& player = *LocalPlayer();
    ClearAndFindStarts();
    Fire("bridge", player);
    // The bridge gets 300 frames after its label is fired, before anybody is set down on it.
    game.Frames(5 * 60);
    const Character& follower = LeaveFollowerAt(middleOfTheBridge, player, barrel);
    game.Frames(90);
    Fire("bridge_fuse", player);
    game.Frames(4 * 60);
    ASSERT_TRUE(ScriptedPlayer(game).SitThroughFilms(30, true));
    game.Frames(3 * 60);
    EXPECT_TRUE(follower.IsAlive());
    EXPECT_LT(Distance(follower.position, barrel), 200);
}

// The player stands beside its rails, with somebody on them.
TEST_F(Followers, GetOffTheRailsBeforeTheBurningWagon) {
    constexpr Vector3 rails{1850, 0, 30}, besideThem{1850, 110, 30};
    ShippedGame game("granite_0");
    ASSERT_TRUE(game.WaitFor("granite_0"));
    PlayerCharacter& player = *LocalPlayer();
    ClearAndFindStarts();
    const Character& follower = LeaveFollowerAt(rails, player, besideThem);
    Fire("last_wagon", player);
    game.Frames(6 * 60);
    EXPECT_TRUE(follower.IsAlive());
}

// The player lets it over the deck where somebody stands, and has leapt down to the way out.
TEST_F(Followers, AreNotScaldedByThePumpsSteam) {
    constexpr Vector3 deck{640, 330, 200}, wayOut{1130, 60, 24};
    ShippedGame game("ember_2");
    ASSERT_TRUE(game.WaitFor("ember_2"));
    PlayerCharacter& player = *LocalPlayer();
    ClearAndFindStarts();
    const Character& follower = LeaveFollowerAt(deck, player, wayOut);
    Fire("steam_north", player);
    game.Frames(15 * 60);
    // Full health is asked for, not just life, so a single scald fails the test. The deck is about
    // 587 from the way out, so he must also have walked to get within 200.
    EXPECT_EQ(follower.health, follower.maxHealth);
    EXPECT_LT(Distance(follower.position, wayOut), 200);
}

// Down stairs and through doors, crawlspaces and low gates, and by a lift, to wherever the player may come into the
// level.
TEST_P(Followers, ComeAlongToEveryStart) {
    const char* const map = GetParam().level;
    ShippedGame game(map);
    // Turns seconds into frames at 60 to the second: 0.5 makes 30.
    auto run = [&](float seconds) { game.Frames(static_cast<int>(seconds * 60)); };
    ASSERT_TRUE(game.WaitFor(map));
    Character& player = *LocalPlayer();
    std::vector<Vector3> starts = ClearAndFindStarts();
    OpenWays(player, GetParam().leftAlone);
    for (const std::string& label : GetParam().opened) {
        Fire(label, player);
        // Each deed gets two seconds to take effect before the next is fired.
        run(2);
    }
    ASSERT_TRUE(ScriptedPlayer(game).SitThroughFilms(90, true)); // or it begins where the film looks from
    const Character& follower = SpawnFollower(player);
    run(0.5f);
    constexpr float patience = 50; // a lift may be at the other end of its shaft
    std::ranges::reverse(starts);  // one leaves the ember field's wreck for good
    // The follower isn't put back between starts: each walk begins where the last one ended, so
    // the order of the starts matters.
    for (Vector3 start : starts) {
        float waited = 0;
        // Looks every half second, for at most 100 rounds. Within 260 counts as having come along.
        for (; waited < patience && Distance(follower.position, start) > 260; waited += 0.5f) {
            player.position = start; // a film may have taken him away
            Collision().LinkEntity(player);
            run(0.5f);
            // Leaves `waited` below `patience`, so a start in the water passes without the
            // follower.
            if (player.liquid.level != LiquidLevel::Dry) break; // nobody follows a swimmer
        }
        // Halves add up exactly in a float, so a follower who never came leaves `waited` at 50 and
        // fails here.
        EXPECT_LT(waited, patience) << fmt::format("to ({:.0f}, {:.0f}, {:.0f}) it came as far as ({:.0f}, {:.0f}, "
                                                   "{:.0f}). A gate there needs its deed in `Ways`",
                                                   start.x, start.y, start.z, follower.position.x, follower.position.y,
                                                   follower.position.z);
    }
}

// An empty list means that OpenWays is enough for that level. The level's name becomes the test's
// name, so it must be unique and made of letters, digits and underscores. Five labels, as in
// dune_3, take 600 frames to fire.
INSTANTIATE_TEST_SUITE_P(Levels, Followers,
                         testing::ValuesIn(std::vector<Ways>{
                             {"amber_0", {"cell_door", "yard_arch"}},
                             {"amber_1", {}},
                             {"amber_2", {"lane_lever"}},
                             {"amber_3", {}},
                             {"amber_7", {"gate_lever", "tower_lever"}},
                             {"amber_8", {}},
                             {"birch_0", {"cloister_gate"}},
                             {"birch_1", {"library_gate"}},
                             {"birch_2", {"crypt_bars", "ablaze"}},
                             {"birch_3", {"sluice", "vault_bars"}},
                             {"copper_0", {}},
                             {"copper_1", {"pour_stops"}},
                             {"copper_2", {"power", "mill_gate"}},
                             {"copper_3", {"lune_falls"}},
                             {"dune_0", {"cistern_free"}},
                             {"dune_1", {}},
                             {"dune_2", {"raid"}},
                             {"dune_3", {"rocks_blow", "bridge", "gate_opens", "kesh_dead", "wicket"}, "fuse_is_lit"},
                             {"dune_4", {}},
                             {"dune_6", {}},
                             {"ember_0", {"stone_groans", "winch", "weight", "inner"}},
                             {"ember_1", {}},
                             {"ember_2", {"flood_door"}},
                             {"ember_3", {}},
                             {"ember_4", {}},
                             {"fjord_0", {"crane_lifts", "pen_gate"}},
                             {"fjord_1", {}},
                             {"fjord_2", {"avalanche"}},
                             {"fjord_3", {"prisoners_met"}},
                             {"fjord_4", {"frost_fuel"}},
                             {"fjord_5", {}},
                             {"granite_0", {"door_bursts"}},
                             {"granite_1", {"gallery_gate", "crown"}},
                             {"granite_2", {}},
                         }),
                         [](const auto& ways) { return std::string(ways.param.level); });
