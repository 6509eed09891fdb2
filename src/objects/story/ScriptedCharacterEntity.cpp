/*
 * Every method passes its own qualified name to Unbuilt and does nothing else. The parameters stay
 * unnamed because no body reads them, and a renamed method needs its string changed by hand.
 */
#include "objects/story/ScriptedCharacterEntity.h"

#include "foundation/Unbuilt.h"

void ScriptedCharacterEntity::UpdateHudVisibility() {
    Unbuilt("ScriptedCharacterEntity::UpdateHudVisibility");
}

void ScriptedCharacterEntity::CommandA(Entity&) {
    Unbuilt("ScriptedCharacterEntity::CommandA");
}

void ScriptedCharacterEntity::CommandB(Entity&) {
    Unbuilt("ScriptedCharacterEntity::CommandB");
}

void ScriptedCharacterEntity::CommandC(Entity&, int32_t, bool) {
    Unbuilt("ScriptedCharacterEntity::CommandC");
}

void ScriptedCharacterEntity::CommandD(Entity&) {
    Unbuilt("ScriptedCharacterEntity::CommandD");
}

void ScriptedCharacterEntity::CommandE(Entity&, bool) {
    Unbuilt("ScriptedCharacterEntity::CommandE");
}
