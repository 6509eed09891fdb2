/*
 * Draws small HUD pictures point by point from signed distances. PaintHudPictures walks a table
 * that pairs a name with a painting function and a variant; Paint makes one Brush per texel, lets
 * the function lay its shapes over each other in it, and stores the colour that results. A
 * painting function sees a single point and keeps nothing for the next, so what covers what
 * depends on the order of its Fill calls. MakeCoarse stands apart: it takes a finished picture and
 * returns a blocky copy.
 */
#include "texturewriter/HudPainter.h"

#include "foundation/Vector.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Colour Ink{0.05f, 0.06f, 0.06f, 1}, Green{0.45f, 0.78f, 0.42f, 1}, Amber{0.93f, 0.68f, 0.22f, 1},
    Red{0.85f, 0.22f, 0.16f, 1}, Steel{0.72f, 0.78f, 0.83f, 1}, Leather{0.66f, 0.45f, 0.27f, 1},
    Paper{0.9f, 0.87f, 0.78f, 1}, PaleGreen{0.52f, 0.67f, 0.6f, 1};

// One point of a picture, from -1 to 1 across its shorter side, y upwards. Shapes are painted over each other; they
// are given by how far away from them the point is, less than 0 inside.
class Brush {
public:
    Brush(float x, float y, float softness) : place{x, y}, softness(softness) {}

    // Blends a shape over what is there. Coverage is a half on the outline and reaches 1 or 0 half
    // a softness inside or outside it, which smooths the edge; softness must therefore be above 0.
    void Fill(float distance, Colour colour) {
        const float amount = Clamp01(0.5f - distance / softness) * colour.a;
        const float alpha = amount + painted.a * (1 - amount);
        // Nothing covers the point yet, and going on would divide by 0.
        if (alpha <= 0) return;
        // Colours are kept unmultiplied, so the sum is divided by the new alpha. Over an empty
        // point, with painted.a 0, this gives the new colour itself however faint it is, not one
        // darkened by the black beneath.
        const auto mix = [&](float over, float under) {
            return (over * amount + under * painted.a * (1 - amount)) / alpha;
        };
        painted = {mix(colour.r, painted.r), mix(colour.g, painted.g), mix(colour.b, painted.b), alpha};
    }
    // Folding the distance puts the stroke on both sides of the outline, so width is half of what
    // one sees.
    void Line(float distance, float width, Colour colour) { Fill(std::fabs(distance) - width, colour); }

    float Disc(Vector2 centre, float radius) const { return Distance(place, centre) - radius; }
    // Measures to the nearest point of the segment, which rounds the ends. The lower bound on the
    // length keeps the division defined when both ends are equal; the bar is then a disc.
    float Bar(Vector2 from, Vector2 to, float halfWidth) const {
        const Vector2 way = to - from, out = place - from;
        const float along = Clamp01((out.x * way.x + out.y * way.y) / std::max(SqrLength(way), 1e-6f));
        return Distance(out, way * along) - halfWidth;
    }
    // The box is shrunk by round, measured, and grown again, so half includes the rounding and
    // round should not exceed it. The first term counts outside, the second inside.
    float Box(Vector2 centre, Vector2 half, float round) const {
        const float x = std::fabs(place.x - centre.x) - half.x + round,
                    y = std::fabs(place.y - centre.y) - half.y + round;
        return std::hypot(std::max(x, 0.0f), std::max(y, 0.0f)) + std::min(std::max(x, y), 0.0f) - round;
    }

    const Vector2 place;
    Colour painted{0, 0, 0, 0};

private:
    float softness;
};

// --- The player's body, whose parts show what they wear

enum BodyPart { Head, Torso, Legs };

// The least of several distances joins the shapes. Body and armour use these same distances, so
// their pictures match when laid over each other.
float BodyPartAt(const Brush& at, int part) {
    if (part == Head) return at.Disc({0, 0.7f}, 0.22f);
    if (part == Torso)
        return std::min({at.Box({0, 0.18f}, {0.26f, 0.27f}, 0.1f), at.Bar({-0.38f, 0.32f}, {-0.5f, -0.12f}, 0.09f),
                         at.Bar({0.38f, 0.32f}, {0.5f, -0.12f}, 0.09f)});
    return std::min(at.Bar({-0.14f, -0.25f}, {-0.2f, -0.85f}, 0.11f), at.Bar({0.14f, -0.25f}, {0.2f, -0.85f}, 0.11f));
}

