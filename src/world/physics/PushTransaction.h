#pragma once

#include "foundation/Vector.h"

#include <cstdint>
#include <vector>

class Entity;

// The moves that one team of pushers makes in a step: all of them hold or none does. Whatever is moved in between is
// moved here, so that it can be put back exactly as it was.
class PushTransaction {
public:
    PushTransaction();

    void Begin() { records.clear(); }
    void MovePusher(Entity& pusher, Vector3 move, Vector3 turn);
    // Shifts what the pusher carries or shoves.
    void Carry(Entity& entity, Vector3 displacement, Entity& pusher);
    // Puts back what was moved last of this entity and forgets it.
    void TakeBack(Entity& entity);
    void RollBack();
    // The moves hold: now their triggers count, and pushers touch the players they carry.
    void Commit();

private:
    // An entity before it was moved.
    struct PushedEntityRecord {
        Entity* entity;
        Entity* pusher; // none for a pusher itself
        Vector3 origin, angles;
        Entity* standingOn;
        int32_t standingOnLinkCount;
        int32_t linkCount;
    };

    void Record(Entity& entity, Entity* pusher);
    static void Restore(const PushedEntityRecord& record);

    std::vector<PushedEntityRecord> records;
};
