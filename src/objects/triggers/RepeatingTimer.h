#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

namespace TimerOption {
inline constexpr int32_t RunsAtOnce = 1;
} // namespace TimerOption

// Fires its targets again and again, until a use stops it.
class RepeatingTimer : public Entity {
public:
    static constexpr int32_t Kind = Kinds::RepeatingTimer;

    RepeatingTimer(const MapKeys& keys);
    void Use(Entity* other, Entity* activator) override;
    void Think();

    void ListSaved(SavedFields& saved) override;

private:
    float NextInterval() const;

    EntityRef firedBy;
    float randomExtra = 0; // seconds more or less
};
