#include "texturewriter/EffectPainter.h"

#include "foundation/Vector.h"
#include "texturewriter/Noise.h"
#include "texturewriter/Shading.h"

#include <algorithm>
#include <cmath>

namespace {

// A point of a picture, -1 to 1 from its middle to its edges, y upwards, and the moment that is shown, 0 to 1.
struct Point {
    float x, y;
    float time;

    float Radius() const { return std::hypot(x, y); }
    float Angle() const { return std::atan2(y, x); }
    // Noise over the whole picture.
    float Clouds(int cells, uint32_t seed, float shift = 0) const {
        return CloudNoise(x * 0.5f + 0.5f, y * 0.5f + 0.5f - shift, cells, 4, seed);
    }
};

// Colours are added to what is behind as far as alpha is 0, and cover it as far as it is 1.
Colour Shine(Colour colour, float strength) {
    return {colour.r * strength, colour.g * strength, colour.b * strength, 0};
}
Colour Cover(Colour colour, float amount) {
    return {colour.r * amount, colour.g * amount, colour.b * amount, amount};
}

// From black over red and yellow to white.
Colour Heat(float heat) {
    return {Smooth(0, 0.45f, heat), Smooth(0.2f, 0.85f, heat) * 0.9f, Smooth(0.6f, 1.2f, heat) * 0.8f, 1};
}

// The same for flames, of which many lie over each other: they stay yellow.
Colour Flame(float heat) {
    const Colour hot = Heat(heat);
    return {hot.r, hot.g * 0.72f, hot.b * 0.2f, 1};
}

constexpr Colour Blood{0.2f, 0.012f, 0.012f, 1}, BloodOnFloor{0.14f, 0.012f, 0.01f, 1}, White{1, 1, 1, 1};

// --- Marks on surfaces

// Drops thrown outwards: the further they flew, the smaller and longer they are.
Colour BloodSpray(Point p) {
    constexpr int drops = 90;
    const float ragged = (p.Clouds(12, 7) - 0.5f) * 0.16f;
    float wet = 0;
    for (int i = 0; i < drops; ++i) {
        const float far = static_cast<float>(i) / drops, angle = static_cast<float>(i) * 2.4f;
        const float away = std::pow(far, 0.8f) * (0.55f + 0.42f * CellNoise(i, 1, 5)), fine = CellNoise(i, 2, 5);
        const float size = 0.15f * (1 - far) * (1 - far) + 0.008f + 0.028f * fine * fine;
        const float x = p.x - std::cos(angle) * away, y = p.y - std::sin(angle) * away;
        const float along = x * std::cos(angle) + y * std::sin(angle),
                    across = y * std::cos(angle) - x * std::sin(angle);
        const float distance = std::hypot(along / (1 + 2.2f * far * CellNoise(i, 3, 5)), across);
        wet = std::max(wet, Smooth(size * 1.05f, size * 0.55f, distance + ragged * std::min(1.0f, size * 6)));
    }
    const float dark = 0.65f + p.Clouds(7, 9) * 0.7f;
    return {BloodOnFloor.r * dark, BloodOnFloor.g * dark, BloodOnFloor.b * dark, wet * (0.72f + 0.23f * wet)};
}

// Dark where it is deep, with a dull sheen.
Colour BloodPool(Point p) {
    const float r = p.Radius() + (p.Clouds(3, 15) - 0.5f) * 0.75f;
    const float depth = Smooth(0.72f, 0.3f, r), sheen = Smooth(0.5f, 0.72f, p.Clouds(3, 17)) * depth * 0.05f;
    const float light = 1.25f - 0.55f * depth;
    return {BloodOnFloor.r * light + sheen, BloodOnFloor.g * light + sheen, BloodOnFloor.b * light + sheen,
            Smooth(0.68f, 0.6f, r) * 0.94f};
}

// A small hole, dull splinters and grime around it, and a bright edge where the light from above catches it.
Colour BulletMark(Point p) {
    const float turn = p.Angle() / FullTurn + 0.5f, r = p.Radius();
    const float ragged = 0.75f + 0.5f * CloudNoise(turn, 0.5f, 9, 3, 21);
    const float hole = Smooth(0.27f, 0.17f, r / ragged);
    const float burst = Smooth(0.62f, 0.2f, r / ragged) * (0.35f + 0.9f * p.Clouds(14, 25));
    const float edge =
        Smooth(0.5f, 1, (p.x - p.y) / std::max(r, 0.1f)) * Smooth(0.14f, 0, std::fabs(r / ragged - 0.31f));
    const float crack = Smooth(0.9f, 1, SmoothNoise(turn, 0.5f, 9, 27)) * Smooth(0.95f, 0.4f, r);
    const float light = Lerp(0.13f + 0.42f * edge, 0.01f, hole), shade = 0.2f * Smooth(0.9f, 0.2f, r);
    return {light, light * 0.95f, light * 0.88f, std::max({hole, 0.5f * burst, 0.6f * crack, 0.45f * edge, shade})};
}

Colour Ripple(Point p) {
    const float ring = std::max(0.0f, std::cos((p.Radius() - 0.75f) * 15)) * Smooth(1, 0.85f, p.Radius());
    return {0.9f, 0.97f, 1, ring * Smooth(0.1f, 0.7f, p.Radius())};
}

// --- What flies

template <int number> Colour Drop(Point p) {
    constexpr uint32_t seed = 40 + number;
    const float stretch = 1 + 0.12f * static_cast<float>(number % 4);
    const float r = std::hypot(p.x * stretch, p.y) + (p.Clouds(4, seed) - 0.5f) * 0.9f;
    const float light = 0.75f + 0.5f * (p.y - p.x) * 0.5f;
    const float glint = Smooth(0.15f, 0.05f, std::hypot(p.x + 0.2f, p.y - 0.25f)) * 0.25f;
    return {Blood.r * light * 2.2f + glint, Blood.g * light + glint * 0.7f, Blood.b * light + glint * 0.7f,
            Smooth(0.72f, 0.62f, r)};
}

Colour Tracer(Point p) {
    const float core = Smooth(0.4f, 0, std::fabs(p.y));
    return {1, 0.7f + core * 0.3f, 0.35f + core * 0.6f, std::fabs(p.y) < 0.4f ? 1.0f : 0.0f};
}

Colour Bubble(Point p) {
    const float r = p.Radius();
    const float rim = Smooth(0.55f, 0.85f, r) * Smooth(0.95f, 0.87f, r);
    const float glint = Smooth(0.22f, 0.1f, std::hypot(p.x + 0.35f, p.y - 0.4f));
    return Cover({0.8f, 0.93f, 1, 1}, std::min(1.0f, rim * 0.6f + glint * 0.9f + Smooth(0.9f, 0.8f, r) * 0.08f));
}

Colour Rain(Point p) {
    return Cover({0.75f, 0.8f, 0.88f, 1}, Smooth(1, 0, std::fabs(p.x)) * Smooth(1, 0.3f, std::fabs(p.y)) * 0.35f);
}

// --- Light

float Halo(Point p, float sharpness) {
    return std::pow(Clamp01(1 - p.Radius()), sharpness);
}

Colour Sum(Colour a, Colour b) {
    return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a};
}

