/*
 * Puts off a use of targets. Arm copies from the firing entity what the use needs and schedules
 * Think, which carries it out once and then frees this helper.
 */
#include "world/DelayedUse.h"

#include "entities/SavedFields.h"
#include "world/EntityWorld.h"

namespace {

constexpr std::string_view FilmCast = "film_cast";

} // namespace

DelayedUse::DelayedUse() {
    kindId = Kind;
}

// The delay itself isn't copied, as UseTargets would put off a user with a delay once more.
void DelayedUse::Arm(const Entity& fired, Entity* activator) {
    firedBy = activator;
    message = fired.message;
    labels.target = fired.labels.target;
    labels.removed = fired.labels.removed;
    interaction.flags = fired.interaction.flags;
    // The actors of a film leave a little before it begins.
    bool clearsStage = labels.removed == FilmCast;
    // A film_cast delay of 2 thus becomes 1.45.
    ScheduleThink<&DelayedUse::Think>(clearsStage ? fired.delay - 0.55f : fired.delay);
}

void DelayedUse::Think() {
    World().UseTargets(*this, firedBy);
    World().Free(*this);
}

void DelayedUse::ListSaved(SavedFields& saved) {
    saved.Record(Kind, firedBy, interaction.flags, think, thinkDueTime, message, labels.removed, labels.target);
}
