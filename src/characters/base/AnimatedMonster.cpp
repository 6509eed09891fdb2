/*
 * Each method does no work of its own and just passes its name to Unbuilt.
 */
#include "characters/base/AnimatedMonster.h"

#include "foundation/Unbuilt.h"

void AnimatedMonster::DropItemAndFireDeathTargets() {
    Unbuilt("AnimatedMonster::DropItemAndFireDeathTargets");
}

void AnimatedMonster::UpdateDamageSkin(int32_t, int32_t, float) {
    Unbuilt("AnimatedMonster::UpdateDamageSkin");
}