// One tongue of a flame, and the light around it. A dozen of them lie over each other, and cover what is behind, or
// they would be white before a wall in the sun.
Colour Tongue(Point p, uint32_t seed) {
    const float up = (p.y + 1) / 2, sway = (p.Clouds(3, seed) - 0.5f) * 1.1f * up;
    const float licks = GrainNoise(p.x * 0.5f + 0.5f, p.y * 0.5f + 0.5f, 9, 4, 4, seed + 2);
    const float width = 0.52f * Smooth(1, -0.7f, p.y) * Smooth(-1, -0.5f, p.y);
    const float inside = 1 - std::fabs(p.x + sway) / std::max(width, 0.02f);
    const float heat = Smooth(0, 0.8f, inside - (0.15f + 1.1f * up * up) * Smooth(0.35f, 0.7f, licks)) *
                       Smooth(-0.98f, -0.5f, p.y) * (1.15f - 0.55f * up);
    const Colour hot{Smooth(0, 0.3f, heat), 0.85f * Smooth(0.1f, 1, heat), 0.45f * Smooth(0.6f, 1.15f, heat), 1};
    Colour fire = Sum(Shine(hot, std::min(1.0f, 1.5f * heat)), Shine({1, 0.42f, 0.1f, 1}, Halo(p, 2) * 0.14f));
    fire.a = 0.85f * Smooth(0.02f, 0.5f, heat);
    return fire;
}

