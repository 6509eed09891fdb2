/*
 * Each method only passes its own qualified name to Unbuilt; its parameter goes unread.
 */
#include "render/Lighting.h"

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
