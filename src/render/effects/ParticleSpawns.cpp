/*
 * Turns what scripts, shots, explosions and burning entities leave in the air into Particle
 * descriptions and hands them to ParticleLayer::Add with the set they are drawn in. A spawn method
 * settles only the starting state: place, speed, half size, growth, lifetime and pages. What is
 * seen later follows from that state and the particle's age, so nothing is remembered here between
 * calls. Variation comes from PictureRandom, and dust and drifting smoke also take their colour
 * from the name of a surface.
 */
#include "entities/EffectEvent.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "foundation/RandomNumbers.h"
#include "render/effects/ParticleLayer.h"
#include "render/WorldRenderer.h"

#include <algorithm>
#include <cmath>
#include <string_view>

namespace {

// Lifetimes and page choices below are worked out from these counts, so they have to agree with
// the flip-books' pictures. SmokePages also serves the flames of entities and of the screen.
constexpr int32_t FireballPages = 15, SmokePages = 16;

// The result is never below 2, even for a value of zero, so smoke that uses it keeps moving and
// growing.
float AtLeast2(float value) {
    return std::max(2.0f, PictureRandom().RandomScaled(value));
}

// A strength of 0 stands for the usual 0.4, the same as a strength of 4; otherwise it counts in
// tenths, so 7 gives 0.7.
float OpacityOf(float strength) {
    return strength == 0 ? 0.4f : strength / 10;
}

// What is whirled up has the colour of where it lay. The brightness is that of the particles' picture, which is grey.
Vector3 ColourOfDust(std::string_view surface, float brightness) {
    // The part may stand anywhere in the surface's name, and the first row that fits wins. A name
    // with both "snow" and "ground/dirt" gets the colour of snow, so the order of the rows
    // matters.
    struct Row {
        std::string_view partOfName;
        Vector3 colour;
    };
    constexpr Row rows[] = {{"snow", {0.88f, 0.95f, 1.06f}},     {"/ice", {0.86f, 0.95f, 1}},
                            {"sand", {0.88f, 0.73f, 0.5f}},      {"desert", {0.86f, 0.7f, 0.48f}},
                            {"mesa", {0.84f, 0.62f, 0.43f}},     {"brick", {0.76f, 0.54f, 0.44f}},
                            {"plaster", {0.88f, 0.84f, 0.76f}},  {"wood", {0.72f, 0.58f, 0.42f}},
                            {"ground/dirt", {0.6f, 0.5f, 0.4f}}, {"ground/grass", {0.5f, 0.46f, 0.32f}}};
    // Dividing by the picture's brightness cancels its grey, and the power makes up for the weaker
    // effect of light. Wood's red of 0.72 on a picture of 0.8 is 0.9, which becomes about 0.84 as
    // light; 0.84 to the power of 0.6 is 0.9 again.
    constexpr float screen = 1 / 0.6f; // light counts by that power less
    for (const Row& row : rows) {
        if (surface.find(row.partOfName) == std::string_view::npos) continue;
        const auto channel = [&](float value) { return std::pow(value / brightness, screen); };
        return {channel(row.colour.x), channel(row.colour.y), channel(row.colour.z)};
    }
    // White light leaves the grey picture as it is, for surfaces that no row names.
    return {1, 1, 1};
}

} // namespace

// Some bursts out of the hole itself, more is knocked off the wall, toward the shooter.
void ParticleLayer::SpawnDust(const Effect::Impact& impact) {
    // The first burst starts this far along the normal, so that it does not begin inside the wall.
    constexpr float besideWall = 6, speed = 10;
    const Vector3 colour = ColourOfDust(impact.surface, 0.8f);
    const float spurt = 25 + PictureRandom().RandomScaled(25), wider = 22 + PictureRandom().RandomScaled(16);
    Add(ParticleSet::Dust, {.position = impact.position + impact.normal * besideWall,
                            .velocity = impact.normal * spurt,
                            .halfSize = {6, 6},
                            .growth = {wider, wider},
                            .lifetime = 0.5f,
                            .fade = Fade::Out,
                            .light = colour});
    // Serves both as the offset from the hole and as the velocity: against the shot's way, back to
    // where it came from.
    const Vector3 back = impact.way * -speed;
    const Vector2 growth{20 + PictureRandom().RandomScaled(20), 30 + PictureRandom().RandomScaled(30)};
    // The bigger cloud is fainter: a half size of 10 has opacity 1, one of 20 has 0.5. Both share
    // one growth, so they spread alike.
    for (float size : {10.0f, 20.0f}) {
        Add(ParticleSet::Dust, {.position = impact.position + back,
                                .velocity = back,
                                .halfSize = {size, size},
                                .growth = growth,
                                .lifetime = 0.5f,
                                .fade = Fade::InAndOut,
                                .opacity = 10 / size,
                                .light = colour});
    }
}

