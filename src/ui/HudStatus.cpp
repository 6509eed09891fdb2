/*
 * Each method passes its own name to Unbuilt and doesn't touch the entity.
 */
#include "ui/HudStatus.h"

#include "foundation/Unbuilt.h"

void HudStatus::Update(Entity&) {
    Unbuilt("HudStatus::Update");
}
void HudStatus::CopyViewVectors(Entity&) {
    Unbuilt("HudStatus::CopyViewVectors");
}
void HudStatus::CopyLevelViewVector(Entity&) {
    Unbuilt("HudStatus::CopyLevelViewVector");
}
