/*
 * Collects the lights of the moment in three lists. Moving lights and carried lamps last one step:
 * BeginStep empties them, and they must be added again after it. Fading lights live on until
 * Update has shrunk them away; beyond the limits, new ones are dropped.
 */
#include "render/lights/DynamicLightLayer.h"

#include "entities/Entity.h"

static constexpr size_t PointLightLimit = 256, CarriedLampLimit = 64;

void DynamicLightLayer::AddCarriedLight(const Entity& entity, Vector3 colour, float radius) {
    // Checked here as well, since a full list would refuse the light and the carrier would be set
    // on someone else's.
    if (movingLights.size() == PointLightLimit) return;
    AddMovingLight(entity.position, entity.renderSnapshot.origin, colour, radius);
    movingLights.back().carrier = &entity;
}

void DynamicLightLayer::AddMovingLight(Vector3 position, Vector3 previousPosition, Vector3 colour, float radius) {
    if (movingLights.size() < PointLightLimit) movingLights.push_back({position, previousPosition, colour, radius});
}

void DynamicLightLayer::AddCarriedLamp(const Entity& carrier) {
    if (carriedLamps.size() == CarriedLampLimit) return;
    const EntityRenderSnapshot& before = carrier.renderSnapshot;
    carriedLamps.push_back(
        {carrier.isPlayer, carrier.position, before.origin, carrier.eulerAngles, before.angles, &carrier});
}

void DynamicLightLayer::AddFadingLight(Vector3 position, Vector3 colour, float radius, float lifetime) {
    if (fadingLights.size() < PointLightLimit)
        fadingLights.push_back({position, position, colour, radius, nullptr, radius, lifetime, lifetime});
}

void DynamicLightLayer::BeginStep() {
    movingLights.clear();
    carriedLamps.clear();
}

void DynamicLightLayer::Update(float seconds) {
    for (DynamicLight& light : fadingLights) {
        light.timeLeft -= seconds;
        // Shrinks evenly from the first radius: 200 with a quarter of its time left is 50.
        light.radius = light.startRadius * light.timeLeft / light.lifetime;
    }
    std::erase_if(fadingLights, [](const DynamicLight& light) { return light.timeLeft <= 0; });
}

void DynamicLightLayer::Clear() {
    BeginStep();
    fadingLights.clear();
}
