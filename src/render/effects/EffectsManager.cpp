#include "render/effects/EffectsManager.h"

#include "foundation/Unbuilt.h"

void EffectsManager::ResetTransient() {
    lights.Clear();
}
void EffectsManager::BeginTick() {
    lights.BeginTick();
}
void EffectsManager::Update(Entity&, float seconds) {
    lights.Update(seconds);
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
void EffectsManager::SpawnWeaponFlash(int32_t, Vector3) {
    Unbuilt("EffectsManager::SpawnWeaponFlash");
}
void EffectsManager::SpawnWeaponFlashAt(int32_t, Vector3) {
    Unbuilt("EffectsManager::SpawnWeaponFlashAt");
}
void EffectsManager::SpawnViewWeaponEffect(int32_t, bool, int32_t, int32_t) {
    Unbuilt("EffectsManager::SpawnViewWeaponEffect");
}

void EffectsManager::RegisterAmbientEmitter(Entity&) {
    Unbuilt("EffectsManager::RegisterAmbientEmitter");
}
void EffectsManager::SpawnMonsterFlash(Vector3) {
    Unbuilt("EffectsManager::SpawnMonsterFlash");
}
