/*
 * Plays sounds through the sound system and the audio runtime into a recorder, and checks what can
 * be heard. A test starts sounds, or runs entities that do, then moves time on and reads the
 * names, gain or direction of what plays. Time and the audio runtime are shared by the whole
 * program, so the fixture resets both for each test. A change of map needs two steps in order: the
 * level is set, then the sound system is told.
 */
#include "world/sound/SoundSystem.h"
#include "assets/settings/VolumeSettings.h"
#include "assets/sounds/SoundEventCatalogue.h"
#include "assets/sounds/ThingSounds.h"
#include "characters/markers/PlacesToGo.h"
#include "engine/audio/AudioRuntime.h"
#include "engine/Routine.h"
#include "engine/Time.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "foundation/Log.h"
#include "game/LevelContents.h"
#include "player/PlayerEntity.h"
#include "support/BoxLevel.h"
#include "support/KindLevel.h"
#include "support/SoundRecorder.h"
#include "support/TestGame.h"
#include "world/EntityWorld.h"
#include "world/sound/LoopSound.h"
#include "world/sound/SoundInstance.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <map>
#include <set>

namespace {

const SoundEventId Shot = SoundEventCatalogue::Entry(1273), Hum = SoundEventCatalogue::Entry(1538),
                   Song = SoundEventCatalogue::Entry(894);

// Hears what plays.
class HearingTest : public testing::Test {
protected:
    HearingTest() {
        using engine::AudioRuntime;
        auto recorder = std::make_unique<SoundRecorder>();
        // The runtime takes ownership on the next line, so the plain pointer has to be taken
        // first. It stays good until the destructor resets the runtime.
        output = recorder.get();
        AudioRuntime::Reset(std::move(recorder));
        AudioRuntime::SetBank(engine::SoundBank(
            {{.id = Shot, .lengthMs = 500, .recordings = {"shot"}},
             {.id = Hum, .isOneShot = false, .lengthMs = 1000, .distances = {5, 30}, .recordings = {"hum"}},
             {.id = Song,
              .group = engine::SoundGroup::Music,
              .is3D = false,
              .lengthMs = 3000,
              .recordings = {"song"}}}));
        engine::Time::Reset();
    }
    // Members of derived fixtures and locals of a test are destroyed before this runs, so they can
    // still reach the runtime.
    ~HearingTest() override { engine::AudioRuntime::Reset(nullptr); }

    // Moves the clock, lets routines act on the new time and only then updates the audio, so what
    // a routine starts can be heard in the same call. Audio gets unscaled time and goes on when
    // the time scale is 0.
    std::string HeardAfter(float seconds) {
        engine::Time::Advance(seconds);
        engine::Routines().Step(false);
        engine::AudioRuntime::Update(engine::Time::UnscaledDeltaTime());
        return output->Recordings();
    }

    SoundRecorder* output;
};

class SoundSystemTest : public HearingTest {
protected:
    TestGame game;
};

} // namespace

TEST_F(SoundSystemTest, SoundsFollowTheirEntities) {
    Entity& box = *World().Create<HomeMarker>();
    box.collisionKind = CollisionKind::Brush;
    // The position stays at 0 while the bounds reach from x 100 to 200, so the sound belongs at
    // 150. Audio units are tenths of map units, which gives 15.
    box.boundsMin = {100, 0, 0};
    box.boundsMax = {200, 0, 0};
    auto sound = Sound().Play(Hum, &box, {.distance = SoundReach::OfItsEvent, .throughWalls = true});
    ASSERT_TRUE(sound);
    HeardAfter(0.1f);
    EXPECT_EQ(output->sounds.at(0).direction, Vector3(15, 0, 0));
    box.position = {0, 50, 0};
    // Takes the sound along with its moved entity. The 50 units on y arrive as 5 on z, since the
    // audio side has its height on y.
    Sound().FollowEntities();
    HeardAfter(0.1f);
    EXPECT_EQ(output->sounds.at(0).direction, Vector3(15, 0, 5));
}

TEST_F(SoundSystemTest, LoopsOfAnotherMapWait) {
    Entity& entity = *World().Create<HomeMarker>();
    SetLoopSound(entity, Hum);
    // Silent for another reason than the loop: a caller paused it, so coming back to the map must
    // not wake it.
    auto held = Sound().Play(Shot, &entity, {.throughWalls = true});
    held->SetPaused(true);
    LevelContents* here = &game.Holder();
    LevelContents other("other");
    SetLevel(&other);
    Sound().NotifyLevelChanged();
    EXPECT_EQ(HeardAfter(0.1f), "");
    SetLevel(here);
    Sound().NotifyLevelChanged();
    EXPECT_EQ(HeardAfter(0.1f), "hum") << "what others have paused stays so";
}

