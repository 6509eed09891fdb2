/*
 * Plays short films in small levels and checks what they do to the player, who is moved along with
 * the camera and put back at the end. The fixture builds a film of two shots, which tests start
 * with BeUsed and carry on by running the level or by PlayToEnd. The last part compiles a whole
 * map and plays its film twice, once skipped and once watched. It then compares the saved state of
 * both runs as text.
 */
#include "story/films/Film.h"

#include "assets/settings/DisplaySettings.h"
#include "assets/sounds/SoundEventCatalogue.h"
#include "combat/damage/DamageSystem.h"
#include "engine/audio/AudioRuntime.h"
#include "engine/audio/SoundBank.h"
#include "engine/Routine.h"
#include "engine/Time.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/RandomNumbers.h"
#include "mapcompiler/MapCompiler.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "story/films/CameraPoint.h"
#include "support/KindLevel.h"
#include "support/RunningGame.h"
#include "support/ShippedGame.h"
#include "support/SoundRecorder.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"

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
                           {"view", "40"},
                           {"drift", "0 50 0"}},
                  .origin = {300, 0, 100}},
                 {.kind = Kinds::CameraPoint,
                  .keys = {{"label", "second"}, {"second_label", "post"}, {"wait", "1"}, {"view", "40"}},
                  .origin = {-300, 0, 100}},
                 {.kind = Kinds::Marker, .keys = {{"label", "post"}}, .origin = {-300, 400, 108}},
                 {.kind = Kinds::PlayerStart, .keys = {{"label", "away"}, {"angle", "90"}}, .origin = {60, 500, 25}}}) {
        player.ResetForNewGame();
        player.BeginLevel();
        player.position = {0, 0, 25};
        // Find gives the first point here. Ten seconds outlast the two of its shot, so it is still
        // travelling when the shot ends.
        static_cast<CameraPoint*>(level.Find(Kinds::CameraPoint))->travelSeconds = 10;
    }

    // Must be declared before the player and the film, which are references into it.
    KindLevel level;
    PlayerEntity& player = level.Player();
    Film& film = static_cast<Film&>(*level.Find(Kinds::WaitingFilm));
};

TEST_F(FilmTest, ShowsItsPointsAndGivesThePlayerBack) {
    film.BeUsed(nullptr, &player);
    EXPECT_TRUE(IsFilmRunning());
    // The shots last 2 and 1 seconds. At 1.5 the first has drifted about 1.5 * 50 = 75 along y, at
    // 2.5 the second is shown, and at 3.5 the film is over.
    level.RunSeconds(1.5f);
    EXPECT_NEAR(player.position.y, 75, 15) << "the camera travels";
    level.RunSeconds(1);
    EXPECT_LT(player.position.x, -250);
    // The post stands 400 units along +y from the second point, which is a yaw of 90.
    EXPECT_NEAR(player.Record().viewState.viewAngles.y, 90, 3) << "it looks at the post";
    level.RunSeconds(1);
    EXPECT_FALSE(IsFilmRunning());
    EXPECT_EQ(player.position, (Vector3{0, 0, 25}));
    EXPECT_EQ(player.Record().viewState.fieldOfView, DisplayOptions().fieldOfView);
    film.BeUsed(nullptr, &player);
    EXPECT_FALSE(IsFilmRunning()) << "it is shown once";
}

TEST_F(FilmTest, IsNotShownToTheDead) {
    player.health = 0;
    film.BeUsed(nullptr, &player);
    EXPECT_FALSE(IsFilmRunning()) << "he couldn't try again";
}