void Body(Brush& brush, int) {
    const float whole = std::min({BodyPartAt(brush, Head), BodyPartAt(brush, Torso), BodyPartAt(brush, Legs)});
    brush.Fill(whole, {0.1f, 0.13f, 0.12f, 0.55f});
    brush.Line(whole, 0.015f, {PaleGreen.r, PaleGreen.g, PaleGreen.b, 0.8f});
}

// What is left of the armour on a part: 0 little, 2 most of it.
template <int level> void ArmourLevel(Brush& brush, int part) {
    constexpr Colour colours[] = {Red, Amber, Green};
    brush.Fill(BodyPartAt(brush, part) + 0.03f, colours[level]);
}

void LightArmour(Brush& brush, int part) {
    brush.Line(BodyPartAt(brush, part), 0.025f, Leather);
}
void HeavyArmour(Brush& brush, int part) {
    brush.Line(BodyPartAt(brush, part), 0.05f, Ink);
    brush.Line(BodyPartAt(brush, part), 0.035f, Steel);
}

// --- Digits, white because the HUD colours them; 10 is the minus sign

void Digit(Brush& brush, int digit) {
    //   0
    // 5   1
    //   6
    // 4   2
    //   3
    constexpr uint8_t lit[] = {0b0111111, 0b0000110, 0b1011011, 0b1001111, 0b1100110, 0b1101101,
                               0b1111101, 0b0000111, 0b1111111, 0b1101111, 0b1000000};
    constexpr Vector2 corners[] = {{-0.56f, 1.1f}, {0.56f, 1.1f},   {0.56f, 0},
                                   {0.56f, -1.1f}, {-0.56f, -1.1f}, {-0.56f, 0}};
    // Entry i belongs to bit i of lit. Digit 1 has bits 1 and 2 set, which joins corners 1, 2 and
    // 3: the right side.
    constexpr int ends[][2] = {{0, 1}, {1, 2}, {2, 3}, {3, 4}, {4, 5}, {5, 0}, {5, 2}};
    const auto slant = [](Vector2 corner) { return Vector2{corner.x + corner.y * 0.1f, corner.y}; };
    float nearest = 1;
    for (int i = 0; i < 7; ++i) {
        if (!(lit[digit] >> i & 1)) continue;
        const Vector2 from = slant(corners[ends[i][0]]), to = slant(corners[ends[i][1]]), gap = (to - from) * 0.04f;
        nearest = std::min(nearest, brush.Bar(from + gap, to - gap, 0.17f));
    }
    // Reaches up to 1.1 + 0.17 + 0.08 = 1.35, so a digit needs a picture higher than wide; its
    // rows ask for 1.5.
    brush.Fill(nearest - 0.08f, {0, 0, 0, 0.6f});
    brush.Fill(nearest, Colour::White);
}

// --- Who is with the player

void Companion(Brush& brush, int step) {
    constexpr int steps = 10;
    // The larger of two distances keeps what both shapes share: here it cuts the shoulders off at
    // -0.85.
    const float bust =
        std::min(brush.Disc({0, 0.38f}, 0.33f), std::max(brush.Disc({0, -0.85f}, 0.75f), -0.85f - brush.place.y));
    // Goes from -0.85, the foot of the bust, at step 0 to 0.75, just above the head, at step 10.
    const float level = -0.85f + 1.6f * static_cast<float>(step) / steps;
    brush.Fill(bust - 0.07f, Ink);
    brush.Fill(bust, {0.25f, 0.3f, 0.28f, 1});
    brush.Fill(std::max(bust, brush.place.y - level), step < 3 ? Red : step < 6 ? Amber : Green);
}
void CompanionFights(Brush& brush, int) {
    const float sign = std::min(brush.Bar({0.72f, 0.8f}, {0.72f, 0.3f}, 0.1f), brush.Disc({0.72f, 0}, 0.11f));
    brush.Fill(sign - 0.06f, Ink);
    brush.Fill(sign, Colour::White);
}
void CompanionWaits(Brush& brush, int) {
    const float sign =
        std::min(brush.Bar({0.6f, 0.75f}, {0.6f, 0.15f}, 0.08f), brush.Bar({0.86f, 0.75f}, {0.86f, 0.15f}, 0.08f));
    brush.Fill(sign - 0.06f, Ink);
    brush.Fill(sign, Colour::White);
}

// --- Who talks: a face in four moods, its mouth in four steps

