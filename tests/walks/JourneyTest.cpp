#include "assets/map/MapFormat.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "foundation/GameMath.h"
#include "player/CommandWords.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "support/ShippedGame.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"

#include <algorithm>
#include <string_view>

#include <gtest/gtest.h>

namespace {

// Somebody who knows the ways of characters and goes from exit to exit, by the keys that people use.
class Traveller {
public:
    explicit Traveller(ShippedGame& game) : game(game) {}

    // False when he doesn't get to the other map in two minutes.
    bool GoTo(const std::string& map) {
        Entity* exit = FindExit(map);
        if (!exit) return false;
        if (IsEarned()) exit->DispatchUse(nullptr, LocalPlayer());
        goal = exit->position;
        last = NodeAt(goal);
        if (!last) return false;
        next = nullptr;
        for (int frame = 0; frame < 7200; ++frame) {
            if (!IsPlaying()) game.Hold("w", false);
            else if (Level().mapName == map) return true;
            else Steer(frame);
            game.Frames(1);
        }
        return false;
    }

private:
    static bool IsPlaying() { return ::IsPlaying() && !LocalPlayer()->Client().inSequence; }

    // Some ways on open only after a deed, which he doesn't know how to do.
    static bool IsEarned() {
        constexpr std::string_view maps[] = {"amber_0", "copper_2", "ember_0", "ember_1", "ember_2", "ember_4"};
        return std::ranges::find(maps, Level().mapName) != std::end(maps);
    }

    static Entity* FindExit(const std::string& map) {
        for (int32_t slot = 2; slot < World().GetEntityCount(); ++slot) {
            Entity* entity = World().GetEntity(slot);
            if (entity && entity->targetMapName.find(map) != std::string::npos) return entity;
        }
        return nullptr;
    }

    // The nearest one in sight.
    static const NavNode* NodeAt(Vector3 place) {
        const NavNode* nearest = nullptr;
        float best = 600;
        for (const NavNode& node : Navigation().GetNodes()->nodes) {
            const float distance = Distance(node.position, place);
            if (distance >= best) continue;
            const TraceResult sight = Collision().Trace(place, {}, {}, node.position, nullptr, ContentMask::Solid);
            if (sight.fraction < 1) continue;
            best = distance;
            nearest = &node;
        }
        return nearest;
    }

    void Steer(int frame) {
        PlayerEntity& player = *LocalPlayer();
        player.stateFlags |= StateFlag::Invulnerable | StateFlag::Untargetable;
        ChooseNext(player.position);
        const Vector3 place = next && next != last ? next->position : goal;
        player.Client().lookAngles = {0, GameMath::YawToward(player.position, place), 0};
        if (frame % 60 == 0) HelpHimself(player);

        const bool stepsAside = idleSeconds == 3;
        game.Hold("w", idleSeconds != 1 && !stepsAside);
        game.Hold("s", stepsAside && frame % 60 < 20);
        game.Hold("a", stepsAside && frame % 600 < 300);
        game.Hold("d", stepsAside && frame % 600 >= 300);
        game.Hold("c", next && next->IsLow());
        game.Hold("space", player.liquidLevel >= 2 || (leaps && frame % 10 < 5) || idleSeconds == 2);
    }

    void ChooseNext(Vector3 here) {
        constexpr float reached = 16;
        bool goesOn = false;
        if (!next) {
            next = NodeAt(here);
            goesOn = skipsNode = !skipsNode; // somebody may stand there
        }
        if (!next || next == last) return;
        if (!goesOn && Length(Vector2(next->position - here)) >= reached) return;
        const NavNode* from = next;
        next = Navigation().GetNodes()->At(from->nextHop[last->index].nextNode);
        leaps = next && from->linkNode == next->index;
    }

    // Whoever doesn't get on uses what is there, then jumps, then steps aside and looks anew.
    void HelpHimself(PlayerEntity& player) {
        if (idleSeconds == 3) next = nullptr;
        idleSeconds = idleSeconds < 3 && Distance(lastPlace, player.position) < 24 ? idleSeconds + 1 : 0;
        lastPlace = player.position;
        UserCommand command;
        if (idleSeconds == 1) Commands().Execute(player, command, CommandWord::Interact);
    }

    ShippedGame& game;
    Vector3 goal;
    const NavNode *next = nullptr, *last = nullptr; // of the way to the goal
    Vector3 lastPlace;
    int idleSeconds = 0;
    bool leaps = false, skipsNode = false;
};

} // namespace

// From the customs house to the last scene, through every unit.
TEST(Journey, LeadsToTheEnd) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    ShippedGame game("amber_0");
    ASSERT_TRUE(game.WaitFor("amber_0"));
    Traveller traveller(game);
    for (const char* map :
         {"amber_2",  "amber_3",  "amber_7",   "amber_8",   "birch_0",   "birch_1",   "birch_2", "birch_3", "copper_0",
          "copper_1", "copper_2", "copper_3",  "dune_0",    "dune_1",    "dune_2",    "dune_3",  "dune_4",  "dune_6",
          "ember_0",  "ember_1",  "ember_2",   "ember_3",   "ember_4",   "fjord_0",   "fjord_1", "fjord_2", "fjord_3",
          "fjord_4",  "fjord_5",  "granite_0", "granite_1", "granite_2", "epilogue_0"})
        ASSERT_TRUE(traveller.GoTo(map)) << "from " << Level().mapName << " to " << map;
}