// The size is a full width here and is halved. The way is mostly up with a slight lean, and is
// normalized before the speed is applied, so the lean changes the direction but not how fast the
// puff moves.
void ParticleLayer::SpawnSmoke(const Effect::RisingSmoke& smoke) {
    const float size = smoke.size / 2;
    const float x = PictureRandom().RandomSpread(0.15f), up = 1 + PictureRandom().RandomSpread(0.2f),
                y = PictureRandom().RandomSpread(0.15f);
    const float speed = AtLeast2(size), growth = AtLeast2(size);
    Add(ParticleSet::Puffs, {.position = smoke.position,
                             .velocity = Normalized({x, y, up}) * speed,
                             .halfSize = {size, size},
                             .growth = {growth, growth},
                             .lifetime = 4.5f,
                             .fade = Fade::InAndOut,
                             .opacity = OpacityOf(smoke.strength)});
}

// With any drift given, the rise is ignored and the drift alone sets the velocity; without one the
// smoke only rises. Unlike in the rising smoke, the size is already a half size here.
void ParticleLayer::SpawnSmoke(const Effect::DriftingSmoke& smoke) {
    const Vector3 way = smoke.drift;
    Vector3 velocity;
    if (way == ZeroVector) {
        velocity.z = AtLeast2(2 * smoke.rise);
    } else {
        velocity.x = AtLeast2(2 * way.x);
        velocity.z = AtLeast2(2 * way.z);
        velocity.y = AtLeast2(2 * way.y);
    }
    // Drawn separately, so a puff may grow more in one direction than in the other.
    const float wider = AtLeast2(10), higher = AtLeast2(10);
    // Only ground that can be whirled up tints the puff. Puffs are reckoned with a darker picture
    // than dust, 0.5 instead of 0.8, so the light can exceed 1: the red of "ground/dirt" is 0.6 /
    // 0.5 = 1.2, which becomes about 1.36.
    const std::string_view ground = Renderer().GroundBelow(smoke.position);
    const bool isLoose = ground.starts_with("ground/"); // and flies up; over a floor it is smoke
    Add(ParticleSet::Puffs, {.position = smoke.position,
                             .velocity = velocity,
                             .halfSize = {smoke.size, smoke.size},
                             .growth = {wider, higher},
                             .lifetime = smoke.lifetime,
                             .fade = Fade::InAndOut,
                             .opacity = OpacityOf(smoke.strength),
                             .light = isLoose ? ColourOfDust(ground, 0.5f) : Vector3{1, 1, 1}});
}

// The centre is moved on by its own half size, so that the mist begins at the wound instead of
// around it. In its 0.4 seconds the fall adds 60 * 0.4 = 24 units a second downward, as much as
// the speed it started with.
void ParticleLayer::SpawnBloodMist(Vector3 position, Vector3 direction) {
    const float size = 2.5f + PictureRandom().RandomScaled(1.5f), growth = 18 + PictureRandom().RandomScaled(10);
    Add(ParticleSet::BloodMist, {.position = position + direction * size,
                                 .velocity = direction * 24,
                                 .fall = 60,
                                 .halfSize = {size, size},
                                 .growth = {growth, growth},
                                 .lifetime = 0.4f,
                                 .fade = Fade::Out});
}

// The given velocity, which may be zero, gets an upward push on top, so the smoke rises even from
// a muzzle at rest.
void ParticleLayer::SpawnGunSmoke(Vector3 muzzle, Vector3 velocity) {
    const float growth = 5 + PictureRandom().RandomScaled(5);
    velocity.z += 6 + PictureRandom().RandomScaled(8);
    Add(ParticleSet::Puffs, {.position = muzzle,
                             .velocity = velocity,
                             .halfSize = {1, 1},
                             .growth = {growth, growth},
                             .lifetime = 0.5f + PictureRandom().RandomScaled(0.7f),
                             .fade = Fade::Out,
                             .opacity = 0.5f});
}

