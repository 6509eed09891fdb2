#include "world/sound/SoundSystem.h"
#include "assets/SettingsRecord.h"
#include "assets/sounds/SoundEventCatalogue.h"
#include "assets/sounds/ThingSounds.h"
#include "characters/markers/AttachedParts.h"
#include "engine/audio/AudioRuntime.h"
#include "engine/Routine.h"
#include "engine/Time.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "foundation/Log.h"
#include "game/MapHolder.h"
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
    ~HearingTest() override { engine::AudioRuntime::Reset(nullptr); }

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
    box.boundsMin = {100, 0, 0};
    box.boundsMax = {200, 0, 0};
    auto sound = Sound().StartSoundAtEntity(Hum, &box, SoundChannel::NoHearingTest, -1);
    ASSERT_TRUE(sound);
    HeardAfter(0.1f);
    EXPECT_EQ(output->sounds.at(0).direction, Vector3(15, 0, 0));
    box.position = {0, 50, 0};
    Sound().RunFrameUpdate();
    HeardAfter(0.1f);
    EXPECT_EQ(output->sounds.at(0).direction, Vector3(15, 0, 5));
}

TEST_F(SoundSystemTest, LoopsOfAnotherMapWait) {
    Entity& entity = *World().Create<HomeMarker>();
    SetLoopSound(entity, Hum);
    auto held = Sound().StartSoundAtEntity(Shot, &entity, SoundChannel::NoHearingTest, 55);
    held->SetPaused(true);
    MapHolder* here = &game.Holder();
    MapHolder other("other");
    SetLevel(&other);
    Sound().NotifyLevelChanged();
    EXPECT_EQ(HeardAfter(0.1f), "");
    SetLevel(here);
    Sound().NotifyLevelChanged();
    EXPECT_EQ(HeardAfter(0.1f), "hum") << "what others have paused stays so";
}

TEST_F(SoundSystemTest, EachMapHasItsOwnWind) {
    MapHolder* here = &game.Holder();
    Sound().StartSoundAtEntity(Hum, World().Create<HomeMarker>(), SoundChannel::NoHearingTest, 0);
    MapHolder other("other");
    SetLevel(&other);
    Entity elsewhere("wind");
    Sound().StartSoundAtEntity(Hum, &elsewhere, SoundChannel::NoHearingTest, 0);
    for (MapHolder* level : {here, &other}) {
        SetLevel(level);
        Sound().NotifyLevelChanged();
        EXPECT_EQ(HeardAfter(0.1f), "hum hum") << "from both sides";
    }
    SetLevel(here);
}

TEST_F(SoundSystemTest, LoopsBeginAgainAfterAMapChange) {
    Entity& entity = *World().Create<HomeMarker>();
    SetLoopSound(entity, Hum);
    Sound().StopAll();
    EXPECT_EQ(HeardAfter(0.1f), "");
    SetLoopSound(entity, Hum);
    EXPECT_EQ(HeardAfter(0.1f), "") << "the map is only being filled";
    Sound().NotifyLevelChanged();
    EXPECT_EQ(HeardAfter(0.1f), "hum");
    SetLoopSound(entity, {});
    EXPECT_EQ(HeardAfter(0.1f), "");
}

TEST_F(SoundSystemTest, StoppedInstancesServeAgainAsNew) {
    constexpr int32_t channel = SoundChannel::NoHearingTest;
    Entity& entity = *World().Create<HomeMarker>();
    auto first = Sound().StartSoundAtEntity(Shot, &entity, channel, 0);
    first->SetVolume(0.2f);
    auto second = Sound().StartSoundAtPosition(Shot, {}, channel, 55);
    EXPECT_NE(first, second);
    HeardAfter(0.3f);
    HeardAfter(0.3f);
    auto third = Sound().StartSoundAtPosition(Shot, {600, 0, 0}, channel, 55);
    EXPECT_EQ(third, first);
    EXPECT_FALSE(third->GetAttachedEntity());
    EXPECT_EQ(HeardAfter(0.1f), "") << "600 units are too far away";

    auto loop = Sound().StartSoundAtPosition(Hum, {}, channel, 0);
    EXPECT_EQ(loop, Sound().StartSoundAtPosition(Hum, {}, channel, 0)) << "one at the listener is enough";
}

TEST_F(SoundSystemTest, DelayedSoundsWaitInGameTime) {
    EXPECT_FALSE(Sound().StartSoundAtPosition(Shot, {}, 0, 0, 0.2f));
    engine::Time::SetTimeScale(0);
    EXPECT_EQ(HeardAfter(0.3f), "");
    engine::Time::SetTimeScale(1);
    EXPECT_EQ(HeardAfter(0.1f), "");
    EXPECT_EQ(HeardAfter(0.15f), "shot");

    Sound().StartSoundAtPosition(Shot, {}, 0, 0, 0.2f);
    Sound().StopAll();
    EXPECT_EQ(HeardAfter(0.3f), "") << "the map has changed since";
}

TEST_F(SoundSystemTest, OneSoundHasNoPlaceAndOutlivesItsPage) {
    Sound().Play2DInstance(Song);
    Sound().StartSoundAtPosition(Shot, {}, 0, 0);
    Sound().PauseBus(true);
    EXPECT_EQ(HeardAfter(0.1f), "song");
    Sound().ReleaseInstance();
    EXPECT_EQ(HeardAfter(0.1f), "song");
    Sound().Play2DInstance(Song);
    HeardAfter(0.1f);
    EXPECT_EQ(output->sounds.size(), 1u);
    Sound().Stop2D();
    HeardAfter(0.3f);
    HeardAfter(0.3f);
    EXPECT_FALSE(Sound().Is2DPlaying());
}

