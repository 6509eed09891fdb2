/*
 * Turns game events into calls on the effect layers. HandleEvent passes an event to the Show
 * overload for its type, which picks the layers and the amounts. The helpers above it describe
 * bursts of debris, scatter drops and look up what an explosion throws. Nothing is remembered
 * here: what lasts is kept by the layers, so an event can be shown without regard to earlier ones.
 */
#include "assets/map/MapFormat.h"
#include "assets/settings/FightSettings.h"
#include "assets/sounds/ThingSounds.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "foundation/RandomNumbers.h"
#include "render/effects/EffectsManager.h"
#include "render/WorldRenderer.h"
#include "world/sound/SoundSystem.h"

#include <algorithm>

namespace {

// The burst keeps the default isLit, so each of these sparks also carries a moving light.
DebrisBurst SparksOfMetal(int32_t count) {
    return {.kind = DebrisBurst::Kind::Sparks,
            .count = count,
            .speed = 100,
            .speedSpread = 120,
            .life = 0.5f,
            .lifeSpread = 0.25f};
}

DebrisBurst SparksOfRicochet() {
    return {.kind = DebrisBurst::Kind::Sparks,
            .spread = 0.5f,
            .count = 4 + PictureRandom().RandomInt(4),
            .speed = 100,
            .speedSpread = 120,
            .life = 0.35f,
            .lifeSpread = 0.25f};
}

DebrisBurst Splinters() {
    // Wood is drawn as turning chips, which leave no trail, so unlike for sparks the size matters
    // here.
    return {.kind = DebrisBurst::Kind::Wood,
            .spread = 0.7f,
            .count = 6 + PictureRandom().RandomInt(5),
            .speed = 50,
            .speedSpread = 80,
            .life = 0.5f,
            .lifeSpread = 0.6f,
            .size = 2.2f,
            .isLit = false};
}

DebrisBurst ChipsOfWall() {
    return {.kind = DebrisBurst::Kind::Stone,
            .spread = 0.8f,
            .count = 3 + PictureRandom().RandomInt(3),
            .speed = 50,
            .speedSpread = 70,
            .life = 0.4f,
            .lifeSpread = 0.5f,
            .size = 0.8f,
            .isLit = false};
}

DebrisBurst DropsOfFire() {
    // The kind stays Fire, so the drops are seen by their trails, but without a light for each.
    return {.count = 10, .speed = 100, .speedSpread = 50, .life = 0.75f, .lifeSpread = 0.5f, .isLit = false};
}

// For each thing that the player may want more or less of.
float AmountFactor() {
    return FightOptions().DebrisFactor();
}

// The player's own drops would fly right before the eye and hide the fight.
bool IsOnPlayer(Vector3 place) {
    const Character* player = Player();
    // Without a player there is no view to protect, so nothing is held back.
    if (!player) return false;
    // The bounds are widened by this much on both sides: with an upper bound of 16, a place at
    // 17.9 still counts as on the player and one at 18.1 does not. Being outside on a single axis
    // is enough to be off.
    constexpr float skin = 2;
    for (int axis = 0; axis < 3; ++axis)
        if (place[axis] < player->absBoundsMin[axis] - skin || place[axis] > player->absBoundsMax[axis] + skin)
            return false;
    return true;
}

// A few drops in any direction near the given one. No two are alike, or they would fly as a string of beads.
void AddDrops(ParticleLayer& particles, Vector3 position, Vector3 direction, float count, float spread, float lift) {
    // Counting against a float rounds a fraction up: 2.5 gives three drops, and 0 gives none.
    for (int i = 0; static_cast<float>(i) < count; ++i) {
        Vector3 way = direction;
        for (int axis = 0; axis < 3; ++axis)
            way[axis] += PictureRandom().RandomSpread(spread);
        Vector3 velocity = Normalized(way) * (20 + PictureRandom().RandomScaled(150));
        // The lift comes on top of the chosen speed, as it is added after normalizing.
        velocity.z += PictureRandom().RandomScaled(lift);
        particles.AddDrop(position, velocity, 0.2f + PictureRandom().RandomScaled(0.35f));
    }
}

// What an explosion throws about.
struct BlastRow {
    float scale = 1;   // how much of its strength adds to its reach
    int32_t sound = 0; // 0: none
    DebrisBurst debris{};
    int32_t moreDebris = 0; // at random
};

// The rows are static, so the reference stays valid after the call. They are shared and constant;
// a caller that wants to vary the debris has to copy it first.
const BlastRow& RowOf(Blast kind) {
    constexpr int32_t boom = ThingSound::Explosion, smallBoom = ThingSound::SmallExplosion;
    static constexpr BlastRow big{
        .scale = 2,
        .sound = boom,
        .debris = {.count = 20, .speed = 500, .speedSpread = 300, .life = 1.5f, .lifeSpread = 2.5f}};
    static constexpr BlastRow rocket{
        .scale = 1.6f,
        .sound = boom,
        .debris = {.count = 10, .speed = 200, .speedSpread = 100, .life = 1.5f, .lifeSpread = 1.5f},
        .moreDebris = 10};
    static constexpr BlastRow small{
        .scale = 0.4f,
        .sound = smallBoom,
        .debris = {.count = 10, .speed = 200, .speedSpread = 100, .life = 1, .lifeSpread = 1}};
    static constexpr BlastRow flash{.scale = 2};
    static constexpr BlastRow grenade{
        .scale = 0.75f,
        .sound = smallBoom,
        .debris = {.count = 10, .speed = 200, .speedSpread = 100, .life = 1.5f, .lifeSpread = 1.5f},
        .moreDebris = 10};
    switch (kind) {
    case Blast::Big: return big;
    case Blast::Rocket: return rocket;
    case Blast::Small: return small;
    case Blast::Grenade: return grenade;
    // Flash has neither a sound nor debris of its own in its row. It leaves the switch so that the
    // function also has a result for a value that isn't listed.
    case Blast::Flash: break;
    }
    return flash;
}

} // namespace

