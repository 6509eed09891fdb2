#include "story/films/Film.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"
#include "world/EntityWorld.h"

#include <gtest/gtest.h>

namespace {

// Two points: the first travels to the side, the second looks at a lamp post.
class FilmTest : public testing::Test {
protected:
    FilmTest()
        : level({{.kind = Kinds::WaitingFilm, .keys = {{"label", "film"}, {"target", "first"}}},
                 {.kind = Kinds::CameraPoint,
                  .keys = {{"label", "first"},
                           {"target", "second"},
                           {"wait", "2"},
                           {"acceleration", "10"},
                           {"drift", "0 50 0"}},
                  .origin = {300, 0, 100}},
                 {.kind = Kinds::CameraPoint,
                  .keys = {{"label", "second"}, {"second_label", "post"}, {"wait", "1"}},
                  .origin = {-300, 0, 100}},
                 {.kind = Kinds::Marker, .keys = {{"label", "post"}}, .origin = {-300, 400, 108}}}) {
        player.ResetForNewGame();
        player.BeginLevel();
        player.position = {0, 0, 25};
        level.Find(Kinds::CameraPoint)->interval = 10;
    }

    KindLevel level;
    PlayerEntity& player = level.Player();
    Film& film = static_cast<Film&>(*level.Find(Kinds::WaitingFilm));
};

TEST_F(FilmTest, ShowsItsPointsAndGivesThePlayerBack) {
    film.BeUsed(nullptr, &player);
    EXPECT_TRUE(IsFilmRunning());
    level.RunSeconds(1.5f);
    EXPECT_NEAR(player.position.y, 75, 15) << "the camera travels";
    level.RunSeconds(1);
    EXPECT_LT(player.position.x, -250);
    EXPECT_NEAR(player.Client().viewState.viewAngles.y, 90, 3) << "it looks at the post";
    level.RunSeconds(1);
    EXPECT_FALSE(IsFilmRunning());
    EXPECT_EQ(player.position, (Vector3{0, 0, 25}));
    film.BeUsed(nullptr, &player);
    EXPECT_FALSE(IsFilmRunning()) << "it is shown once";
}

TEST_F(FilmTest, GoesOnAfterALoadAndEndsWhenItIsRemoved) {
    film.BeUsed(nullptr, &player);
    level.RunSeconds(1);
    level.SaveAndLoad();
    EXPECT_TRUE(IsFilmRunning());
    level.RunSeconds(1.5f);
    EXPECT_LT(player.position.x, -250);
    World().Free(*level.Find(Kinds::WaitingFilm));
    EXPECT_FALSE(IsFilmRunning());
}

TEST_F(FilmTest, NobodyHurtsWhoWatches) {
    const float health = player.health;
    const Hit shot{.inflictor = &film, .attacker = &film, .damage = 30};
    film.BeUsed(nullptr, &player);
    Damage().ApplyDamage(player, shot);
    Damage().ApplyHitPartDamage(player, shot);
    EXPECT_EQ(player.health, health);
    level.RunSeconds(4);
    Damage().ApplyDamage(player, shot);
    EXPECT_LT(player.health, health);
}

TEST_F(FilmTest, LeavesNobodyStuckInThePlayer) {
    film.BeUsed(nullptr, &player);
    level.RunSeconds(0.5f);
    Entity& passer = level.AddBox({10, 0, 25});
    passer.health = 100;
    passer.worldFlags |= WorldFlag::Actor;
    film.Skip();
    EXPECT_EQ(player.position, (Vector3{0, 0, 25}));
    EXPECT_GT(Distance(passer.position, player.position), 30);
}

TEST_F(FilmTest, KeepsAWeaponAwayThatWasOnItsWayDown) {
    UserCommand command;
    Commands().Execute(player, command, "holster");
    const PlayerPersistent& carried = player.Client().persistent;
    ASSERT_TRUE(carried.weapon) << "one begins with empty hands";
    Commands().Execute(player, command, "holster");
    film.BeUsed(nullptr, &player);
    film.Skip();
    EXPECT_FALSE(carried.weapon);
    EXPECT_TRUE(carried.holsteredWeapon);
}

TEST_F(FilmTest, CanBeSkipped) {
    film.BeUsed(nullptr, &player);
    level.RunSeconds(0.5f);
    film.Skip();
    EXPECT_FALSE(IsFilmRunning());
    EXPECT_EQ(player.position, (Vector3{0, 0, 25}));
}

} // namespace
