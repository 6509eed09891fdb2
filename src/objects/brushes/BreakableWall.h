#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

namespace BreakableWallOption {
inline constexpr int32_t AppearsWhenUsed = 1;
inline constexpr int32_t LetsShotsThrough = 8;
inline constexpr int32_t WithstandsOthers = 16; // only the player breaks it, and no stray shot of anybody else
} // namespace BreakableWallOption

// A part of the map that breaks: shot, used, or run into by somebody on fire. It may appear only when it is used.
class BreakableWall : public Entity {
public:
    static constexpr int32_t Kind = Kinds::BreakableWall;

    BreakableWall(const MapKeys& keys);

    void Touch(Entity* other, const Contact& contact) override;
    void Use(Entity* other, Entity* activator) override;
    void Die(const Hit& hit) override;

    void Save(SaveRecordGroup& group) override;
    void Load(const SaveRecordGroup& group) override;

private:
    void Appear();
    void Break(Entity* inflictor, Entity* attacker);
    void BecomeSolid();
    void ThrowRubble();

    int32_t rubble = 0; // which set of pieces
    float rubbleSpeed = 0;
};
