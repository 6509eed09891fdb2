#pragma once

#include "entities/Kinds.h"
#include "objects/movers/Mover.h"

#include <optional>

namespace SwitchOption {
inline constexpr int32_t AnyContact = 1; // also reacts to the player without the use key
} // namespace SwitchOption

namespace SwitchSound {
inline constexpr int32_t Click = 0, Silent = 1, Lever = 3, Heavy = 4, Electric = 5, Wooden = 6, Soft = 7, Valve = 8;
} // namespace SwitchSound

// A switch: pressed, it slides into the wall, fires its targets, waits and comes out again. One that shares its second
// label with a lift rides along with it.
class WallSwitch : public Mover {
public:
    static constexpr int32_t Kind = Kinds::WallSwitch;

    WallSwitch(const MapKeys& keys);

    void Touch(Entity* other, const Contact& contact) override;
    void Use(Entity* other, Entity* activator) override;
    void Die(const Hit& hit) override;
    void Blocked(Entity* other) override;
    void ReturnThink();
    void MoveFinished() override;
    void BringAlong() override;
    // It keeps the height at which it stood above its lift.
    void MeasureHeightAbove(const Mover& lift);
    void RideOn(const Mover& lift);
    // Until it comes out again, if ever, nobody can press it.
    bool IsPressed() const { return movePlan.state == MoverState::GoingOut || movePlan.state == MoverState::FarEnd; }
    bool WasUsedBy(const Entity& user, float since) const override { return firedBy == &user && pressedTime >= since; }
    // Nothing is left that it would set going; a machine may have got all it needed.
    bool IsDone() const;

    void ListSaved(SavedFields& saved) override;

private:
    void SelectSounds(int32_t soundSet);
    bool Refuses(const Entity* activator) const;
    void Fire();
    void AtFarEnd();
    float HeightOn(const Entity& lift) const;

    std::optional<int32_t> rideHeight; // none before its lift has come to its first place
    float pressedTime = 0;
};
