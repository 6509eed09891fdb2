/*
 * Puts down entities that play one sound where they stand and then free themselves. The explosion
 * sounds as soon as it is placed, and its five seconds count from construction; the others sound
 * in a scheduled think, which then plans their end.
 */
#include "world/sound/SoundMarkers.h"

#include "assets/map/MapFormat.h"
#include "assets/sounds/ThingSounds.h"
#include "world/collision/CollisionWorld.h"
#include "world/sound/SoundSystem.h"

#include <array>

static void PutAt(Entity& marker, Vector3 place) {
    marker.position = place;
    Collision().LinkEntity(marker);
}

static void SoundAndGo(Entity& marker, int32_t entry, float secondsLeft) {
    Sound().Play(entry, &marker);
    marker.ScheduleThink<&Entity::FreeSelf>(secondsLeft);
}

BreakSound::BreakSound() {
    // Start has to place it within this tenth of a second, before the think plays the sound.
    ScheduleThink<&BreakSound::Think>(0.1f);
}

void BreakSound::Start(Vector3 place) {
    PutAt(*this, place);
}

void BreakSound::Think() {
    SoundAndGo(*this, ThingSound::Break, 2);
}

ExplosionSound::ExplosionSound() {
    ScheduleThink<&Entity::FreeSelf>(5);
}

void ExplosionSound::PlaceAt(Vector3 place) {
    constexpr float explosionDistance = 450;
    PutAt(*this, place);
    Sound().Play(ThingSound::Explosion, this, {.distance = explosionDistance});
}

UnlockSound::UnlockSound() {
    ScheduleThink<&UnlockSound::Think>(0.1f);
}

void UnlockSound::Start(Vector3 place) {
    PutAt(*this, place);
}

void UnlockSound::Think() {
    SoundAndGo(*this, ThingSound::Unlocked, 1);
}

void BodyFallSound::Start(Vector3 place, int32_t surface, int32_t variant, float tenthsOfSecond) {
    surfaceBelow = surface;
    soundVariant = variant;
    ScheduleThink<&BodyFallSound::Think>(0.1f * tenthsOfSecond);
    PutAt(*this, place);
}

void BodyFallSound::Think() {
    // Two sounds for each: the first impact and the second. Whatever isn't here sounds like stone.
    constexpr int32_t firstEntry = 1302;
    // The order fixes the entry numbers, and the first match wins on a surface with several flags.
    constexpr std::array materials{SurfaceFlag::Cloth,      SurfaceFlag::Soil,  SurfaceFlag::Metal, SurfaceFlag::Grate,
                                   SurfaceFlag::SheetMetal, SurfaceFlag::Glass, SurfaceFlag::Wood};
    int32_t row = 0;
    for (size_t i = 0; i < materials.size() && row == 0; ++i)
        if (surfaceBelow & materials[i]) row = static_cast<int32_t>(i) + 1;
    // Wood is row 7, so variant 1 plays 1302 + 14 = 1316 and any other variant 1317. Without a
    // match row 0 gives 1302 or 1303.
    SoundAndGo(*this, firstEntry + 2 * row + (soundVariant == 1 ? 0 : 1), 2);
}