Colour Glow(Point p) {
    return Tongue(p, 133);
}

// Lamps as the eye sees them: a core, and with some of them rays.
Colour Corona(Point p, Colour colour, float rayCount, float turn) {
    const float rays = std::pow(std::fabs(std::cos(p.Angle() * rayCount * 0.5f + turn)), 40.0f) * Halo(p, 1.5f) * 0.5f;
    const float core = Halo(p, 7);
    Colour light = Shine(colour, Halo(p, 2.6f) * 0.45f + (rayCount > 0 ? rays : 0));
    return {light.r + core, light.g + core, light.b + core, 0};
}
Colour LampCorona(Point p) {
    return Corona(p, {1, 0.93f, 0.78f, 1}, 0, 0);
}
Colour WarmCorona(Point p) {
    return Corona(p, {1, 0.68f, 0.3f, 1}, 0, 0);
}
Colour ColdCorona(Point p) {
    return Corona(p, {0.6f, 0.8f, 1, 1}, 2, 0);
}
Colour StarCorona(Point p) {
    return Corona(p, {1, 0.9f, 0.7f, 1}, 4, 0.785f);
}
Colour RedCorona(Point p) {
    return Corona(p, {1, 0.2f, 0.12f, 1}, 0, 0);
}

Colour Spark(Point p) {
    const float cross = Smooth(0.12f, 0, std::fabs(p.x)) + Smooth(0.12f, 0, std::fabs(p.y));
    return Shine({1, 0.85f, 0.5f, 1}, std::min(1.0f, Halo(p, 3) + cross * Halo(p, 1.5f) * 0.6f));
}

// Fire from a muzzle: a ball of gas that is white within, and thin jets of which no two are alike.
template <int number> Colour Flash(Point p) {
    constexpr uint32_t seed = 70 + number;
    constexpr int jets = 6 + number % 3;
    const float torn = p.Clouds(7, seed);
    float heat = 0.7f * Smooth(0.7f, 0.05f, p.Radius() + (torn - 0.5f) * 0.75f) + 0.5f * Halo(p, 6);
    for (int i = 0; i < jets; ++i) {
        const float turn = (static_cast<float>(i) + 0.8f * CellNoise(i, 1, seed)) * FullTurn / jets;
        const float length = 0.45f + 0.5f * CellNoise(i, 2, seed), width = 0.05f + 0.09f * CellNoise(i, 3, seed);
        const float along = (p.x * std::cos(turn) + p.y * std::sin(turn)) / length;
        const float across = std::fabs(p.y * std::cos(turn) - p.x * std::sin(turn)) + (torn - 0.5f) * 0.08f;
        if (along > 0 && along < 1) heat += 0.65f * (1 - along) * Smooth(width, 0, across);
    }
    return Shine(Heat(heat), std::min(1.0f, heat * 1.3f) * Smooth(1, 0.8f, p.Radius()));
}

// What a weapon lets out where its cartridges leave.
Colour Gas(Point p) {
    const float density = Smooth(0.95f, 0.1f, p.Radius() + (p.Clouds(4, 95) - 0.5f) * 0.8f);
    return Cover({0.6f, 0.58f, 0.55f, 1}, density * 0.22f);
}

// What a flamethrower spits; it is drawn along its way.
Colour Stream(Point p) {
    const float side = std::fabs(p.y) + (p.Clouds(6, 81) - 0.5f) * 0.7f;
    const float heat = Clamp01(1 - side) * (0.5f + p.Clouds(10, 83) * 0.8f);
    return Shine(Flame(heat * 1.15f), std::min(1.0f, heat * 2));
}

