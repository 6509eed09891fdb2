#include "characters/markers/PlacesToGo.h"

#include "entities/Character.h"
#include "world/EntitySearch.h"

// Also of one that comes out of a save.
PlaceAside::PlaceAside() {
    constexpr float lifetime = 3;
    kindId = Kind;
    ScheduleThink<&PlaceAside::Think>(lifetime);
}

void PlaceAside::Start(Entity* owner, Vector3 point) {
    ownerEntity = owner;
    position = point;
}

void PlaceAside::Release() {
    for (Entity* entity : ActiveEntities())
        if (Character* character = entity->AsCharacter(); character && character->walkTarget == this)
            character->walkTarget = nullptr;
    FreeSelf();
}

Outlook::Outlook() {
    constexpr float lifetime = 5;
    kindId = Kind;
    stateFlags = StateFlag::DrawsRunners;
    ScheduleThink<&Entity::FreeSelf>(lifetime);
}

HomeMarker::HomeMarker() {
    kindId = Kind;
    worldFlags = WorldFlag::Hidden;
}

void HomeMarker::AttachTo(Character& character) {
    position = character.position;
    boundsMin = character.boundsMin;
    boundsMax = character.boundsMax;
    ownerEntity = &character;
}