TEST_F(SoundSystemTest, EachMapHasItsOwnWind) {
    LevelContents* here = &game.Holder();
    Sound().Play(Hum, World().Create<HomeMarker>(), {.distance = SoundReach::AtListener, .throughWalls = true});
    LevelContents other("other");
    SetLevel(&other);
    Entity elsewhere("wind");
    // An equal loop at the listener is shared within a map, but not across maps. Two names come
    // out, not four.
    Sound().Play(Hum, &elsewhere, {.distance = SoundReach::AtListener, .throughWalls = true});
    for (LevelContents* level : {here, &other}) {
        SetLevel(level);
        Sound().NotifyLevelChanged();
        EXPECT_EQ(HeardAfter(0.1f), "hum hum") << "from both sides";
    }
    // The local level is destroyed before the fixture's game, so it must not stay the current one.
    SetLevel(here);
}

TEST_F(SoundSystemTest, LoopsBeginAgainAfterAMapChange) {
    Entity& entity = *World().Create<HomeMarker>();
    SetLoopSound(entity, Hum);
    Sound().StopAll();
    EXPECT_EQ(HeardAfter(0.1f), "");
    // After StopAll a loop is only remembered, and NotifyLevelChanged starts it once the map is
    // complete.
    SetLoopSound(entity, Hum);
    EXPECT_EQ(HeardAfter(0.1f), "") << "the map is only being filled";
    Sound().NotifyLevelChanged();
    EXPECT_EQ(HeardAfter(0.1f), "hum");
    SetLoopSound(entity, {});
    EXPECT_EQ(HeardAfter(0.1f), "");
}

TEST_F(SoundSystemTest, StoppedInstancesServeAgainAsNew) {
    Entity& entity = *World().Create<HomeMarker>();
    auto first = Sound().Play(Shot, &entity, {.distance = SoundReach::AtListener, .throughWalls = true});
    first->SetVolume(0.2f);
    auto second = Sound().PlayAt(Shot, {}, {.throughWalls = true});
    EXPECT_NE(first, second);
    // Together 0.6 seconds, more than the 500 ms the shots last, so both instances are free again.
    HeardAfter(0.3f);
    HeardAfter(0.3f);
    auto third = Sound().PlayAt(Shot, {600, 0, 0}, {.throughWalls = true});
    // The instance is reused although the test still holds on to it. Whoever keeps one past the
    // end of its sound may find it playing another.
    EXPECT_EQ(third, first);
    EXPECT_FALSE(third->GetAttachedEntity());
    EXPECT_EQ(HeardAfter(0.1f), "") << "600 units are too far away";

    auto loop = Sound().PlayAt(Hum, {}, {.distance = SoundReach::AtListener, .throughWalls = true});
    EXPECT_EQ(loop, Sound().PlayAt(Hum, {}, {.distance = SoundReach::AtListener, .throughWalls = true}))
        << "one at the listener is enough";
    EXPECT_NE(loop, Sound().PlayAt(Hum, {}, {.distance = SoundReach::AtListener, .throughWalls = true, .once = true}))
        << "it would end with this one";
}

TEST_F(SoundSystemTest, DelayedSoundsWaitInGameTime) {
    EXPECT_FALSE(Sound().PlayAt(Shot, {}, {.distance = SoundReach::AtListener, .delay = 0.2f}));
    engine::Time::SetTimeScale(0);
    // At scale 0 these 0.3 seconds do not count. Afterwards 0.1 leaves the delay of 0.2
    // unfinished, and 0.1 + 0.15 = 0.25 completes it.
    EXPECT_EQ(HeardAfter(0.3f), "");
    engine::Time::SetTimeScale(1);
    EXPECT_EQ(HeardAfter(0.1f), "");
    EXPECT_EQ(HeardAfter(0.15f), "shot");

    Sound().PlayAt(Shot, {}, {.distance = SoundReach::AtListener, .delay = 0.2f});
    // Must also drop sounds that are still waiting, or they would go off on the next map.
    Sound().StopAll();
    EXPECT_EQ(HeardAfter(0.3f), "") << "the map has changed since";
}

TEST_F(SoundSystemTest, OneSoundHasNoPlaceAndOutlivesItsPage) {
    Sound().PlayMusic(Song);
    Sound().PlayAt(Shot, {}, {.distance = SoundReach::AtListener});
    Sound().PauseWorld(true);
    EXPECT_EQ(HeardAfter(0.1f), "song");
    // Does not cut the song off. Asking for the same song while it plays on must not start it a
    // second time.
    Sound().LetMusicEnd();
    EXPECT_EQ(HeardAfter(0.1f), "song");
    Sound().PlayMusic(Song);
    HeardAfter(0.1f);
    EXPECT_EQ(output->sounds.size(), 1u);
    Sound().FadeMusic();
    // The song has run for 0.3 seconds and gets another 0.6, well short of its 3, so the fade is
    // what ends it.
    HeardAfter(0.3f);
    HeardAfter(0.3f);
    EXPECT_FALSE(Sound().IsMusicPlaying());
}