Colour Spotlight(Point p) {
    const float light = Smooth(0.98f, 0.55f, p.Radius()) * (0.85f + 0.15f * Smooth(0.3f, 0.5f, p.Radius()));
    return {light, light, light, 1};
}

// --- Fire and smoke

// It comes apart at its rim.
Colour Puff(Point p) {
    const float ragged = p.Clouds(3, 91) * 0.7f + p.Clouds(9, 92) * 0.5f - 0.6f;
    const float density = Smooth(1, 0.05f, p.Radius() + ragged * 1.3f) * (0.45f + 0.8f * p.Clouds(7, 94));
    const float light = 0.5f + 0.35f * (p.Clouds(5, 93) - 0.5f) + 0.12f * p.y;
    return Cover({light, light * 0.97f, light * 0.92f, 1}, density * 0.9f * Smooth(1, 0.8f, p.Radius()));
}

// How far what bursts from one point gets on a side.
float Spurt(Point p, int sides, uint32_t seed) {
    const float turn = p.Angle() / FullTurn + 0.5f + 0.08f * (p.Clouds(5, seed) - 0.5f);
    return 0.2f + 0.8f * Smooth(0.3f, 0.75f, CloudNoise(turn, 0.5f, sides, 2, seed + 1));
}

// Blood as it leaves the body: a mist with darker threads.
Colour BloodMist(Point p) {
    const float reach = Spurt(p, 9, 151);
    const float thread = Smooth(reach, reach * 0.3f, p.Radius()) * Smooth(0.25f, 0.6f, p.Clouds(9, 153));
    const float veil = Smooth(0.8f, 0, p.Radius() + (p.Clouds(5, 155) - 0.5f) * 0.8f);
    const float light = 1.7f + 1.6f * (p.Clouds(6, 157) - 0.5f);
    return Cover({Blood.r * light, Blood.g * light, Blood.b * light, 1},
                 std::min(0.8f * thread + 0.4f * veil, 0.95f) * Smooth(1, 0.8f, p.Radius()));
}

// Spurts with grains in them.
Colour Dust(Point p) {
    const float reach = Spurt(p, 11, 141), clouds = p.Clouds(8, 147);
    const float spurt = Smooth(reach, reach * 0.15f, p.Radius()) * Smooth(0.2f, 0.6f, clouds);
    const float veil = Smooth(0.8f, 0, p.Radius() + (p.Clouds(5, 143) - 0.5f) * 1.2f);
    const float light = 0.8f + 0.5f * (clouds - 0.5f);
    return Cover({light, light * 0.95f, light * 0.87f, 1},
                 std::min(0.85f * spurt + 0.15f * veil, 0.9f) * Smooth(1, 0.8f, p.Radius()));
}

// A flame that flares up, licks upwards and comes apart into tongues. It covers what is behind, or it would be pink
// before the sky.
Colour Fire(Point p) {
    const float grown = Smooth(-0.45f, 0.3f, p.time), up = Clamp01((p.y + 0.9f) / (1.8f * grown));
    const float sway = (p.Clouds(3, 103, p.time * 0.9f) - 0.5f) * up, u = (p.x + sway) * 0.5f + 0.5f,
                v = p.y * 0.5f + 0.5f;
    const float licks =
        0.6f * GrainNoise(u, v - p.time * 1.1f, 6, 3, 4, 101) + 0.4f * GrainNoise(u, v - p.time * 1.6f, 12, 6, 3, 107);
    const float width = 0.8f * grown * std::sqrt(std::min(up * 4, 1.0f)) * std::pow(1 - up, 0.6f);
    const float inside = 1 - std::fabs(p.x + sway) / std::max(width, 0.05f);
    const float eaten = (0.15f + 0.95f * up + 1.1f * p.time * p.time) * Smooth(0.3f, 0.75f, licks);
    const float rim = Smooth(1, 0.86f, std::max(std::fabs(p.x), std::fabs(p.y)));
    const float body = Smooth(0, 0.6f, inside - eaten) * Smooth(0.05f, 0.2f, width) * rim;
    const float heat =
        body * (1.2f - 0.45f * up - 0.5f * p.time) * (0.45f + 1.1f * licks) * Smooth(1.02f, 0.75f, p.time);
    const Colour hot{Smooth(0, 0.4f, heat), Smooth(0.12f, 1, heat) * 0.8f, Smooth(0.7f, 1.3f, heat) * 0.6f, 1};
    Colour fire = Shine(hot, std::min(1.0f, heat * 1.9f));
    fire.a = 0.6f * Smooth(0.05f, 0.7f, heat);
    return fire;
}

