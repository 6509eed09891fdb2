/*
 * Chooses a stand by its price: a place costs the danger there, the way to it and the trouble of
 * crouching, and earns the worth of a shot if a foe can be hit from it. ChooseStand weighs where
 * he is, then the stand he had, then places along sixteen rays. They all pass through
 * Search::Consider, which keeps the cheapest in best and its price in leastCost. The rays share
 * that price, so a good find cuts short the later ones.
 */
#include "support/player/Stands.h"

#include "assets/map/MapFormat.h"
#include "entities/BodySize.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "player/PlayerEntity.h"
#include "support/player/PlayersBody.h"
#include "support/player/Surroundings.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <vector>

namespace {

// Units a second; turns a stride into the time that he is exposed on it.
constexpr float Speed = 250;
constexpr float UprightEyes = 36, CrouchedEyes = 18;

// Up or down a stair, but not off a ledge, and neither onto what moves nor off it.
std::optional<Vector3> StepTo(Vector3 from, Vector2 to) {
    // Goes up a stair, across, and down again. The box loses a stair's height at the top, so that
    // his head isn't higher than usual while he is raised.
    constexpr Vector3 stair{0, 0, PlayerStep};
    const PlayerEntity& body = PlayersBody();
    const auto move = [&](Vector3 start, Vector3 end) {
        return Collision().Trace(start, BodyMins, BodyMaxs - stair, end, &body, ContentMask::Player);
    };
    const Vector3 above = Vector3{to.x, to.y, from.z} + stair;
    if (move(from + stair, above).fraction < 1) return {};
    // The first stair's height only undoes the rise, so the floor may lie up to one and a half
    // stairs lower. Nothing met is a ledge, and a normal below 0.7 is a slope steeper than about
    // 45 degrees.
    const TraceResult down = move(above, above - stair * 2.5f);
    if (down.fraction == 1 || down.plane.normal.z < 0.7f) return {};
    if (body.standingOn && down.entity != body.standingOn) return {};
    const bool getsOut = !IsFloor(from); // of what hurts
    return getsOut || IsFloor(down.endPosition) ? std::optional(down.endPosition) : std::nullopt;
}

// He doesn't run as straight as he plans.
bool IsAtEdge(Vector3 place) {
    constexpr float elbowRoom = 14;
    constexpr Vector3 depth{0, 0, 72};
    constexpr Vector3 around[] = {{elbowRoom, 0, 0}, {-elbowRoom, 0, 0}, {0, elbowRoom, 0}, {0, -elbowRoom, 0}};
    return std::ranges::any_of(around, [&](Vector3 aside) { return CanSee(place + aside, place + aside - depth); });
}

// The danger is a rate for each second, which the callers multiply by the time spent there.
struct View {
    float danger = 0;
    bool hasMark = false;
};

class Search {
public:
    Search(std::span<const Foe> foes, Resolve resolve);

    void WalkAlong(Vector2 direction, float farthest);
    // Answers how it is there for somebody upright.
    View Consider(Vector3 place, float costOfWay);

    Stand best;

private:
    View ViewFrom(Vector3 eye) const;
    void LookBetween(Vector3 hidden, Vector3 open, float costOfWay);

