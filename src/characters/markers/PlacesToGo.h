#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

// Points that characters walk to. Nobody sees them.

// A point that a character walks to, out of somebody's way or a mover's. It goes after three seconds.
class PlaceAside : public Entity {
public:
    static constexpr int32_t Kind = Kinds::PlaceAside;

    PlaceAside();

    void Start(Entity* owner, Vector3 point);
    void Think();
    void ListSaved(SavedFields& saved) override;
    // Frees it; whoever was on the way to it forgets it.
    void Release();

    int32_t returns = 0; // how often its walker tries to get back to where he belongs
};

// A point from which a character may see its enemy again.
class Outlook : public Entity {
public:
    static constexpr int32_t Kind = 248;

    Outlook();
    void Start(Vector3 point) { position = point; }
};

// Where a companion was told to wait.
class WaitMarker : public Entity {
public:
    static constexpr int32_t Kind = 249;

    WaitMarker() { kindId = Kind; }
    void Start(Vector3 point) { position = point; }
};

// Where a character stood at the start; it walks back there when nothing keeps it.
class HomeMarker : public Entity {
public:
    static constexpr int32_t Kind = 252;

    HomeMarker();
    void AttachTo(Character& character);
};