// Flames before the eyes of somebody who burns: always in full blaze, each cell another one.
Colour ViewFlames(Point p) {
    return Fire({p.x, p.y, 0.3f + p.time * 0.4f});
}

// It comes when the fire is at its height.
Colour Smoke(Point p) {
    const float size = 0.5f + 0.55f * std::sqrt(p.time);
    const float density = Smooth(size, size * 0.2f, p.Radius() + (p.Clouds(4, 111, p.time * 0.15f) - 0.5f) * 0.7f);
    const float light = 0.2f + 0.5f * (p.Clouds(6, 113, p.time * 0.1f) - 0.4f) + 0.08f * p.y;
    return Cover({light, light * 0.97f, light * 0.93f, 1},
                 density * 0.9f * Smooth(0, 0.4f, p.time) * (1 - p.time * p.time) * Smooth(1, 0.85f, p.Radius()));
}

// The billow that one sees at a point of a ball of fire: how near to its middle, from 0 at its rim, and a number of its
// own.
struct BillowPoint {
    float inside = 0, chance = 0;
};

BillowPoint NearestBillow(float x, float y) {
    constexpr int billows = 34;
    constexpr uint32_t seed = 161;
    constexpr float sharpness = 26; // of the folds between them
    BillowPoint sum;
    float weights = 0;
    for (int i = 0; i < billows; ++i) {
        const float away = 0.74f * std::sqrt((static_cast<float>(i) + 0.5f) / billows),
                    turn = static_cast<float>(i) * 2.4f;
        const float size = 0.17f + 0.13f * CellNoise(i, 1, seed);
        const float off = std::hypot(x - away * std::cos(turn), y - away * std::sin(turn)) / size;
        if (off >= 1) continue;
        const float inside = std::sqrt(1 - off * off), weight = std::exp(sharpness * (inside * size - 0.45f * away));
        sum.inside += weight * inside;
        sum.chance += weight * CellNoise(i, 2, seed);
        weights += weight;
    }
    return weights > 0 ? BillowPoint{sum.inside / weights, sum.chance / weights} : BillowPoint{};
}

// A ball of fire that swells, cools down and ends as smoke. Each of its billows is hottest in its middle, and cools in
// its own time.
Colour Blast(Point p) {
    const float size = 0.4f + 0.6f * std::pow(p.time, 0.4f), fine = p.Clouds(14, 123, p.time * 0.1f);
    const float x = (p.x + 0.2f * (p.Clouds(10, 121, p.time * 0.08f) - 0.5f)) / size,
                y = (p.y + 0.2f * (p.Clouds(10, 125, p.time * 0.08f) - 0.5f)) / size;
    const BillowPoint billow = NearestBillow(x, y);
    const float body = Smooth(0, 0.45f, billow.inside) * Smooth(1, 0.85f, p.Radius());
    const float heat =
        body * (1.3f - (1.3f + 0.5f * billow.chance) * p.time) * (0.1f + 0.95f * billow.inside) * (0.55f + 0.9f * fine);
    const float glow = std::min(1.0f, std::max(heat, 0.0f) * 1.6f);
    const Colour fire = Shine(Heat(heat), glow);
    const float sooty = 0.05f + 0.13f * billow.inside + 0.1f * fine + 0.05f * p.y;
    const Colour smoke = Cover({sooty, sooty * 0.97f, sooty * 0.93f, 1},
                               body * 0.9f * Smooth(0.05f, 0.4f, p.time) * Smooth(1, 0.6f, p.time));
    // Billows hide those behind them: their sum would be white all over.
    const float hidden = 1 - (1 - smoke.a) * (1 - 0.85f * glow);
    return {fire.r + smoke.r, fire.g + smoke.g, fire.b + smoke.b, hidden};
}

