/*
 * Plays one-shot sounds from the place of a short-lived entity that frees itself afterwards. Where
 * a marker has its own Think, that first think comes after the marker has been placed; it starts
 * the sound and books the release as the next think. The explosion marker goes the other way
 * round: its constructor starts the sound, and the marker is placed afterwards.
 */
#include "objects/attached/SoundMarkers.h"

#include "audio/SoundEventCatalogue.h"
#include "audio/SoundSystem.h"
#include "entities/GameState.h"
#include "world/collision/CollisionWorld.h"
#include "world/map/MapFormat.h"

#include <array>

static constexpr float MarkerDistance = 55;

static void PutAt(Entity& marker, Vector3 place) {
    marker.position = place;
    Collision().LinkEntity(marker);
}

// The seconds count from the start of the sound, not from the creation of the marker.
static void SoundAndGo(Entity& marker, int32_t entry, int32_t channel, float secondsLeft) {
    Sound().StartSoundAtEntity(SoundEventCatalogue::Entry(entry), &marker, channel, MarkerDistance);
    marker.ScheduleThink(ThinkId::FreeSelf, secondsLeft);
}

RuntimeEntity277::RuntimeEntity277() {
    ScheduleThink(ThinkId::FreeSelf, StepSeconds);
}

RuntimeEntity278::RuntimeEntity278() {
    ScheduleThink(ThinkId::RuntimeEntity278Think, 0.1f);
}

void RuntimeEntity278::Start(Vector3 place) {
    PutAt(*this, place);
}

void RuntimeEntity278::Think() {
    SoundAndGo(*this, 1572, 2, 2);
}

RuntimeEntity279::RuntimeEntity279() {
    constexpr float explosionDistance = 450;
    ScheduleThink(ThinkId::FreeSelf, 5);
    Sound().StartSoundAtEntity(SoundEventCatalogue::Entry(1383), this, 2, explosionDistance);
}

void RuntimeEntity279::PlaceAt(Vector3 place) {
    PutAt(*this, place); // the sound follows
}

RuntimeEntity282::RuntimeEntity282() {
    ScheduleThink(ThinkId::RuntimeEntity282Think, 0.1f);
}

void RuntimeEntity282::Start(Vector3 place) {
    PutAt(*this, place);
}

void RuntimeEntity282::Think() {
    SoundAndGo(*this, 1377, 2, 1);
}

// Nothing is booked before this call. A delay of 3 gives a think after 0.3 s.
void RuntimeEntity286::Start(Vector3 place, int32_t surface, int32_t variant, float delaySteps) {
    pieceSurfaceFlags = surface;
    soundVariant = variant;
    ScheduleThink(ThinkId::RuntimeEntity286Think, 0.1f * delaySteps);
    PutAt(*this, place);
}

void RuntimeEntity286::Think() {
    // Two sounds for each: the first impact and the second. Whatever isn't here sounds like stone.
    constexpr int32_t firstEntry = 1302;
    // The order matters when several flags are set, since the loop ends at the first match; row 0
    // is left for stone. Metal has index 2, so row 3: entry 1302 + 6 = 1308 for variant 1, and
    // 1309 for any other variant.
    constexpr std::array materials{SurfaceFlag::Cloth,      SurfaceFlag::Soil,  SurfaceFlag::Metal, SurfaceFlag::Grate,
                                   SurfaceFlag::SheetMetal, SurfaceFlag::Glass, SurfaceFlag::Wood};
    int32_t row = 0;
    for (size_t i = 0; i < materials.size() && row == 0; ++i)
        if (pieceSurfaceFlags & materials[i]) row = static_cast<int32_t>(i) + 1;
    SoundAndGo(*this, firstEntry + 2 * row + (soundVariant == 1 ? 0 : 1), 18, 2);
}
