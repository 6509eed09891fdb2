#include "render/lights/DynamicLightLayer.h"

#include "entities/Entity.h"

static constexpr size_t PointLightLimit = 256, SpotlightLimit = 64;

void DynamicLightLayer::AddEntityLight(const Entity& entity, Vector3 colour, float radius) {
    if (entityLights.size() == PointLightLimit) return;
    AddEntityLightFromEffect(entity.position, entity.renderSnapshot.origin, colour, radius);
    entityLights.back().carrier = &entity;
}

void DynamicLightLayer::AddEntityLightFromEffect(Vector3 position, Vector3 previousPosition, Vector3 colour,
                                                 float radius) {
    if (entityLights.size() < PointLightLimit) entityLights.push_back({position, previousPosition, colour, radius});
}

void DynamicLightLayer::AddSpotlight(const Entity& carrier) {
    if (spotlights.size() == SpotlightLimit) return;
    const EntityRenderSnapshot& before = carrier.renderSnapshot;
    spotlights.push_back(
        {carrier.isPlayer, carrier.position, before.origin, carrier.eulerAngles, before.angles, &carrier});
}

void DynamicLightLayer::AddPointLight(Vector3 position, Vector3 colour, float radius, float lifetime) {
    if (pointLights.size() < PointLightLimit)
        pointLights.push_back({position, position, colour, radius, nullptr, radius, lifetime, lifetime});
}

void DynamicLightLayer::BeginTick() {
    entityLights.clear();
    spotlights.clear();
}

void DynamicLightLayer::Update(float seconds) {
    for (DynamicLight& light : pointLights) {
        light.timeLeft -= seconds;
        light.radius = light.startRadius * light.timeLeft / light.lifetime;
    }
    std::erase_if(pointLights, [](const DynamicLight& light) { return light.timeLeft <= 0; });
}

void DynamicLightLayer::Clear() {
    BeginTick();
    pointLights.clear();
}
