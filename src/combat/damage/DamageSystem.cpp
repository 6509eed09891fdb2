/*
 * Defines a group of DamageSystem methods that do nothing but hand their own names to Unbuilt.
 * Their parameters have no names because the bodies don't read them, so no target is hurt, marked
 * or killed here. The three that return bool pass on what Unbuilt<bool> yields, whatever the
 * arguments were.
 */
#include "combat/damage/DamageSystem.h"

#include "foundation/Unbuilt.h"

void DamageSystem::ApplyDamage(Entity&, const Hit&) {
    Unbuilt("DamageSystem::ApplyDamage");
}

void DamageSystem::ApplyHitPartDamage(Entity&, const Hit&) {
    Unbuilt("DamageSystem::ApplyHitPartDamage");
}

void DamageSystem::RadiusDamage(Entity&, Entity*, float, Entity*, float, DamageCause) {
    Unbuilt("DamageSystem::RadiusDamage");
}

void DamageSystem::RadiusAfflictionDamage(Entity&, Entity*, float, Entity*, float) {
    Unbuilt("DamageSystem::RadiusAfflictionDamage");
}

bool DamageSystem::CanDamage(Entity&, Entity&) {
    // The type has to be named: a template can't deduce its return type from the string argument.
    return Unbuilt<bool>("DamageSystem::CanDamage");
}

void DamageSystem::HandleKill(Entity&, const Hit&) {
    Unbuilt("DamageSystem::HandleKill");
}

void DamageSystem::NotifyHurtNpc(Entity&, Entity*, float) {
    Unbuilt("DamageSystem::NotifyHurtNpc");
}

void DamageSystem::FireHealthTrigger(Entity&, std::string_view) {
    Unbuilt("DamageSystem::FireHealthTrigger");
}

void DamageSystem::SpawnHitEffect(Entity&, int32_t, Vector3, Vector3, int32_t) {
    Unbuilt("DamageSystem::SpawnHitEffect");
}

bool DamageSystem::PlaceDecal(int32_t, int32_t, int32_t, Entity*, Vector3, Vector3) {
    return Unbuilt<bool>("DamageSystem::PlaceDecal");
}

bool DamageSystem::PlaceDecalOnEntity(int32_t, int32_t, int32_t, Entity*, Vector3, Vector3) {
    return Unbuilt<bool>("DamageSystem::PlaceDecalOnEntity");
}

void DamageSystem::PlaceCorpseDecal(Entity&) {
    Unbuilt("DamageSystem::PlaceCorpseDecal");
}