void Speaker(Brush& brush, int frame) {
    enum Mood { Angry, Afraid, Calm, Friendly };
    // Frames come in blocks of four: 6 is Afraid with mouth step 2. The Speaker rows of Pictures
    // start at 0, 4, 8 and 12 to match the order of Mood.
    const int mood = frame / 4;
    constexpr float opened[] = {0.02f, 0.1f, 0.19f, 0.1f};
    const float open = opened[frame % 4];
    const Colour line = mood == Angry ? Colour{0.95f, 0.42f, 0.3f, 1} : mood == Afraid ? Amber : PaleGreen;
    brush.Fill(brush.Disc({0, 0}, 0.88f), {0.08f, 0.1f, 0.1f, 0.7f});
    brush.Line(brush.Disc({0, 0}, 0.88f), 0.035f, line);
    for (const float side : {-1.0f, 1.0f}) {
        brush.Fill(brush.Disc({0.32f * side, 0.16f}, mood == Afraid ? 0.13f : 0.1f), line);
        const float inner = mood == Angry ? -0.14f : mood == Afraid ? 0.14f : 0;
        brush.Fill(brush.Bar({0.16f * side, 0.44f + inner}, {0.5f * side, 0.46f - inner * 0.3f}, 0.045f), line);
    }
    const float bend = mood == Friendly ? 0.13f : mood == Calm ? 0 : -0.1f;
    // A parabola: with bend 0.13 the middle of the mouth sinks by 0.065 and its ends at 0.34 rise
    // by about 0.07, a smile. A negative bend turns it over.
    const float lift = bend * (brush.place.x * brush.place.x * 9 - 0.5f);
    // The second Brush only measures, from a shifted point, so its softness has no effect; the
    // colour goes to the first.
    brush.Fill(
        Brush(brush.place.x, brush.place.y - lift, 1).Box({0, -0.4f}, {0.34f, 0.035f + open}, 0.035f + open * 0.8f),
        line);
}

// --- Signs

void Coin(Brush& brush, int) {
    brush.Fill(brush.Disc({0, 0}, 0.9f), Ink);
    brush.Fill(brush.Disc({0, 0}, 0.82f), Amber);
    brush.Line(brush.Disc({0, 0}, 0.64f), 0.03f, {0.6f, 0.4f, 0.1f, 1});
    brush.Fill(std::min({brush.Bar({-0.3f, 0.1f}, {0.3f, 0.1f}, 0.07f),
                         brush.Bar({-0.3f, -0.12f}, {0.3f, -0.12f}, 0.07f), brush.Bar({0, 0.42f}, {0, -0.42f}, 0.07f)}),
               {0.6f, 0.4f, 0.1f, 1});
}

void Notebook(Brush& brush, int) {
    brush.Fill(brush.Box({0, 0}, {0.72f, 0.9f}, 0.1f), Ink);
    brush.Fill(brush.Box({0.04f, 0}, {0.6f, 0.82f}, 0.06f), Paper);
    brush.Fill(brush.Box({-0.56f, 0}, {0.1f, 0.82f}, 0.04f), Leather);
    for (const float line : {0.5f, 0.25f, 0.0f, -0.25f})
        brush.Fill(brush.Bar({-0.3f, line}, {line == 0 ? 0.2f : 0.48f, line}, 0.035f), {0.3f, 0.35f, 0.4f, 1});
}

void Refuses(Brush& brush, int) {
    const float cross = std::min(brush.Bar({-0.45f, -0.45f}, {0.45f, 0.45f}, 0.17f),
                                 brush.Bar({-0.45f, 0.45f}, {0.45f, -0.45f}, 0.17f));
    brush.Fill(cross - 0.08f, Ink);
    brush.Fill(cross, Red);
}
void Talks(Brush& brush, int) {
    for (const float x : {-0.5f, 0.0f, 0.5f}) {
        brush.Fill(brush.Disc({x, 0}, 0.22f), Ink);
        brush.Fill(brush.Disc({x, 0}, 0.15f), Colour::White);
    }
}
void Agrees(Brush& brush, int) {
    const float tick =
        std::min(brush.Bar({-0.5f, 0}, {-0.12f, -0.42f}, 0.16f), brush.Bar({-0.12f, -0.42f}, {0.55f, 0.48f}, 0.16f));
    brush.Fill(tick - 0.08f, Ink);
    brush.Fill(tick, Green);
}
void SpeechBubble(Brush& brush, int) {
    // Joined before the outline is drawn, or a line would cross the foot of the tail.
    const float bubble =
        std::min(brush.Box({0, 0.12f}, {0.92f, 0.74f}, 0.3f), brush.Bar({-0.3f, -0.55f}, {-0.55f, -0.88f}, 0.08f));
    brush.Fill(bubble, {0.08f, 0.1f, 0.1f, 0.7f});
    brush.Line(bubble, 0.03f, PaleGreen);
}

