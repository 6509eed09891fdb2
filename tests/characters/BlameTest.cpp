/*
 * Checks when harm done by the player counts as a crime for those who look on, and when it costs
 * him his hired man. Street builds a fresh scene in which that man already follows him, and its
 * methods are the small acts a Deed is put together from. Each row of Deeds is played once by
 * FallsOnWhoDeservesIt, which then asks the onlooker and the hired man. Two single tests add how
 * the victim of a stray bullet takes it, and how a weapon is seen during a fight.
 */
#include "characters/quarrels/Blame.h"

#include "characters/quarrels/CharacterQuarrels.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/PlayerRecord.h"
#include "player/PlayerEntity.h"
#include "story/StoryTalk.h"
#include "support/KindLevel.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"

#include <gtest/gtest.h>
#include <ostream>

namespace {

// A townsman with a club whom the player harms, somebody who looks on, a hired man, and a robber.
struct Street {
    KindLevel level{{{.kind = Kinds::Thug, .options = {"club"}, .keys = {{"temperament", "4"}}, .origin = {0, 0, 30}},
                     {.kind = Kinds::Bystander, .origin = {0, 150, 30}},
                     {.kind = Kinds::Bruiser, .keys = {{"side", "1"}}, .origin = {-150, 150, 30}},
                     {.kind = Kinds::Scout, .keys = {{"side", "2"}}, .origin = {-400, 400, 30}},
                     {.kind = Kinds::ExplosionPoint, .keys = {{"damage", "70"}}, .origin = {-400, 0, 30}},
                     {.kind = Kinds::EffectBurst, .keys = {{"damage", "70"}}, .origin = {-400, 0, 30}}}};
    PlayerEntity& player = level.PlacePlayer({200, 0, 25}, ItemIndex::Pistol);
    Character& townsman = *level.FindCharacter(Kinds::Thug);
    Character& onlooker = *level.FindCharacter(Kinds::Bystander);
    Character& hiredMan = *level.FindCharacter(Kinds::Bruiser);
    Character& robber = *level.FindCharacter(Kinds::Scout);

    // The hired man has to follow the player before the deed happens, else his missing leader
    // would pass for a loss.
    Street() {
        StoryTalk(hiredMan, player).Join();
        Wait(0.1f);
    }