// A flash, a ball of fire out of many billows, and smoke that stays behind. They are small beside the blast, or the
// whole of it would vanish before an eye that is close.
void ParticleLayer::SpawnBlast(Vector3 position, float reach) {
    // Leans upward by 0.3 and is not normalized: the differing lengths spread the billows over
    // different distances instead of setting them on a shell.
    const auto anyWay = [] {
        return Vector3{PictureRandom().RandomSpread(1), PictureRandom().RandomSpread(1),
                       0.3f + PictureRandom().RandomSpread(1)};
    };
    // A wider blast needs more pieces to look filled: a reach of 100 adds 5, which makes 12
    // billows of fire and 11 of smoke. A reach below 20 adds none.
    const auto some = [reach](int few) { return few + static_cast<int>(reach / 20); };
    // One still flash over the middle, gone before the billows have spread far.
    Add(ParticleSet::MuzzleFires,
        {.position = position, .halfSize = {reach * 0.8f, reach * 0.8f}, .lifetime = 0.15f, .fade = Fade::Out});
    for (int i = 0; i < some(7); ++i) {
        const Vector3 way = anyWay();
        const float size = reach * (0.2f + PictureRandom().RandomScaled(0.2f)),
                    lifetime = 0.7f + PictureRandom().RandomScaled(0.9f);
        // Dividing by the lifetime makes the distance independent of it: each billow starts at 0.2
        // of the reach along its way and covers another 0.5, ending at 0.7 whether it lives long
        // or short.
        Add(ParticleSet::Blasts, {.position = position + way * (reach * 0.2f),
                                  .velocity = way * (reach * 0.5f / lifetime),
                                  .halfSize = {size, size},
                                  .growth = {size, size},
                                  .growthTime = lifetime,
                                  .lifetime = lifetime,
                                  .pageCount = SmokePages});
    }
    for (int i = 0; i < some(6); ++i) {
        const Vector3 way = anyWay();
        const float size = reach * (0.3f + PictureRandom().RandomScaled(0.25f));
        // Starts farther out than the fire and drifts slowly, with a steady 10 units a second
        // upward. Its lifetime begins at 2.5 seconds, so it is still there when the fire has burnt
        // out.
        Add(ParticleSet::BlastSmoke, {.position = position + way * (reach * 0.4f),
                                      .velocity = way * (reach * 0.12f) + Vector3{0, 0, 10},
                                      .halfSize = {size, size},
                                      .growth = {size * 0.4f, size * 0.4f},
                                      .lifetime = 2.5f + PictureRandom().RandomScaled(3),
                                      .pageCount = SmokePages});
    }
}

void ParticleLayer::SpawnWisp(const Effect::Wisp& wisp) {
    // In hundredths of the size, around half of it.
    struct Shape {
        // Added to 50, which is half of the size in hundredths. The first shape at a size of 20
        // has a unit of 0.2 and so half sizes of 40 * 0.2 = 8 and 70 * 0.2 = 14.
        float width = 0, height = 0;
        float rise = 0; // a second, as the growth
        float wider = 0, higher = 0;
    };
    // A negative growth flattens the wisp. It must not use up the height within the one second of
    // life: the fourth shape goes from 70 to 58 hundredths.
    static constexpr Shape shapes[] = {
        {-10, 20, 12, 16, 8}, {0, 0, 8, 20, 20},   {-10, 20, 20, 1, 1},  {-12, 20, 20, 16, -12},
        {-8, 20, 10, 20, -4}, {10, 20, 4, 20, -8}, {6, 10, 12, 10, -10},
    };
    const Shape& shape = shapes[PictureRandom().RandomInt(std::size(shapes))];
    const float unit = wisp.size / 100;
    // An ember differs only in its set. The strength has no default here, so 0 gives a wisp that
    // can't be seen.
    Add(wisp.isEmber ? ParticleSet::Embers : ParticleSet::Wisps,
        {.position = wisp.position,
         .velocity = {0, 0, shape.rise * unit},
         .halfSize = {(50 + shape.width) * unit, (50 + shape.height) * unit},
         .growth = {shape.wider * unit, shape.higher * unit},
         .lifetime = 1,
         .fade = Fade::InAndOut,
         .opacity = wisp.strength / 10});
}