Colour Embers(Point p) {
    constexpr int sparks = 5;
    float light = 0;
    for (int i = 0; i < sparks; ++i) {
        const float x = CellNoise(i, 1, 137) - 0.5f, y = 1.3f * CellNoise(i, 2, 137) - 0.4f;
        light += Smooth(0.035f, 0.01f, std::hypot(p.x - x, 0.6f * (p.y - y)));
    }
    return Sum(Tongue(p, 135), Cover({1, 0.6f, 0.2f, 1}, std::min(light, 1.0f)));
}

// --- How pictures are made of these

using Painter = Colour (*)(Point);

struct EffectRow {
    std::string_view name;
    int size; // of a picture, or of a cell where there are several
    int frames;
    Painter paint;
};

constexpr EffectRow Effects[] = {
    {"blood_spray", 256, 1, BloodSpray},
    {"bullet_mark", 64, 1, BulletMark},
    {"ripple", 128, 1, Ripple},
    {"blood_pool", 256, 1, BloodPool},
    {"puff", 128, 1, Puff},
    {"dust", 128, 1, Dust},
    {"blood_mist", 128, 1, BloodMist},
    {"glow", 128, 1, Glow},
    {"corona1", 128, 1, LampCorona},
    {"corona2", 128, 1, WarmCorona},
    {"corona3", 128, 1, ColdCorona},
    {"corona4", 128, 1, StarCorona},
    {"corona5", 128, 1, RedCorona},
    {"rain", 32, 1, Rain},
    {"drop1", 32, 1, Drop<1>},
    {"drop2", 32, 1, Drop<2>},
    {"drop3", 32, 1, Drop<3>},
    {"drop4", 32, 1, Drop<4>},
    {"drop5", 32, 1, Drop<5>},
    {"drop6", 32, 1, Drop<6>},
    {"drop7", 32, 1, Drop<7>},
    {"drop8", 32, 1, Drop<8>},
    {"drop9", 32, 1, Drop<9>},
    {"spark", 64, 1, Spark},
    {"flash1", 128, 1, Flash<1>},
    {"flash2", 128, 1, Gas},
    {"flash3", 128, 1, Flash<3>},
    {"flash4", 128, 1, Flash<4>},
    {"flash5", 128, 1, Flash<5>},
    {"flash6", 128, 1, Flash<6>},
    {"stream", 128, 1, Stream},
    {"fire", 128, 15, Fire},
    {"smoke", 128, 16, Smoke},
    {"blast", 256, 16, Blast},
    {"embers", 128, 1, Embers},
    {"view_flames", 128, 16, ViewFlames},
    {"bubble", 64, 1, Bubble},
    {"spotlight", 256, 1, Spotlight},
    {"tracer", 32, 1, Tracer},
};

constexpr int CellsPerRow = 4;

engine::Picture Paint(const EffectRow& effect, int size) {
    const int side = effect.frames > 1 ? size * CellsPerRow : size;
    engine::Picture picture = engine::Picture::Empty(side, side);
    auto place = [&](int i) { return (static_cast<float>(i) + 0.5f) / static_cast<float>(size) * 2 - 1; };
    for (int frame = 0; frame < effect.frames; ++frame) {
        const float time = effect.frames > 1 ? static_cast<float>(frame) / static_cast<float>(effect.frames - 1) : 0;
        const int left = frame % CellsPerRow * size, top = frame / CellsPerRow * size;
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x)
                picture.Put(left + x, top + y, effect.paint({place(x), -place(y), time}));
    }
    return picture;
}

} // namespace

size_t EffectCount() {
    return std::size(Effects);
}

PaintedEffect PaintEffect(size_t number) {
    const EffectRow& effect = Effects[number];
    return {effect.name, Paint(effect, effect.size), Paint(effect, std::max(effect.size / 4, 16))};
}