TEST_F(HearingTest, WallsKeepSoundsOut) {
    MapSource source;
    source.AddRoom({0, 0, 0}, {256, 256, 128}, "wall");
    source.AddRoom({512, 0, 0}, {768, 256, 128}, "wall");
    source.AddEntity("player_start", {128, 128, 64});
    source.AddEntity("player_start", {640, 128, 64});
    BoxLevel level(source, MapShape::Closed);
    Player()->position = {128, 128, 64};
    // The player's place in audio terms, a tenth of each value with height in the middle: {128,
    // 128, 64} becomes {12.8, 6.4, 12.8}.
    engine::AudioRuntime::PutListener({12.8f, 6.4f, 12.8f}, {});
    constexpr Vector3 here{60, 60, 64}, behindTheWall{540, 128, 64};
    EXPECT_TRUE(Sound().PlayAt(Shot, here));
    HeardAfter(0.1f);
    const engine::HeardSound clear = output->sounds.at(0);
    // No instance comes back, yet a quieter, muffled shot reaches the output. An empty result does
    // not mean that nothing plays.
    EXPECT_FALSE(Sound().PlayAt(Shot, behindTheWall));
    HeardAfter(0.1f);
    ASSERT_EQ(output->sounds.size(), 2u) << "some of it comes through";
    EXPECT_LT(output->sounds[1].gain, clear.gain / 2);
    EXPECT_GT(output->sounds[1].muffled, clear.muffled);
    EXPECT_TRUE(Sound().PlayAt(Shot, behindTheWall, {.throughWalls = true}));
    EXPECT_TRUE(Sound().PlayAt(Shot, behindTheWall, {.distance = SoundReach::AtListener})) << "heard at the listener";
    EXPECT_TRUE(Sound().PlayAt(Song, behindTheWall)) << "has no place";
}

TEST_F(SoundSystemTest, VolumesAndMenusReachTheirGroups) {
    Sound().PlayAt(Hum, {}, {.distance = SoundReach::AtListener, .throughWalls = true});
    Sound().PlayMusic(Song);
    Sound().SetVolumes({.everything = 0.5f, .effects = 0.5f, .voices = 1, .music = 0.8f});
    ASSERT_EQ(HeardAfter(0.1f), "hum hum song");
    // Volumes multiply: 0.5 for everything times 0.5 for effects gives 0.25, and the song gets 0.5
    // * 0.8 = 0.4. Both sounds started earlier, so a change must reach running ones.
    EXPECT_FLOAT_EQ(output->sounds[0].gain, 0.8f * 0.25f);
    EXPECT_FLOAT_EQ(output->sounds[2].gain, 0.4f);
    Sound().PauseWorld(true);
    EXPECT_EQ(HeardAfter(0.1f), "song");
}

TEST_F(SoundSystemTest, UnknownEventsStaySilent) {
    LogCapture log;
    // An unset event is simply no sound and is not logged. An unknown one is an error, reported
    // once for both tries below.
    EXPECT_FALSE(Sound().PlayAt(SoundEventId{}, {}, {.distance = SoundReach::AtListener}));
    EXPECT_TRUE(log.Lines().empty());
    for (int i = 0; i < 2; ++i)
        EXPECT_FALSE(Sound().PlayAt(5, {}, {.distance = SoundReach::AtListener}));
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
}

TEST(SoundEventCatalogueTest, HasDistinctEventsAndTheirNames) {
    std::set<SoundEventId> events;
    for (int32_t entry = 0; entry < SoundEventCatalogue::EntryCount; ++entry) {
        SoundEventId id = SoundEventCatalogue::Entry(entry);
        events.insert(id);
        // Position 14 holds the version digit of a UUID, which has to be 4 for each event that is
        // set.
        EXPECT_TRUE(!id.IsSet() || engine::ToText(id)[14] == '4') << entry;
    }
    EXPECT_EQ(events.size(), 1582u);
    EXPECT_EQ(engine::ToText(SoundEventCatalogue::Entry(1580)), "fedd672c-1f84-4d86-abd2-8e90a9cd1d23");
    EXPECT_FALSE(SoundEventCatalogue::Entry(1581).IsSet());

    const auto& names = SoundEventCatalogue::EventsByName();
    EXPECT_GE(names.size(), 1622u);
    std::map<int32_t, int> counts;
    for (const auto& [name, entry] : names)
        ++counts[entry];
    EXPECT_GE(counts.size(), 1546u);
    EXPECT_EQ(std::ranges::count_if(counts, [](const auto& row) { return row.second > 1; }), 39);

    LogCapture log;
    EXPECT_EQ(SoundEventCatalogue::FindEvent("e0831b.snd"), SoundEventCatalogue::Entry(831));
    EXPECT_EQ(SoundEventCatalogue::FindEvent("trader_7_11"), SoundEventCatalogue::Entry(1518));
    EXPECT_FALSE(SoundEventCatalogue::FindEvent("e1581.snd").IsSet());
    EXPECT_TRUE(log.Lines().empty());
    EXPECT_FALSE(SoundEventCatalogue::FindEvent("E0831.snd").IsSet());
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
}

