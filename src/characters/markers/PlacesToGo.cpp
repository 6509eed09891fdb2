/*
 * Makes points in the level that belong to a character's movements. PlaceAside lasts three seconds
 * and, if returns is above 0, sees its owner sent back before it goes. Outlook runs out after
 * five, and HomeMarker keeps what AttachTo copied.
 */
#include "characters/markers/PlacesToGo.h"

#include "characters/decisions/NavigationGoals.h"
#include "entities/Character.h"
#include "entities/SavedFields.h"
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

void PlaceAside::Think() {
    constexpr float pause = 1;
    Character* walker = ToCharacter(ownerEntity);
    const bool comesBack = returns > 0 && walker;
    // A walker still bound for this point loses his target at 3 seconds; from 4 on ReturnToPlace
    // is tried each second until it succeeds.
    if (comesBack && walker->walk.target == this) { // he stops first
        walker->walk.target = nullptr;
        return ScheduleThink<&PlaceAside::Think>(pause);
    }
    if (comesBack && !ReturnToPlace(*walker, returns)) return ScheduleThink<&PlaceAside::Think>(pause);
    Release();
}

void PlaceAside::ListSaved(SavedFields& saved) {
    saved.Record(Kind, ownerEntity, returns, asGoal.nearEnough);
}

void PlaceAside::Release() {
    // Others than the owner may be heading here, and none may keep a pointer to a freed entity.
    for (Entity* entity : ActiveEntities())
        if (Character* character = entity->AsCharacter(); character && character->walk.target == this)
            character->walk.target = nullptr;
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
    // A copy of this moment: the marker doesn't follow when the character walks off.
    position = character.position;
    eulerAngles = character.eulerAngles;
    boundsMin = character.boundsMin;
    boundsMax = character.boundsMax;
    ownerEntity = &character;
}
