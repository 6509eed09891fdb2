#pragma once

#include "objects/props/DraggableProp.h"

namespace CrateOption {
inline constexpr int32_t Fixed = 2;
inline constexpr int32_t OtherModel = 8;
inline constexpr int32_t Unbreakable = 0x10;
inline constexpr int32_t StaysBroken = 0x20; // in its place, instead of bursting
} // namespace CrateOption

// Small ones can be pushed around; all break into splinters, or leave the item they hold.
class Crate : public DraggableProp {
public:
    Crate(int32_t kind, const MapKeys& keys);

    void Touch(Entity* other, const Contact& contact) override;
    void Die(const Hit& hit) override;
    void BreakThink();

    void ListSaved(SavedFields& saved) override;
    void Load(const SaveRecordGroup& group) override;

private:
    void ShowModel(std::string_view fileName);
    void StandBroken();
    void BreakUp();

    int32_t thinksLeft = 21; // once it is broken up
};
