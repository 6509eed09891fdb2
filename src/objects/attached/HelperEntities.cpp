#include "objects/attached/HelperEntities.h"

#include "entities/EntityWorld.h"
#include "game/Services.h"

void EntityKind245::Start(Entity* owner, Vector3 point) {
    constexpr float Lifetime = 3;
    ownerEntity = owner;
    position = point;
    effectRadius = 0;
    ScheduleThink(ThinkId::EntityKind245Think, Lifetime);
}

void EntityKind245::Release() {
    EntityWorld& world = World();
    for (int32_t slot = 1; slot < world.GetEntityCount(); ++slot)
        if (Entity* entity = world.GetEntity(slot); entity && entity->walkTarget == this) entity->walkTarget = nullptr;
    world.Free(*this);
}