    void Wait(float seconds) { level.RunSeconds(seconds); }
    void Hurt(Character& victim, float damage = 10) {
        Damage().ApplyDamage(victim, {.inflictor = &player, .attacker = &player, .damage = damage});
    }
    void Kill(Character& victim) { Hurt(victim, 1000); }
    void BeHunted() {
        robber.enemy = &player;
        Wait(0.1f);
    }
    void BeHuntedByTownsman() {
        MakeHostile(townsman, player);
        townsman.enemy = &player;
    }
    // As a lever does that he pulls.
    void BlowUp() {
        for (const auto& [near, kind] :
             {std::pair{&townsman, Kinds::ExplosionPoint}, {&hiredMan, Kinds::EffectBurst}}) {
            Entity& charge = *level.Find(kind);
            // Both charges go off 30 units beside their victims. The player is named as the one
            // who set them off, and still gets no blame.
            charge.position = near->position + Vector3{30, 0, 0};
            charge.Use(nullptr, &player);
        }
        // Without a loss of more than 40 the blast has missed him, and the row would pass though
        // nothing had happened.
        ASSERT_LT(hiredMan.health, hiredMan.maxHealth - 40);
    }
    void PutWeaponAway() { player.Record().carried.weapon = nullptr; }
};

struct Deed {
    const char* name;
    void (*happens)(Street&);
    bool isBlamed = false; // by whoever looks on
    bool isHiredManLost = false;
};

// GoogleTest finds this function by its name and uses it to show a row in its messages.
void PrintTo(const Deed& deed, std::ostream* out) {
    *out << deed.name;
}

const Deed Deeds[] = {
    {"ShotAtATownsman", [](Street& street) { street.Hurt(street.townsman); }, true},
    {"Murder", [](Street& street) { street.Kill(street.townsman); }, true, true},
    {"MurderThatNobodySees",
     [](Street& street) {
         for (Character* witness : {&street.onlooker, &street.hiredMan}) {
             // Moving the position by hand isn't enough: LinkEntity tells the collision world of
             // the new place.
             witness->position.x = -2000; // behind the wall
             Collision().LinkEntity(*witness);
         }
         street.Kill(street.townsman);
     }},
    {"StrayBulletInAFight",
     [](Street& street) {
         street.BeHunted();
         street.Hurt(street.townsman);
     }},
    {"BulletAfterTheOneThatEndsAFight",
     [](Street& street) {
         street.BeHunted();
         street.Kill(street.robber);
         // The robber has been dead for 0.2 seconds here, which still counts as the fight. In the
         // next row it is 3 seconds, and the same kind of shot is blamed.
         street.Wait(0.2f);
         street.Kill(street.townsman);
     }},
    {"ShotLongAfterAFight",
     [](Street& street) {
         street.BeHunted();
         street.Kill(street.robber);
         street.Wait(3);
         street.Hurt(street.townsman);
     },
     true},
    {"MurderWhileTheHiredManFightsForHisLife",
     [](Street& street) {
         // With an enemy of his own he stays, though the same killing drives him away in the row
         // "Murder".
         street.hiredMan.enemy = &street.robber;
         street.Kill(street.townsman);
     },
     true},
    {"BlowsAtWhoComesWithHisClub",
     [](Street& street) {
         street.BeHuntedByTownsman();
         // The weapon alone makes the difference to the next row: killing the same attacker
         // without one is no crime, with one it is.
         street.PutWeaponAway();
         street.Kill(street.townsman);
     }},
    {"ShotAtWhoComesWithHisClub",
     [](Street& street) {
         street.BeHuntedByTownsman();
         street.Kill(street.townsman);
     },
     true, true},
    {"BlowAtTheHiredMan", [](Street& street) { street.Hurt(street.hiredMan); }},
    {"WhatTheStoryBlowsUp", [](Street& street) { street.BlowUp(); }},
};

class Blame : public testing::TestWithParam<Deed> {};

INSTANTIATE_TEST_SUITE_P(Deeds, Blame, testing::ValuesIn(Deeds), [](const auto& row) { return row.param.name; });

TEST_P(Blame, FallsOnWhoDeservesIt) {
    Street street;
    GetParam().happens(street);
    EXPECT_EQ(BlamesPlayer(street.onlooker), GetParam().isBlamed);
    EXPECT_EQ(street.hiredMan.leader == nullptr, GetParam().isHiredManLost);
    // Whoever has left him stands aside, whatever he does next.
    street.Hurt(street.onlooker);
    // Gives the hired man half a second to turn on the player for this new shot, which he mustn't
    // do even if he has left.
    street.Wait(0.5f);
    EXPECT_NE(street.hiredMan.enemy, &street.player);
}

// It was no crime, but it hurt.
TEST(StrayBullet, AngersWhomItHits) {
    Street street;
    street.BeHunted();
    street.Hurt(street.townsman);
    street.Wait(0.1f);
    EXPECT_FALSE(BlamesPlayer(street.townsman));
    EXPECT_EQ(street.townsman.enemy, &street.player);
}

// A townsman was about to fight him for it.
TEST(Weapon, IsNoOffenceWhileRobbersHuntThePlayer) {
    Street street;
    street.townsman.reaction.delay = 0;
    FightWeapon(street.townsman, street.player);
    const auto minds = [&] {
        // 200 is the distance between the two as Street places them, at x 0 and x 200.
        EvaluatePair(street.townsman, street.player, 200);
        return (Relations().FindRelation(street.townsman, street.player)->flags & RelationFlag::MadeHostile) != 0;
    };
    EXPECT_TRUE(minds());
    // The first call has set the flag, so the second must find it taken back, not merely left
    // unset.
    street.BeHunted();
    EXPECT_FALSE(minds());
}

} // namespace
