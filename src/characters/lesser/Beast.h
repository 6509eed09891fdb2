#pragma once

#include "characters/base/Actor.h"
#include "entities/Kinds.h"

class MoveTable;

// Beasts that bite. They watch who comes, warn and attack, and leap at what is above them.
class Beast : public Actor {
public:
    static constexpr int32_t Kind = Kinds::Beast;

    Beast(int32_t kind, const MapKeys& keys);

    bool DecideAttack() override;
    void PickIdleMove() override;
    void ChooseTurn(Entity* other, bool toward) override;
    void RunBurning() override;

    void RunFrameAction() override;
    void RunMoveEndAction() override;

    void Pain(const Hit& hit) override;
    void Die(const Hit& hit) override;

private:
    static const MoveTable Moves;

    int32_t ChooseBite(Vector3 direction, float distance) const;
    void Bite();
    void Leap();

    // At who comes near and is in its way.
    void WatchAndWarn();
    bool HasLostInterest(const Entity& other) const;
    bool HasSomethingToSay(const Character& other) const;
    void Warn(Character& other);

    void Call();
    void Growl();
    void CallOrGrowl(float silence);
    void Howl();
};