void EffectsManager::HandleEvent(const EffectEvent& event) {
    // The overload is chosen at compile time for every type the event can hold, so a new type of
    // event needs its own Show before this builds.
    std::visit([this](const auto& effect) { Show(effect); }, event);
}

// --- Shots

void EffectsManager::Show(const Effect::Tracer& tracer) {
    tracers.Spawn(tracer);
}

void EffectsManager::Show(const Effect::Bubbles& bubbles) {
    particles.SpawnBubbles(bubbles.start, bubbles.end);
}

void EffectsManager::Show(const Effect::Impact& impact) {
    // Other impacts raise dust but knock no chips off the wall.
    if (impact.isBullet) debris.Throw(ChipsOfWall(), impact.position, impact.normal);
    particles.SpawnDust(impact);
}

void EffectsManager::Show(const Effect::Ricochet& ricochet) {
    debris.Throw(SparksOfRicochet(), ricochet.position, ricochet.direction);
    lights.AddFadingLight(ricochet.position, FireColour, 20, 2);
}

void EffectsManager::Show(const Effect::Sparks& sparks) {
    debris.Throw(sparks.isWood ? Splinters() : SparksOfMetal(4 + PictureRandom().RandomInt(4)), sparks.position,
                 sparks.direction);
}

void EffectsManager::Show(const Effect::Blood& blood) {
    // The mist is not scaled by the factor, so without this check it would still appear when the
    // player wants no blood.
    if (IsOnPlayer(blood.position) || AmountFactor() == 0) return;
    particles.SpawnBloodMist(blood.position, blood.direction);
    // The product may be a fraction, and AddDrops rounds it up: 4 drops at a factor of 0.3 make
    // 1.2 and so two drops.
    AddDrops(particles, blood.position, blood.direction, blood.drops * AmountFactor(), 0.4f, 60);
}

void EffectsManager::Show(const Effect::Jolt& jolt) {
    // The third value passed on is the horizontal cross product of offset and way, which tells how
    // far to one side of the centre the hit goes. For a way of (0, 1, 0), a place 10 units along x
    // gives 10, one at -10 gives -10, and a hit straight through the centre gives 0.
    const Vector3 beside = jolt.place - jolt.who.position;
    jolts.Add(jolt.who, jolt.way, beside.x * jolt.way.y - beside.y * jolt.way.x, jolt.damage, Level().levelTime);
}