TEST_F(HearingTest, WallsKeepSoundsOut) {
    MapSource source;
    source.AddRoom({0, 0, 0}, {256, 256, 128}, "wall");
    source.AddRoom({512, 0, 0}, {768, 256, 128}, "wall");
    source.AddEntity("player_start", {128, 128, 64});
    source.AddEntity("player_start", {640, 128, 64});
    BoxLevel level(source, MapShape::Closed);
    Player()->position = {128, 128, 64};
    engine::AudioRuntime::PutListener({12.8f, 6.4f, 12.8f}, {});
    constexpr Vector3 here{60, 60, 64}, behindTheWall{540, 128, 64};
    EXPECT_TRUE(Sound().StartSoundAtPosition(Shot, here, 0, 55));
    HeardAfter(0.1f);
    const engine::HeardSound clear = output->sounds.at(0);
    EXPECT_FALSE(Sound().StartSoundAtPosition(Shot, behindTheWall, 0, 55));
    HeardAfter(0.1f);
    ASSERT_EQ(output->sounds.size(), 2u) << "some of it comes through";
    EXPECT_LT(output->sounds[1].gain, clear.gain / 2);
    EXPECT_GT(output->sounds[1].muffled, clear.muffled);
    EXPECT_TRUE(Sound().StartSoundAtPosition(Shot, behindTheWall, SoundChannel::NoHearingTest, 55));
    EXPECT_TRUE(Sound().StartSoundAtPosition(Shot, behindTheWall, 0, 0)) << "heard at the listener";
    EXPECT_TRUE(Sound().StartSoundAtPosition(Song, behindTheWall, 0, 55)) << "has no place";
}

TEST_F(SoundSystemTest, VolumesAndMenusReachTheirGroups) {
    Sound().StartSoundAtPosition(Hum, {}, SoundChannel::NoHearingTest, 0);
    Sound().Play2DInstance(Song);
    Sound().SetVolumes({.everything = 0.5f, .effects = 0.5f, .voices = 1, .music = 0.8f});
    ASSERT_EQ(HeardAfter(0.1f), "hum hum song");
    EXPECT_FLOAT_EQ(output->sounds[0].gain, 0.8f * 0.25f);
    EXPECT_FLOAT_EQ(output->sounds[2].gain, 0.4f);
    Sound().PauseBus(true);
    EXPECT_EQ(HeardAfter(0.1f), "song");
}

TEST_F(SoundSystemTest, UnknownEventsStaySilent) {
    LogCapture log;
    EXPECT_FALSE(Sound().StartSoundAtPosition({}, {}, 0, 0));
    EXPECT_TRUE(log.Lines().empty());
    for (int i = 0; i < 2; ++i)
        EXPECT_FALSE(Sound().StartSoundAtPosition(SoundEventCatalogue::Entry(5), {}, 0, 0));
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
}

TEST(SoundEventCatalogueTest, HasDistinctEventsAndTheirNames) {
    std::set<SoundEventId> events;
    for (int32_t entry = 0; entry < SoundEventCatalogue::EntryCount; ++entry) {
        SoundEventId id = SoundEventCatalogue::Entry(entry);
        events.insert(id);
        EXPECT_TRUE(!id.IsSet() || engine::ToText(id)[14] == '4') << entry;
    }
    EXPECT_EQ(events.size(), 1582u);
    EXPECT_EQ(engine::ToText(SoundEventCatalogue::Entry(1580)), "fedd672c-1f84-4d86-abd2-8e90a9cd1d23");
    EXPECT_FALSE(SoundEventCatalogue::Entry(1581).IsSet());

    const auto& names = SoundEventCatalogue::EventsByName();
    EXPECT_EQ(names.size(), 1622u);
    std::map<int32_t, int> counts;
    for (const auto& [name, entry] : names)
        ++counts[entry];
    EXPECT_EQ(counts.size(), 1546u);
    EXPECT_EQ(std::ranges::count_if(counts, [](const auto& row) { return row.second > 1; }), 39);

    LogCapture log;
    EXPECT_EQ(SoundEventCatalogue::FindEvent("e0831b.snd"), SoundEventCatalogue::Entry(831));
    EXPECT_EQ(SoundEventCatalogue::FindEvent("vendor_7_11"), SoundEventCatalogue::Entry(1518));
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
    KindLevel level({{.kind = Kinds::Train, .keys = {{"target", "a"}, {"sound", "train"}}, .size = {32, 32, 32}},
                     {.kind = Kinds::Marker, .keys = {{"label", "a"}, {"target", "b"}}, .origin = {0, 0, 64}},
                     {.kind = Kinds::Marker, .keys = {{"label", "b"}, {"target", "a"}}, .origin = {400, 0, 64}}});
    level.RunSeconds(1);
    EXPECT_EQ(HeardAfter(0.1f), "wheels");
}

TEST_F(HearingTest, CratesLandWithACrash) {
    engine::AudioRuntime::SetBank(engine::SoundBank(
        {{.id = SoundEventCatalogue::Entry(ThingSound::Break), .lengthMs = 500, .recordings = {"crash"}}}));
    for (int32_t kind : {Kinds::CrateSmall, Kinds::Crate}) {
        KindLevel level({{.kind = kind, .origin = {0, 0, 60}}});
        Entity& crate = *level.Find(kind);
        crate.tiltPending = true; // pushed over an edge
        crate.moveKind = MoveKind::Toss;
        level.RunSeconds(2);
        EXPECT_EQ(HeardAfter(0.1f), "crash") << kind;
        HeardAfter(1);
    }
}
