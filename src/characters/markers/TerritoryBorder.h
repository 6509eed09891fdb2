#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

// The boundary of a side's territory, which lies where its angle points to. It turns away whoever crosses it, if it is
// bold enough.
class TerritoryBorder : public Entity {
public:
    static constexpr int32_t Kind = Kinds::TerritoryBorder;

    TerritoryBorder(const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;

    // None for somebody who stands on nobody's ground.
    static const TerritoryBorder* Around(const Character& character);

    bool IsDefended() const { return temperament > 2; }
    bool IsFarBehind(Vector3 place) const;
    Vector3 Inward() const { return inward; }

private:
    int32_t temperament = 0;
    float depth = 0;
    Vector3 inward;
};
