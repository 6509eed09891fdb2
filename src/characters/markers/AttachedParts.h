#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

// Where a character stood at the start; it walks back there when nothing keeps it.
class HomeMarker : public Entity {
public:
    static constexpr int32_t Kind = Kinds::HomeMarker;

    HomeMarker();
    void AttachTo(Character& character);
};

// A second body of a prop that is drawn otherwise than the first, mostly translucent, or what is left of a broken one.
// Its prop moves and animates it.
class AttachedPart : public Entity {
public:
    explicit AttachedPart(int32_t kind);
    void PlaceAt(Entity& owner, float ahead = 0);
};
