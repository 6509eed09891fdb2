/*
 * Each method only passes its own name to Unbuilt, and PlaceHitParts returns the TraceResult that
 * it gets back from there.
 */
#include "world/physics/HitPartPool.h"

#include "foundation/Unbuilt.h"

void HitPartPool::CreateHitPartPool() {
    Unbuilt("HitPartPool::CreateHitPartPool");
}

TraceResult HitPartPool::PlaceHitParts(Entity&, Vector3, Vector3) {
    return Unbuilt<TraceResult>("HitPartPool::PlaceHitParts");
}

void HitPartPool::RemoveHitParts() {
    Unbuilt("HitPartPool::RemoveHitParts");
}

void HitPartPool::TickHitParts(Entity&) {
    Unbuilt("HitPartPool::TickHitParts");
}