    // Looks at the caller's list without copying it, so the foes must outlive the search.
    const std::span<const Foe> foes;
    const Resolve resolve;
    std::vector<const Entity*> traps; // also those that hurt only now and then
    float leastCost = std::numeric_limits<float>::infinity();
};

Search::Search(std::span<const Foe> foes, Resolve resolve) : foes(foes), resolve(resolve) {
    for (const Entity* trap : EntitiesOfKind(Kinds::DamageVolume))
        traps.push_back(trap);
}

View Search::ViewFrom(Vector3 eye) const {
    constexpr float dangerOfTrap = 25;
    View view;
    // Overlapping traps count once.
    if (std::ranges::any_of(traps, [&](const Entity* trap) { return IsAround(*trap, eye); }))
        view.danger = dangerOfTrap;
    for (const Foe& foe : foes) {
        view.danger += foe.DangerAt(eye);
        view.hasMark = view.hasMark || (foe.isTarget && resolve.worthOfShot > 0 && FindOpenMark(eye, *foe.who));
    }
    return view;
}

View Search::Consider(Vector3 place, float costOfWay) {
    // With a way of 0.5, a danger of 4 and a shot worth 3, standing costs 0.5 + 6 - 3 = 3.5. If
    // crouching lowers the danger to 1 and keeps the mark, it costs 0.5 + 1.5 - 3 + 1 = 0 and
    // wins.
    constexpr float stay = 1.5f, stiffKnees = 1;
    const auto weigh = [&](bool crouches) {
        const View view = ViewFrom(place + Vector3{0, 0, crouches ? CrouchedEyes : UprightEyes});
        const float cost =
            costOfWay + view.danger * stay - (view.hasMark ? resolve.worthOfShot : 0) + (crouches ? stiffKnees : 0);
        if (cost < leastCost) {
            leastCost = cost;
            best = {place, crouches};
        }
        return view;
    };
    const View upright = weigh(false);
    if (upright.danger > 0 && resolve.mayCrouch) weigh(true);
    return upright;
}

// For the edge of a shadow, from where he sees and isn't shot.
void Search::LookBetween(Vector3 hidden, Vector3 open, float costOfWay) {
    // Halves the gap until it is at most a hand's breadth: 32 units take three rounds. Each middle
    // is also weighed as a stand, so a good one is kept even if the search goes on.
    constexpr float handsBreadth = 4;
    const float least = ViewFrom(hidden + Vector3{0, 0, UprightEyes}).danger;
    while (Distance(hidden, open) > handsBreadth) {
        const Vector3 middle = (hidden + open) * 0.5f;
        const View view = Consider(middle, costOfWay);
        if (view.danger <= least && view.hasMark) return;
        (view.danger > least ? open : hidden) = middle;
    }
}

void Search::WalkAlong(Vector2 direction, float farthest) {
    constexpr float effort = 3; // of a second's walk
    constexpr float firstStride = 8, longestStride = 32;
    Vector3 place = PlayersBody().position;
    View view = ViewFrom(place + Vector3{0, 0, UprightEyes});
    float cost = 0, stride = firstStride;
    // A place farther on can at best earn one shot, so the ray ends once the way alone costs more
    // than that could make up for.
    for (float gone = 0; gone < farthest && cost - resolve.worthOfShot < leastCost; gone += stride) {
        // Strides are 8, 8, 16, 32 and then 32 again: fine near him, coarse farther off.
        stride = std::clamp(gone, firstStride, longestStride);
        const std::optional<Vector3> next = StepTo(place, Vector2(place) + direction * stride);
        // The first stride may end at an edge, so that he can get away from one.
        if (!next || (gone > 0 && IsAtEdge(*next))) return;
        // Pays for the danger where the stride begins: at 5, a stride of 32 costs (5 + 3) * 32 /
        // 250, about 1.02.
        cost += (view.danger + effort) * stride / Speed;
        const View nextView = Consider(*next, cost);
        if (resolve.worthOfShot > 0 && nextView.danger > view.danger && !view.hasMark) LookBetween(place, *next, cost);
        if (resolve.worthOfShot > 0 && nextView.danger < view.danger && !nextView.hasMark)
            LookBetween(*next, place, cost);
        place = *next;
        view = nextView;
    }
}

} // namespace

Stand ChooseStand(std::span<const Foe> foes, Resolve resolve, const Stand& sofar) {
    constexpr int directions = 16;
    constexpr float farthest = 330, close = 12, habit = 0.3f;
    const Vector3 here = PlayersBody().position;
    Search search(foes, resolve);
    // Costs no way and comes first, so there is an answer even when every ray is blocked.
    search.Consider(here, 0);
    // The small credit keeps him from changing between stands of nearly the same price.
    if (Distance(sofar.place, here) < close) search.Consider(sofar.place, -habit);
    for (int i = 0; i < directions; ++i) {
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / directions;
        search.WalkAlong({std::cos(angle), std::sin(angle)}, farthest);
    }
    return search.best;
}
