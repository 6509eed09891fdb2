#include "world/DelayedUse.h"

#include "entities/SavedFields.h"
#include "world/EntityWorld.h"

namespace {

constexpr std::string_view FilmCast = "film_cast";

} // namespace

DelayedUse::DelayedUse() {
    kindId = Kind;
}

void DelayedUse::Arm(const Entity& fired, Entity* activator) {
    firedBy = activator;
    message = fired.message;
    targetLabel = fired.targetLabel;
    removeLabel = fired.removeLabel;
    interactFlags = fired.interactFlags;
    // The actors of a film leave a little before it begins.
    bool clearsStage = removeLabel == FilmCast;
    ScheduleThink<&DelayedUse::Think>(clearsStage ? fired.delay - 0.55f : fired.delay);
}

void DelayedUse::Think() {
    World().UseTargets(*this, firedBy);
    World().Free(*this);
}

void DelayedUse::ListSaved(SavedFields& saved) {
    saved.Record(Kind, firedBy, interactFlags, think, thinkDueTime, message, removeLabel, targetLabel);
}
