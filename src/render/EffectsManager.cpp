/*
 * Each method hands its own qualified name to Unbuilt and does nothing else. The parameters have
 * no names because no body reads them, and levelState is not touched here.
 */
#include "render/EffectsManager.h"

#include "foundation/Unbuilt.h"

void EffectsManager::ResetTransient() {
    Unbuilt("EffectsManager::ResetTransient");
}
void EffectsManager::BeginTick() {
    Unbuilt("EffectsManager::BeginTick");
}
void EffectsManager::Update(Entity&, float) {
    Unbuilt("EffectsManager::Update");
}
void EffectsManager::BuildMeshes() {
    Unbuilt("EffectsManager::BuildMeshes");
}
void EffectsManager::HandleEvent(const EffectEvent&) {
    Unbuilt("EffectsManager::HandleEvent");
}
void EffectsManager::SpawnEntityEffects(Entity&) {
    Unbuilt("EffectsManager::SpawnEntityEffects");
}
