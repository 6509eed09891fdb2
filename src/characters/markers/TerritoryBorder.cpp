/*
 * Records which border a character is inside of, and when it last touched one. Touch writes this
 * to the character's territory, and Around reads it back from there.
 */
#include "characters/markers/TerritoryBorder.h"

#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "foundation/GameMath.h"
#include "world/EntityModels.h"

TerritoryBorder::TerritoryBorder(const MapKeys& keys)
    : Entity(keys), temperament(keys.Int("temperament", 4)), depth(keys.Float("radius", 512)) {
    kindId = Kind;
    if (side == 0) side = 2;
    BecomeVolume(*this);
    inward = GameMath::AnglesToAxes(eulerAngles).forward;
}

void TerritoryBorder::Touch(Entity* other, const Contact&) {
    Character* character = other->AsCharacter();
    if (!character) return;
    character->territory.crossedAt = Level().levelTime;
    // Positive on the side that the angle points to: with inward (1, 0, 0), a character 10 beyond
    // the middle along x gives 10 and is inside.
    const bool isInside = Dot(character->position - Middle(), inward) > 0;
    const Entity* known = character->territory.border;
    // Only the time changes for somebody still outside, or still inside a border of the same side.
    if (isInside == (known != nullptr) && (!isInside || known->side == side)) return;
    character->territory.border = isInside ? this : nullptr;
    character->territory.side = side;
}

const TerritoryBorder* TerritoryBorder::Around(const Character& character) {
    return dynamic_cast<const TerritoryBorder*>(character.territory.border.Get());
}

bool TerritoryBorder::IsFarBehind(Vector3 place) const {
    return Distance(place, Middle()) > depth;
}