// --- What they are called

using Painter = void (*)(Brush&, int variant);

struct PictureRow {
    const char* name;
    Painter paint;
    int variant = 0;
    int count = 0;    // of variants that follow each other, from `name0` on; 0: there is only this one
    float height = 1; // in widths
};

constexpr PictureRow Pictures[] = {
    {"body", Body},
    {"head_heavy", HeavyArmour, Head},
    {"head_light", LightArmour, Head},
    {"head_good", ArmourLevel<2>, Head},
    {"head_worn", ArmourLevel<1>, Head},
    {"head_poor", ArmourLevel<0>, Head},
    {"torso_heavy", HeavyArmour, Torso},
    {"torso_light", LightArmour, Torso},
    {"torso_good", ArmourLevel<2>, Torso},
    {"torso_worn", ArmourLevel<1>, Torso},
    {"torso_poor", ArmourLevel<0>, Torso},
    {"legs_heavy", HeavyArmour, Legs},
    {"legs_light", LightArmour, Legs},
    {"legs_good", ArmourLevel<2>, Legs},
    {"legs_worn", ArmourLevel<1>, Legs},
    {"legs_poor", ArmourLevel<0>, Legs},
    {"angry", Speaker, 0, 4},
    {"shocked", Speaker, 4, 4},
    {"calm", Speaker, 8, 4},
    {"friendly", Speaker, 12, 4},
    {"companion_fights", CompanionFights},
    {"companion_waits", CompanionWaits},
    {"companion", Companion, 0, 11},
    {"digit", Digit, 0, 10, 1.5f},
    {"minus", Digit, 10, 0, 1.5f},
    {"coin", Coin},
    {"journal", Notebook},
    {"refused", Refuses},
    {"considered", Talks},
    {"agreed", Agrees},
    {"bubble", SpeechBubble},
};

engine::Picture Paint(const PictureRow& row, int variant) {
    constexpr int width = 128;
    const int height = static_cast<int>(width * row.height);
    engine::Picture picture = engine::Picture::Empty(width, height);
    constexpr float texel = 2.0f / width;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Takes the centre of the texel: column 0 lies at -0.992, column 127 at 0.992. Row 0
            // has the largest y, because rows count downwards while a Brush counts upwards.
            Brush brush((static_cast<float>(x) + 0.5f) * texel - 1, row.height - (static_cast<float>(y) + 0.5f) * texel,
                        texel * 1.5f);
            row.paint(brush, variant);
            picture.Put(x, y, brush.painted);
        }
    return picture;
}

} // namespace

// The picture is a temporary that lives until take returns, so take must copy what it wants to
// keep. With count 0 the bare name is used; "calm" with count 4 gives calm0 to calm3 from variants
// 8 to 11.
void PaintHudPictures(const std::function<void(const std::string& name, const engine::Picture& picture)>& take) {
    for (const PictureRow& row : Pictures) {
        if (row.count == 0) take(row.name, Paint(row, row.variant));
        for (int step = 0; step < row.count; ++step)
            take(row.name + std::to_string(step), Paint(row, row.variant + step));
    }
}

engine::Picture MakeCoarse(const engine::Picture& picture) {
    constexpr int block = 4, steps = 7;
    engine::Picture coarse = picture;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            // A whole block reads the texel at its middle: x from 4 to 7 reads 6. Both sides of
            // the picture should be multiples of 4, as those from Paint are, or the last block may
            // read past the edge.
            const int fromX = x / block * block + block / 2, fromY = y / block * block + block / 2;
            const uint8_t* from = picture.At(fromX, fromY);
            // Rounds to the nearest of levels + 1 values: 128 with 7 levels gives 1023 / 255 = 4,
            // so 4/7. Alpha with 2 levels becomes 0, a half or 1.
            const auto level = [](uint8_t value, int levels) {
                return static_cast<float>((value * levels + 127) / 255) / static_cast<float>(levels);
            };
            coarse.Put(x, y, {level(from[0], steps), level(from[1], steps), level(from[2], steps), level(from[3], 2)});
        }
    return coarse;
}
