/*
 * Calls here end in Unbuilt with their own name, except that detaching an entity does so only when
 * its nearLightCount is not zero; an entity that no light counts as near passes through with
 * nothing changed.
 */
#include "render/lights/Lighting.h"

#include "entities/Entity.h"
#include "foundation/Unbuilt.h"

void Lighting::ClearTableLights(LightStyleTable&) {
    Unbuilt("Lighting::ClearTableLights");
}
void Lighting::Animate(float) {
    Unbuilt("Lighting::Animate");
}
void Lighting::AssignEntityLights(Entity&) {
    Unbuilt("Lighting::AssignEntityLights");
}
void Lighting::DetachEntityLights(Entity& entity) {
    if (entity.nearLightCount != 0) Unbuilt("Lighting::DetachEntityLights");
}

void Lighting::SetStyleFromConfig(int32_t, std::string_view) {
    Unbuilt("Lighting::SetStyleFromConfig");
}

void Lighting::RegisterLightEntity(Entity&) {
    Unbuilt("Lighting::RegisterLightEntity");
}

void Lighting::CopyState(const Entity&, Entity&, Vector3) {
    Unbuilt("Lighting::CopyState");
}