void EffectsManager::Show(const Effect::Mark& mark) {
    switch (mark.kind) {
    case MarkOf::Blood: return marks.AddMark(MarkSet::Blood, mark.position, mark.normal, mark.width);
    case MarkOf::Bullet: return marks.AddMark(MarkSet::BulletMarks, mark.position, mark.normal, mark.width);
    case MarkOf::Water: return marks.AddRipple(mark.position, mark.normal, mark.width);
    case MarkOf::BloodPool: return marks.AddPool(mark.position, mark.normal, mark.width, mark.grownWidth);
    }
}

// --- Explosions, fire and smoke

void EffectsManager::Show(const Effect::Explosion& explosion) {
    constexpr float leastReach = 40, mostReach = 260, lightTime = 1, soundDistance = 450;
    const BlastRow& row = RowOf(explosion.kind);
    // A Big explosion of strength 100 reaches 40 + 200 = 240; at 120 it would be 280 and is held
    // at 260. A Grenade of strength 100 reaches 115.
    const float reach = std::min(leastReach + explosion.strength * row.scale, mostReach);
    // A copy, because the count is changed below and the row serves later explosions too.
    DebrisBurst burst = row.debris;
    burst.count += PictureRandom().RandomInt(row.moreDebris);
    debris.Throw(burst, explosion.position, explosion.direction);
    // Chips fly from every kind of explosion, even Flash, and grow with the reach. A reach of 115
    // asks for 14 of each kind with a size of about 5.2. The greatest reach asks for 32 of each,
    // so one explosion takes at most 64 of the debris layer's 256 places for them.
    for (const auto kind : {DebrisBurst::Kind::Wood, DebrisBurst::Kind::Stone})
        debris.Throw({.kind = kind,
                      .spread = 1,
                      .count = static_cast<int32_t>(reach / 8),
                      .speed = reach,
                      .speedSpread = reach * 2,
                      .life = 1,
                      .lifeSpread = 2,
                      .size = reach / 22,
                      .isLit = false},
                     explosion.position, explosion.direction);
    particles.SpawnBlast(explosion.position, reach);
    lights.AddFadingLight(explosion.position, FireColour * 2, reach * 3, lightTime);
    if (row.sound > 0) Sound().PlayAt(row.sound, explosion.position, {.distance = soundDistance});
}

void EffectsManager::Show(const Effect::BloodSpray& spray) {
    // A factor of 0 makes the count 0, so no separate check is needed. The high lift lets the
    // drops rise in an arc.
    AddDrops(particles, spray.position, spray.direction, spray.drops * AmountFactor(), 0.5f, 240);
}

void EffectsManager::Show(const Effect::SparkSpray& spray) {
    constexpr int32_t most = 8192; // the number comes from the map
    debris.Throw(SparksOfMetal(std::min(spray.count, most)), spray.position, spray.direction);
}

void EffectsManager::Show(const Effect::FireSpray& spray) {
    // Thrown straight up, against the gravity that the debris layer applies along z.
    debris.Throw(DropsOfFire(), spray.position, {0, 0, 1});
}

void EffectsManager::Show(const Effect::Flame& flame) {
    particles.SpawnBurning(flame);
}

void EffectsManager::Show(const Effect::Wisp& wisp) {
    particles.SpawnWisp(wisp);
}

void EffectsManager::Show(const Effect::RisingSmoke& smoke) {
    particles.SpawnSmoke(smoke);
}

void EffectsManager::Show(const Effect::DriftingSmoke& smoke) {
    particles.SpawnSmoke(smoke);
}

// --- Places of the level, and the view

void EffectsManager::Show(const Effect::Rain& falling) {
    rain.Spawn(falling);
}

void EffectsManager::Show(const Effect::LampGlow& glow) {
    lampGlows.Register(glow);
}

void EffectsManager::Show(const Effect::ViewCut&) {
    // What was flying belongs to the old view. Marks, rain and lamp glows are bound to the level
    // and stay.
    ResetTransient();
}

void EffectsManager::Show(const Effect::Zoom& zoom) {
    // This one changes the main view itself and leaves nothing in a layer.
    Renderer().mainView.SetFieldOfView(zoom.fieldOfView);
}
