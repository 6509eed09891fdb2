/*
 * Puts a thug of side 2, the player with a pistol 300 units away and one more entity, a shelter
 * unless a derived fixture names another, into one level for the tests to act on through shared
 * references.
 */
#pragma once

#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/PlayerRecord.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"
#include "world/collision/CollisionWorld.h"

#include <gtest/gtest.h>
#include <string_view>
#include <utility>
#include <vector>

// A thug of another side than the player, who stands before him with a pistol in his hand.
class ThugTest : public testing::Test {
protected:
    explicit ThugTest(std::vector<std::string_view> options = {}, const PlacedKind& other = {.kind = Kinds::Shelter})
        : level({{.kind = Kinds::Thug, .options = std::move(options), .keys = {{"side", "2"}}, .origin = {0, 0, 30}},
                 other}) {
        level.PlacePlayer({300, 0, 25}, ItemIndex::Pistol);
        player.health = 1000;
    }

    void PutAt(Vector3 place) {
        player.position = place;
        // Linked anew, so that the collision world finds him at the new place.
        Collision().LinkEntity(player);
    }

    void Kill(Entity& victim) {
        Damage().ApplyDamage(victim, {.inflictor = &player, .attacker = &player, .damage = 1000});
    }

    // Comes first, because the references below are initialised from it in this order.
    KindLevel level;
    PlayerEntity& player = level.Player();
    PlayerBelongings& carried = player.Record().carried;
    Character& thug = *level.FindCharacter(Kinds::Thug);
};
