#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

struct PropMotion;

namespace PropOption {
inline constexpr int32_t StandsStill = 2; // hanging signs
inline constexpr int32_t SecondLook = 4;  // swaying bars and vending machines
inline constexpr int32_t ThirdLook = 8;
} // namespace PropOption

// The scenery of the levels: whatever only stands there or plays an animation, by itself or when it is used. What the
// kinds differ in stands in PropTable.cpp.
class Prop : public Entity {
public:
    Prop(int32_t kind, const MapKeys& keys);

    void Use(Entity* other, Entity* activator) override;
    void Think();

    void OnFreed() override;
    void ListSaved(SavedFields& saved) override;
    void Load(const SaveRecordGroup& group) override;

private:
    void SetUpModels(int32_t slotCount);
    void SetUpMotion();
    // A second body that shares its animation.
    void CreatePart(int32_t partKind);
    void ShowFrame(int32_t number);
    void EmptyDroppedSlots();
    // False when the animation is over.
    bool PassLastFrame();

    const PropMotion* motion = nullptr; // none for one that only stands there
    EntityRef part;
    int32_t thinksLeft = 40; // of one that fades
};

// A large translucent sheet that turns for ever and carries an unseen part around with it.
class LightBeam : public Entity {
public:
    static constexpr int32_t Kind = Kinds::LightBeam;

    LightBeam(const MapKeys& keys);
    void Think();

    void OnFreed() override;
    void ListSaved(SavedFields& saved) override;

private:
    EntityRef part;
    float partDistance = 0;
};
