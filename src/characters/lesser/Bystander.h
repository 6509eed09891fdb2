/*
 * Declares a peaceful Actor whose frame and move-end actions steer it between idling, talking and
 * ducking, while hits reach it through Pain and Die.
 */
#pragma once

#include "characters/base/Actor.h"
#include "entities/Kinds.h"

class MoveTable;

// Bystanders. They talk, get frightened and never fight: when others do, they duck.
class Bystander : public Actor {
public:
    static constexpr int32_t Kind = Kinds::Bystander;

    Bystander(int32_t kind, const MapKeys& keys);

    // IsDangerNear asks this too, so a bystander's own enemy doesn't count as a fight.
    bool CanFight() const override { return false; }
    void PickIdleMove() override;
    void ChooseTurn(Entity* other, bool toward) override;
    void RunBurning() override;
    void SayAlertLine(Character* other) override;

    void RunFrameAction() override;
    void RunMoveEndAction() override;

    void Pain(const Hit& hit) override;
    void Die(const Hit& hit) override;

private:
    void ForgiveWeapon();
    void TakeFright();

    static const MoveTable Moves;
};
