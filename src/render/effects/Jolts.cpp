/*
 * Jolts are worked out from the time that has passed since a hit or a shot, so nothing here needs
 * a step of its own. BodyJolts keeps a list of hits, and Of adds up what is left of those on one
 * entity; HandKick knows only the latest shot, and At tells how far the weapon is still thrown
 * back. Callers must give all of these the same clock.
 */
#include "render/effects/Jolts.h"

#include "entities/Entity.h"
#include "foundation/RandomNumbers.h"
#include "render/world/ShownPlaces.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float Lasting = 0.6f;

// Up within three frames, and slowly back.
float Swing(float age) {
    // The curve is exactly 1 at 0.05 s, about 0.74 at 0.1 s and about 0.0002 at 0.6 s, so the cut
    // at the end can't be seen.
    constexpr float peak = 0.05f;
    return age < 0 || age > Lasting ? 0 : age / peak * std::exp(1 - age / peak);
}

} // namespace

void BodyJolts::Add(const Entity& who, Vector3 way, float lever, float damage, float now) {
    constexpr float least = 4, most = 9, perDamage = 0.08f, turnPerUnit = 0.03f, mostTurned = 0.25f;
    // The absolute value also drops jolts that start later than `now`, as when the clock has gone
    // back. The limit is that of Swing, so nothing that still counts is lost.
    std::erase_if(jolts, [&](const Jolt& jolt) { return std::abs(now - jolt.start) > Lasting; });
    // 10 damage gives 4.8; the most is reached at 62.5.
    const float push = std::min(least + damage * perDamage, most);
    // The push is level, as the height of `way` is dropped before its length is made 1. The entity
    // is only held to be compared in Of.
    jolts.push_back({.who = EntityRef(const_cast<Entity*>(&who)),
                     .push = Normalized(Vector3{way.x, way.y, 0}) * push,
                     .turn = std::clamp(lever * turnPerUnit, -mostTurned, mostTurned),
                     .start = now});
}

Vector4 BodyJolts::Of(const Entity& who, float now) const {
    constexpr float farthest = 12, mostTurned = 0.4f; // a load of shot is many hits
    Vector3 push;
    float turn = 0;
    for (const Jolt& jolt : jolts) {
        if (jolt.who.Get() != &who) continue;
        const float share = Swing(now - jolt.start);
        push += jolt.push * share;
        turn += jolt.turn * share;
    }
    // Shortened as a whole, so that it keeps its direction: two pushes of 9 the same way, both at
    // their peak, make 18 and are cut to 12.
    if (const float far = Length(push); far > farthest) push = push * (farthest / far);
    // The order changes here: height comes second, and the turn takes the fourth place.
    return {push.x, push.z, push.y, std::clamp(turn, -mostTurned, mostTurned)};
}

void HandKick::Fire(float newStrength, float now) {
    strength = newStrength;
    // Chosen once for a shot and kept, or the weapon would tremble from one call of At to the
    // next.
    aside = PictureRandom().RandomSpread(1);
    start = now;
}

Matrix4x4 HandKick::At(float now) const {
    constexpr Vector3 grip{8, -6, -9}; // about which the muzzle rises
    // The kick is strongest at once and falls to about 37% every 0.07 s. After eight such times,
    // 0.56 s, some 0.03% is left and it is dropped.
    constexpr float seconds = 0.07f, back = 2.6f, rise = 3.5f, yaw = 1, over = 8 * seconds;
    const float age = now - start;
    if (age < 0 || age > over) return {};
    const float left = strength * std::exp(-age / seconds);
    const Vector3 angles{-rise * left, yaw * aside * left, 0};
    // Read from the right: the grip is moved to the origin, the weapon turned there, and the grip
    // put back a little behind its place. Without the first move the weapon would swing about its
    // own origin.
    return MatrixFromAngles(angles, grip - Vector3{back * left, 0, 0}) * MatrixFromAngles({}, grip * -1);
}
