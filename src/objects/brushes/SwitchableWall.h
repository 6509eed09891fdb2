#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

namespace SwitchableWallOption {
inline constexpr int32_t Switchable = 1;
inline constexpr int32_t AgainAndAgain = 2;
inline constexpr int32_t StartsSolid = 4;
inline constexpr int32_t LetsShotsThrough = 32;
} // namespace SwitchableWallOption

// A wall that a use makes appear or vanish. Whoever stands in it then dies.
class SwitchableWall : public Entity {
public:
    static constexpr int32_t Kind = Kinds::SwitchableWall;

    SwitchableWall(const MapKeys& keys);
    void Use(Entity* other, Entity* activator) override;

    void ListSaved(SavedFields& saved) override;
};
