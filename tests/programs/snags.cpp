#include "app/RunFigures.h"
#include "assets/map/MapFormat.h"
#include "entities/Entity.h"
#include "foundation/GameMath.h"
#include "player/PlayerEntity.h"
#include "player/PlayerMove.h"
#include "support/MapRuns.h"
#include "support/player/PlayersBody.h"
#include "support/ShippedGame.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/navigation/NavigationGraph.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <set>
#include <tuple>

// Where one stops dead at nothing: snags [MAP...], from the project's folder. From all over a level somebody walks in
// eight directions, along whatever wall, rail or stair he meets, until he stands. Where a small step aside lets him go
// on, it prints the place, where he wanted to go, and what holds him.

namespace {

class Walker {
public:
    explicit Walker(Vector3 origin) {
        state.origin = origin;
        state.gravity = 800;
    }

    Vector3 Origin() const { return state.origin; }

    void Press(float yaw, int commands) {
        for (; commands > 0; --commands) {
            PlayerCommandState next;
            next.state = state;
            next.command = {.duration = StepSeconds, .angles = {0, yaw, 0}, .forwardMove = 200};
            PlayerMovement().Run(next, PlayersBody());
            state = next.state;
        }
    }

private:
    PlayerMoveState state;
};

TraceResult Sweep(Vector3 from, Vector3 way) {
    const PlayerEntity& body = PlayersBody();
    return Collision().Trace(from, body.boundsMin, body.boundsMax, from + way, &body, ContentMask::Player);
}

Vector3 Toward(float yaw) {
    return GameMath::AnglesToAxes({0, yaw, 0}).forward;
}

// Along the walls of the map, and aslant against them.
constexpr float Headings[] = {0, 50, 90, 140, 180, 230, 270, 320};

// Whether he gets on once he has stepped aside by less than half of his width.
bool IsFreedByAStepAside(Vector3 place, float yaw) {
    constexpr int commands = 30;
    constexpr float gained = 20, farthest = 12, quarter = 90;
    const float along = std::floor(yaw / quarter) * quarter;
    for (const float way : {along, along + quarter}) {
        if (yaw == along && way != yaw) continue;
        const Vector3 ahead = Toward(way), aside = Toward(way + quarter);
        for (const float distance : {4.0f, -4.0f, 8.0f, -8.0f, farthest, -farthest}) {
            if (Sweep(place, aside * distance).fraction < 1) continue;
            Walker walker(place + aside * distance);
            for (int i = 0; i < commands; ++i) {
                walker.Press(yaw, 1);
                const Vector3 made = walker.Origin() - place;
                if (std::fabs(Dot(made, aside)) > farthest + 1 || std::fabs(made.z) > gained) break;
                if (Dot(made, ahead) > gained) return true;
            }
        }
    }
    return false;
}

class Survey {
public:
    void WalkFrom(Vector3 start) {
        const TraceResult floor = Sweep(start, {0, 0, -48});
        if (floor.startSolid || floor.fraction == 1) return;
        for (const float yaw : Headings)
            if (!Sweep(floor.endPosition, Toward(yaw)).startSolid) Walk(floor.endPosition, yaw);
    }

private:
    using Spot = std::tuple<int, int, int, int>;

    static Spot SpotOf(Vector3 place, float yaw, float size) {
        const auto cell = [size](float value) { return static_cast<int>(std::floor(value / size)); };
        return {cell(place.x), cell(place.y), cell(place.z), static_cast<int>(yaw)};
    }

    // Until he stands, or comes where he has been on the same way.
    void Walk(Vector3 start, float yaw) {
        constexpr int commands = 6, longest = 200;
        constexpr float standing = 0.5f;
        Walker walker(start);
        for (int i = 0; i < longest; ++i) {
            const Vector3 before = walker.Origin();
            walker.Press(yaw, commands);
            if (Distance(walker.Origin(), before) < standing) return Examine(walker.Origin(), yaw);
            if (!walked.insert(SpotOf(walker.Origin(), yaw, 8)).second) return;
        }
    }

    void Examine(Vector3 place, float yaw) {
        constexpr float squarely = -0.96f; // aslant he means to go along a wall, not against a round pillar
        if (!examined.insert(SpotOf(place, yaw, 4)).second) return;
        const TraceResult stop = Sweep(place, Toward(yaw));
        const bool isAslant = std::fmod(yaw, 90.0f) != 0;
        if (isAslant && Dot(stop.plane.normal, Toward(yaw)) < squarely) return;
        if (!IsFreedByAStepAside(place, yaw) || !reported.insert(SpotOf(place, 0, 32)).second) return;
        fmt::print("{:10} {:5.0f} {:5.0f} {:5.0f}  toward {:3.0f}  {} {}\n", GetRunFigures().map, place.x, place.y,
                   place.z, yaw, stop.entity->kindName, stop.surface->name);
    }

    std::set<Spot> walked, examined, reported;
};

bool SurveyMap(const std::string& map) {
    ShippedGame game(map);
    if (!game.WaitFor(map) || !Navigation().GetNodes()) {
        fmt::print(stderr, "{} can't be played\n", map);
        return false;
    }
    for (Entity* entity : ActiveEntities())
        if (entity->IsActor()) Collision().UnlinkEntity(*entity); // people make way
    Survey survey;
    for (const NavNode& node : Navigation().GetNodes()->nodes)
        survey.WalkFrom(node.position);
    return true;
}

} // namespace

int main(int count, char** arguments) {
    return RunMaps({arguments + 1, arguments + count}, SurveyMap) ? 0 : 1;
}