// Its last shot stays until all is said; no other one waits for that.
TEST_F(FilmTest, EndsWithItsLastWord) {
    using engine::AudioRuntime;
    constexpr const char* speech = "lift_loop.snd";
    AudioRuntime::Reset(std::make_unique<SoundRecorder>());
    AudioRuntime::SetBank(engine::SoundBank(
        {{.id = SoundEventCatalogue::FindEvent(speech), .is3D = false, .lengthMs = 9000, .recordings = {"speech"}}}));
    engine::Time::Reset();
    // Goes on in steps of a tenth of a second. The clock must advance before the sound is updated,
    // since that reads the length of the step.
    const auto run = [&](int seconds) {
        for (int i = 0; i < seconds * 10; ++i) {
            level.RunSeconds(0.1f);
            engine::Time::Advance(0.1f);
            engine::Routines().Step(false);
            AudioRuntime::Update(engine::Time::UnscaledDeltaTime());
        }
    };
    // The first point speaks for 9 seconds but still gives way after 2, as the check at 3 shows.
    // The second outlasts its own second, is still there at 7 and is gone at 11.
    level.Find(Kinds::CameraPoint)->givenName = speech;
    film.BeUsed(nullptr, &player);
    run(3);
    EXPECT_LT(player.position.x, -250) << "the second shot";
    run(4);
    EXPECT_TRUE(IsFilmRunning());
    run(4);
    EXPECT_FALSE(IsFilmRunning());
    AudioRuntime::Reset(nullptr);
}

TEST_F(FilmTest, EndsElsewhere) {
    film.labels.second = "away";
    film.BeUsed(nullptr, &player);
    film.PlayToEnd();
    EXPECT_EQ(player.position, (Vector3{60, 500, 25}));
    EXPECT_EQ(player.Record().viewState.viewAngles.y, 90);
}

TEST_F(FilmTest, BeginsWithWhatThePlayerSees) {
    const Vector3 eyes = ViewpointOf(player), view = player.Record().viewState.viewAngles = {-20, 70, 0};
    level.Find(Kinds::CameraPoint)->spawnOptions |= CameraOption::AtEyes;
    film.BeUsed(nullptr, &player);
    EXPECT_LT(Distance(ViewpointOf(player), eyes), 1);
    EXPECT_EQ(player.Record().viewState.viewAngles, view);
}

TEST_F(FilmTest, GoesOnAfterALoadAndEndsWhenItIsRemoved) {
    film.BeUsed(nullptr, &player);
    level.RunSeconds(1);
    level.SaveAndLoad();
    EXPECT_TRUE(IsFilmRunning());
    level.RunSeconds(1.5f);
    EXPECT_LT(player.position.x, -250);
    // Looked up anew, since loading may have put another object in place of the one that film
    // refers to.
    World().Free(*level.Find(Kinds::WaitingFilm));
    EXPECT_FALSE(IsFilmRunning());
}

TEST_F(FilmTest, BeginsBlackAndTakesNoBreath) {
    film.fadeSeconds = 1;
    player.vitals.airUntil = Level().levelTime + 5;
    film.BeUsed(nullptr, &player);
    EXPECT_EQ(player.Record().viewState.blend.a, 1) << "also before the next step";
    level.RunSeconds(2);
    // Two seconds have passed, but the moment when his air ends has moved along, so 5 are still
    // left.
    EXPECT_NEAR(player.vitals.airUntil - Level().levelTime, 5, 0.1f);
}

// His body stands where the picture is taken.
TEST_F(FilmTest, NoExplosionHurtsWhoWatches) {
    const float health = player.health;
    // Puts a new barrel 80 units from wherever the player is at that moment, well within the
    // blast's radius of 200. The second call, after the film, proves that such a blast does hurt
    // him.
    const auto explode = [&] {
        Entity& barrel = level.AddBox(player.position + Vector3{80, 0, 0});
        Damage().RadiusDamage(barrel, &barrel, 60, &barrel, 200, DamageCause::PropBlast);
    };
    film.BeUsed(nullptr, &player);
    explode();
    EXPECT_EQ(player.health, health);
    level.RunSeconds(4);
    explode();
    EXPECT_LT(player.health, health);
}

TEST_F(FilmTest, LeavesNobodyStuckInThePlayer) {
    film.BeUsed(nullptr, &player);
    level.RunSeconds(0.5f);
    // Somebody steps to within 10 units of the place the player left. He returns to exactly that
    // place, so the other one has to give way.
    Entity& passer = level.AddBox({10, 0, 25});
    passer.health = 100;
    passer.worldFlags |= WorldFlag::Actor;
    film.PlayToEnd();
    EXPECT_EQ(player.position, (Vector3{0, 0, 25}));
    EXPECT_GT(Distance(passer.position, player.position), 30);
}