void ParticleLayer::SpawnBurning(const Effect::Flame& flame) {
    constexpr int flamePages = 14, flamesForSmoke = 2;
    constexpr float least = 8;
    // Flames below the least size are raised to 8 before chance scales them, so that tiny fires
    // stay visible.
    const float size = std::max(flame.size, least) * (0.6f + PictureRandom().RandomScaled(0.6f));
    const Vector3 above{0, 0, size};
    // The page time is the shortest that a page is shown: at 0.05 seconds the 14 pages take 0.7
    // seconds, and chance only stretches that. Flames lit together thus fall out of step.
    Add(ParticleSet::Flames, {.position = flame.position + above * 0.3f,
                              .velocity = {0, 0, 24},
                              .halfSize = {size * 0.7f, size},
                              .lifetime = flamePages * flame.pageTime * (1 + PictureRandom().RandomScaled(0.8f)),
                              .pageCount = flamePages});
    // On average every second flame smokes. The smoke keeps its own fixed size, but its lifetime
    // follows the page time: 0.05 seconds give 16 * 0.05 * 2 = 1.6.
    if (PictureRandom().RandomInt(flamesForSmoke) == 0)
        Add(ParticleSet::Smoke, {.position = flame.position + above * 2, // it would hide the flames
                                 .velocity = {0, 0, 60},
                                 .halfSize = {6, 6},
                                 .growth = {14, 14},
                                 .lifetime = SmokePages * flame.pageTime * 2,
                                 .opacity = 0.6f,
                                 .pageCount = SmokePages});
}

// Has no velocity, so the puff stays where it was left and swells there.
void ParticleLayer::SpawnRocketSmoke(Vector3 position) {
    const float wider = 20 + PictureRandom().RandomScaled(20), higher = 30 + PictureRandom().RandomScaled(30);
    Add(ParticleSet::Puffs,
        {.position = position, .halfSize = {3, 3}, .growth = {wider, higher}, .lifetime = 1, .fade = Fade::InAndOut});
}

// Fifteen pages of 0.08 seconds make a life of 1.2 seconds, so the growth time of 4 is never
// reached.
void ParticleLayer::SpawnFireball(Vector3 position) {
    Add(ParticleSet::Fireballs, {.position = position,
                                 .velocity = {0, 0, 18},
                                 .halfSize = {5, 5},
                                 .growth = {5, 5},
                                 .growthTime = 4,
                                 .lifetime = 0.08f * FireballPages,
                                 .pageCount = FireballPages});
}

// It grows on its way. The player's own come out of the nozzle that he sees, which is higher than where they begin.
void ParticleLayer::SpawnFlame(const Entity& entity) {
    // The lift for a player's flame shrinks to nothing as it ages, so it joins its true path. At
    // frame 8 of 16 the age is 0.5, the lift 5 and the half size 20. An entity without an owner
    // gets no lift.
    constexpr float nozzle = 10;
    const Entity* shooter = entity.ownerEntity;
    const float age = static_cast<float>(entity.frame) / SmokePages, size = 11 + 18 * age;
    const Vector3 lift{0, 0, shooter && shooter->isPlayer ? nozzle * (1 - age) : 0};
    // The velocity is the way made since the last step, so looking back one whole step finds the
    // entity's previous place. The page comes from the entity's frame, not from the particle's
    // age, and is clamped to stay inside the flip-book.
    Add(ParticleSet::EntityFlames, {.position = entity.position + lift,
                                    .velocity = (entity.position - entity.renderSnapshot.origin) / StepSeconds,
                                    .halfSize = {size, size},
                                    .lifetime = 1,
                                    .pageCount = 1,
                                    .firstPage = std::clamp(entity.frame, 0, SmokePages - 1)});
}

void ParticleLayer::SpawnBubbles(Vector3 start, Vector3 end) {
    constexpr float distance = 8;
    const Vector3 way = end - start;
    // Adding 1 keeps the divisor above zero when start and end coincide, and the gaps no wider
    // than 8. A way of 20 gives a count of 3 and, as both ends are included, four bubbles about
    // 6.7 apart.
    const int count = static_cast<int>(Length(way) / distance) + 1;
    for (int i = 0; i <= count; ++i) {
        Add(ParticleSet::Bubbles, {.position = start + way * (static_cast<float>(i) / static_cast<float>(count)),
                                   .velocity = {0, 0, 10},
                                   .halfSize = {2, 2},
                                   .lifetime = 1,
                                   .fade = Fade::Out});
    }
}

// The place is one across the screen, not in the world. The growth is the size over the lifetime,
// negated, so the flame shrinks to nothing just as it dies: 0.3 in 0.5 seconds loses 0.6 a second.
void ParticleLayer::SpawnScreenFlame(float strength) {
    const float place = PictureRandom().RandomSpread(1), lifetime = 0.1f + PictureRandom().RandomScaled(0.5f);
    const float size = 0.1f + PictureRandom().RandomScaled(0.65f) * strength * 0.04f;
    Add(ParticleSet::ScreenFlames, {.position = {place, 0, 0},
                                    .halfSize = {size, size},
                                    .growth = {-size / lifetime, -size / lifetime},
                                    .lifetime = lifetime,
                                    .pageCount = 1,
                                    .firstPage = PictureRandom().RandomInt(SmokePages)});
}