TEST_F(HearingTest, ATrainIsHeardOnce) {
    engine::AudioRuntime::SetBank(engine::SoundBank({{.id = SoundEventCatalogue::FindEvent("train_loop.snd"),
                                                      .isOneShot = false,
                                                      .lengthMs = 1000,
                                                      .recordings = {"wheels"}}}));
    // The markers point at each other, so the train does not run out of track. Its key "train"
    // leads to train_loop.snd, and a loop started twice would give "wheels wheels".
    KindLevel level({{.kind = Kinds::Train, .keys = {{"target", "a"}, {"sound", "train"}}, .size = {32, 32, 32}},
                     {.kind = Kinds::Marker, .keys = {{"label", "a"}, {"target", "b"}}, .origin = {0, 0, 64}},
                     {.kind = Kinds::Marker, .keys = {{"label", "b"}, {"target", "a"}}, .origin = {400, 0, 64}}});
    level.RunSeconds(1);
    EXPECT_EQ(HeardAfter(0.1f), "wheels");
}

// Each save goes through all maps of a chapter, also those where nobody is.
TEST_F(HearingTest, AMachineIsHeardWhereThePlayerIsAndNotWhereItIsSaved) {
    engine::AudioRuntime::SetBank(engine::SoundBank({{.id = SoundEventCatalogue::Entry(ThingSound::Turning),
                                                      .isOneShot = false,
                                                      .lengthMs = 1000,
                                                      .recordings = {"clockwork"}}}));
    KindLevel level({{.kind = Kinds::RotatingBrush, .size = {32, 32, 32}}});
    level.Find(Kinds::RotatingBrush)->BeUsed(nullptr, nullptr);
    EXPECT_EQ(HeardAfter(0.1f), "clockwork");
    // Silences the machine without switching it off. Were saving to start its sound, the next
    // check would hear it; that is left to ResumeAtLevelStart.
    Sound().StopAll();
    Sound().NotifyLevelChanged();
    const auto saved = KindLevel::Save();
    EXPECT_EQ(HeardAfter(0.1f), "");
    level.Find(Kinds::RotatingBrush)->ResumeAtLevelStart();
    EXPECT_EQ(HeardAfter(0.1f), "clockwork");
    Sound().StopAll();
    KindLevel::Load(saved);
    Sound().NotifyLevelChanged();
    EXPECT_EQ(HeardAfter(0.1f), "clockwork");
}

TEST_F(HearingTest, AnEmitterWithoutLoopsPlaysALoopingRecordingOnce) {
    engine::AudioRuntime::SetBank(engine::SoundBank({{.id = SoundEventCatalogue::FindEvent("lift_loop.snd"),
                                                      .isOneShot = false,
                                                      .lengthMs = 1000,
                                                      .recordings = {"rumble"}}}));
    KindLevel level({{.kind = Kinds::SoundEmitter, .keys = {{"sound", "lift_loop"}}}});
    std::string heard;
    const auto hearFor = [&](int moments) {
        for (int i = 0; i < moments; ++i)
            heard = HeardAfter(0.25f);
    };
    for (int use = 0; use < 2; ++use) {
        level.Find(Kinds::SoundEmitter)->BeUsed(nullptr, nullptr);
        // Five moments are 1.25 seconds, past the recording's 1 second, and it is still fading.
        // After 1.75 it must be gone.
        hearFor(5);
        EXPECT_EQ(heard, "rumble") << "it fades";
        hearFor(2);
        EXPECT_EQ(heard, "");
    }
}

TEST_F(HearingTest, CratesLandWithACrash) {
    engine::AudioRuntime::SetBank(engine::SoundBank(
        {{.id = SoundEventCatalogue::Entry(ThingSound::Break), .lengthMs = 500, .recordings = {"crash"}}}));
    for (int32_t kind : {Kinds::CrateSmall, Kinds::Crate}) {
        KindLevel level({{.kind = kind, .origin = {0, 0, 60}}});
        Entity& crate = *level.Find(kind);
        crate.pushing.tiltPending = true; // pushed over an edge
        crate.moveKind = MoveKind::Toss;
        level.RunSeconds(2);
        EXPECT_EQ(HeardAfter(0.1f), "crash") << kind;
        // Lets the crash of 500 ms run out, so that the next kind is not credited with this one's
        // noise.
        HeardAfter(1);
    }
}
