/*
 * Goes through the characters and sends to cover those whom the source can see and harm. For the
 * player, reach plays no part; for other sources it limits the distance, so the default of 0 warns
 * nobody away from the source.
 */
#include "combat/damage/DamageSystem.h"
#include "combat/shots/ShotSystem.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "foundation/Temporarily.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/navigation/NavigationGraph.h"

void WarnOfShot(Entity& source, float reach) {
    constexpr float closeBy = 64;
    Temporarily<float> raised(source.position.z, source.position.z + 4);
    Relations().ForEachParticipant([&](Character& character) {
        if (!character.IsAlive() || &character == &source) return;
        float distance = Distance(character.position, source.position);
        if (!source.isPlayer && distance > reach) return;
        // Whoever already makes for a place that the source cannot harm is left to it, so new
        // shots do not restart his search.
        bool isSafeSoon =
            character.hunt.takesCover && character.hunt.place && !Damage().CanDamage(*character.hunt.place, source);
        if (isSafeSoon || !Collision().Visibility().IsInVisibleSet(character.position, source.position)) return;
        // Within 64 units, being visible is enough.
        if (distance > closeBy && !Damage().CanDamage(character, source)) return;
        character.hunt.coverSearchTime = 0;
        if (NavNodeSet* nodes = Navigation().GetNodes()) nodes->lastCoverSearchTime = 0; // this search can't wait
        character.SeekCover(source);
        if (Character* shooter = source.AsCharacter()) shooter->noise.until = Level().levelTime;
    });
}