TEST_F(FilmTest, KeepsAWeaponAwayThatWasOnItsWayDown) {
    UserCommand command;
    Commands().Execute(player, command, "holster");
    const PlayerBelongings& carried = player.Record().carried;
    ASSERT_TRUE(carried.weapon) << "one begins with empty hands";
    // The same command first drew the weapon and now begins to put it away. No step of the level
    // runs before the film starts, so the weapon is still in his hands.
    Commands().Execute(player, command, "holster");
    film.BeUsed(nullptr, &player);
    film.PlayToEnd();
    EXPECT_FALSE(carried.weapon);
    EXPECT_TRUE(carried.holsteredWeapon);
}

// While a film is shown, somebody goes away, a door begins to open and somebody else sets out.
std::vector<std::byte> MapWithFilm() {
    MapSource source;
    source.AddRoom({0, 0, 0}, {1024, 512, 256}, "stone/wall");
    const auto add = [&source](const char* kind, float x,
                               const std::vector<std::pair<std::string, std::string>>& keys) -> SourceEntity& {
        SourceEntity& entity = source.AddEntity(kind, {x, 256, 32});
        entity.keys.insert(entity.keys.end(), keys.begin(), keys.end());
        return entity;
    };
    // Surrounds the player's start, so the film and the relays are set off as soon as he is there.
    // The delays of 1.5, 2 and 3.7 seconds end within the film's 4, and skipping must not lose
    // them.
    const SourceBrush start = SourceBrush::Box({32, 64, 0}, {96, 448, 8}, {.texture = "special/trigger"});
    add("player_start", 64, {});
    add("film", 64, {{"target", "view"}}).brushes.push_back(start);
    add("one_shot_volume", 64, {{"target", "begun"}}).brushes.push_back(start);
    add("camera_point", 500, {{"label", "view"}, {"wait", "4"}});
    add("relay", 300, {{"label", "begun"}, {"removes", "leaving"}, {"delay", "1.5"}});
    add("relay", 320, {{"label", "begun"}, {"target", "door"}, {"delay", "3.7"}});
    add("relay", 340, {{"label", "begun"}, {"target", "guard"}, {"delay", "2"}});
    add("bruiser", 700, {{"label", "leaving"}});
    add("bruiser", 800, {{"label", "guard"}});
    add("turning_door", 600, {{"label", "door"}})
        .brushes.push_back(SourceBrush::Box({600, 300, 0}, {608, 364, 100}, {.texture = "stone/wall"}));
    return CompileMap(source);
}

// What is there a second after the film.
std::string PlayFilm(bool skips) {
    // Ends the loop even if the film doesn't. At 60 frames a second, 4 seconds take about 240
    // frames; a skipped film has to be over before 120.
    constexpr int longest = 600;
    RunningGame game;
    RunningGame::AddMap("room", MapWithFilm());
    std::vector<MapGroup> units(2);
    units[1].maps = {{.name = "room"}};
    game.Open(MapGroupTable(std::move(units)));
    // Both runs begin with the same random numbers, or they could differ without the film's doing.
    Random() = RandomNumbers(1);
    game.Start("room");
    game.Frames(5);
    EXPECT_TRUE(IsFilmRunning());
    ShippedGame::Hold("space", skips);
    int frames = 0;
    while (IsFilmRunning() && ++frames < longest)
        game.Frames(1);
    // Let go before the last second, so that both runs spend it with the same keys.
    ShippedGame::Hold("space", false);
    EXPECT_EQ(frames < 120, skips);
    game.Frames(60);
    std::string all;
    for (const SaveRecordGroup& group : KindLevel::Save())
        all += KindLevel::Describe(group);
    return all;
}

TEST(SkippedFilm, LeavesEverythingAsIfItHadBeenWatched) {
    EXPECT_EQ(PlayFilm(true), PlayFilm(false));
}

} // namespace
