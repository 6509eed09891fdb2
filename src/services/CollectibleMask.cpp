/*
 * Each method hands its own name to Unbuilt and does nothing else. The parameters have no names
 * here because none is read, and foundMask, zero at first, is not touched either. The names are
 * plain strings, so whoever renames a method must change its string as well.
 */
#include "services/CollectibleMask.h"

#include "foundation/Unbuilt.h"

void CollectibleMask::MarkFound(uint64_t) {
    Unbuilt("CollectibleMask::MarkFound");
}
void CollectibleMask::Reset() {
    Unbuilt("CollectibleMask::Reset");
}
void CollectibleMask::CheckBrushDestroyed(Entity&, Entity*) {
    Unbuilt("CollectibleMask::CheckBrushDestroyed");
}
void CollectibleMask::CheckDoor34Use(Entity&, Entity*) {
    Unbuilt("CollectibleMask::CheckDoor34Use");
}
void CollectibleMask::CheckDoor35Use(Entity&, Entity*) {
    Unbuilt("CollectibleMask::CheckDoor35Use");
}
void CollectibleMask::CheckMover33Use(Entity&, Entity*) {
    Unbuilt("CollectibleMask::CheckMover33Use");
}
void CollectibleMask::CheckKeyUnlock(Entity&, Entity&, int32_t) {
    Unbuilt("CollectibleMask::CheckKeyUnlock");
}
void CollectibleMask::CheckProp131(Entity&) {
    Unbuilt("CollectibleMask::CheckProp131");
}
void CollectibleMask::CheckTrigger184(Entity&, Entity*) {
    Unbuilt("CollectibleMask::CheckTrigger184");
}
void CollectibleMask::CheckKind183Event(Entity&) {
    Unbuilt("CollectibleMask::CheckKind183Event");
}
