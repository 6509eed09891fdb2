/*
 * Runs the short life of flying rubble by rescheduling its own think until the count is used up.
 */
#include "combat/damage/Rubble.h"

#include "assets/ModelCache.h"
#include "combat/damage/Debris.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"

static constexpr float ThinkInterval = 0.1f;

Rubble::Rubble() {
    moveKind = MoveKind::Bounce;
    worldFlags = WorldFlag::OwnSurface;
}

void Rubble::TakeModel(std::string_view name) {
    model.entry = Models().Load(name);
    TakeModelBounds(*this);
    drawn.kind = DrawKind::Model;
}

void Rubble::LastFor(int32_t thinks, int32_t fading) {
    thinksLeft = thinks;
    fadingThinks = fading;
    ScheduleThink<&Rubble::Think>(ThinkInterval);
}

void Rubble::Think() {
    // With 10 thinks it fades and ages in nine of them and is freed in the tenth, after one
    // second. The count drops before the test, so LastFor needs at least 1.
    if (--thinksLeft == 0) return World().Free(*this);
    FadeOut(*this, thinksLeft, fadingThinks);
    Age();
    ScheduleThink<&Rubble::Think>(ThinkInterval);
}

void Rubble::Die(const Hit&) {
    World().Free(*this);
}
