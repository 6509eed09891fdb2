#pragma once

#include "entities/Character.h"

// Where a character hides while it hunts somebody whom it doesn't attack openly. It watches over the hunt: leads the
// character on to the next place, and ends it when there is nothing more to hunt or no reason to hide.
//
// A cover point is made when a fighter takes cover, a sent point when a character is sent somewhere.
class HuntMarker : public Entity {
public:
    explicit HuntMarker(int32_t kind);
    // None when the level is full; the character has no goal then.
    static HuntMarker* Create(int32_t kind, Character& character, Vector3 place);

    void Think();

    void ListSaved(SavedFields& saved) override;

private:
    bool IsHuntOver(const Character& character, const Character& hunted) const;
    bool HasRoomFor(const Character& character) const;
    // The character stands at its place. False when that ended the hunt.
    bool LookAround(Character& character, Character& hunted);
    void MoveOn(Character& character, Entity& hunted);
    void EndHunt();

    float standsSince; // at its place
};
