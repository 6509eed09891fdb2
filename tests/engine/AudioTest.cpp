/*
 * Tests the audio runtime twice: with a recorder as its output, which shows what would be heard
 * and how loud, and with OpenAL reading real FLAC files. Sounds are created and started through
 * AudioRuntime, and time passes only in its Update, so the tests choose each moment themselves.
 * The runtime is shared by the whole process, so each fixture resets it at the end. The macro has
 * to come before alext.h, which declares functions such as alcLoopbackOpenDeviceSOFT only when it
 * is defined.
 */
#define AL_ALEXT_PROTOTYPES
#include "engine/audio/AudioRuntime.h"
#include "engine/audio/OpenAlOutput.h"
#include "engine/audio/SoundOutput.h"
#include "engine/Resources.h"
#include "foundation/Log.h"
#include "support/SoundRecorder.h"

#include <AL/alext.h>
#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sndfile.h>

using namespace engine;

namespace {

constexpr SoundEventId Shot{{1, 0x4000, 3, 4}}, Hum{{2, 0x4000, 3, 4}}, Tune{{3, 0x4000, 3, 4}};

class AudioTest : public testing::Test {
protected:
    AudioTest() {
        auto recorder = std::make_unique<SoundRecorder>();
        // The plain pointer is taken before the recorder moves into the runtime, which owns it
        // from then on. It is valid until the next Reset.
        output = recorder.get();
        AudioRuntime::Reset(std::move(recorder));
        AudioRuntime::SetBank(SoundBank(
            {{.id = Shot, .lengthMs = 500, .recordings = {"shot"}},
             {.id = Hum, .group = SoundGroup::Ambience, .isOneShot = false, .lengthMs = 1000, .recordings = {"hum"}},
             {.id = Tune, .group = SoundGroup::Music, .is3D = false, .lengthMs = 3000, .recordings = {"tune"}}}));
    }
    ~AudioTest() override { AudioRuntime::Reset(nullptr); }

    SoundRecorder* output;
};

} // namespace

TEST_F(AudioTest, OneShotsEndAndLoopsGoOn) {
    auto shot = AudioRuntime::Create(Shot), hum = AudioRuntime::Create(Hum);
    shot->Start();
    hum->Start();
    AudioRuntime::Update(0.4f);
    EXPECT_EQ(output->Recordings(), "shot hum");
    EXPECT_EQ(shot->Timeline(), 400);
    // After 0.4 + 0.2 s the shot is past its 500 ms and leaves the output, and its timeline turns
    // to -1.
    AudioRuntime::Update(0.2f);
    EXPECT_EQ(output->Recordings(), "hum");
    EXPECT_EQ(shot->State(), SoundPlaybackState::Stopped);
    EXPECT_EQ(shot->Timeline(), -1);
    // The hum has now run for 1.5 s. With a length of 1000 ms, that is 500 ms into its second
    // round.
    AudioRuntime::Update(0.9f);
    EXPECT_EQ(hum->Timeline(), 500);
    hum->FadeOut();
    // The fade takes longer than 0.3 s and at most 0.6 s. Until it ends, the state is Stopping.
    AudioRuntime::Update(0.3f);
    EXPECT_EQ(hum->State(), SoundPlaybackState::Stopping);
    AudioRuntime::Update(0.3f);
    EXPECT_EQ(hum->State(), SoundPlaybackState::Stopped);
}

TEST_F(AudioTest, PausedSoundsAndGroupsKeepTheirPlace) {
    auto tune = AudioRuntime::Create(Tune), hum = AudioRuntime::Create(Hum);
    tune->Start();
    hum->Start();
    AudioRuntime::Update(0.5f);
    // The tune is paused by itself and the hum through its group. Both leave the output, and
    // neither may lose its place.
    tune->isPaused = true;
    AudioRuntime::SetGroupPaused(SoundGroup::Ambience, true);
    AudioRuntime::Update(0.25f);
    EXPECT_EQ(output->Recordings(), "");
    tune->isPaused = false;
    AudioRuntime::SetGroupPaused(SoundGroup::Ambience, false);
    AudioRuntime::Update(0.25f);
    EXPECT_EQ(output->Recordings(), "tune hum");
    // The recorder shows where the tune went on, at 0.5 s, while its timeline already includes the
    // last step: 500 + 250 = 750 ms.
    EXPECT_EQ(output->sounds[0].seconds, 0.5f);
    EXPECT_EQ(tune->Timeline(), 750);
}

TEST_F(AudioTest, LoudnessFollowsDistanceAndVolumes) {
    AudioRuntime::PutListener({100, 0, 0}, {});
    auto shot = AudioRuntime::Create(Shot);
    shot->Start();
    // The shot has the listener's x and y, so its z is the distance. An update of 0 seconds passes
    // the new place on without using up the 500 ms of the shot. A sound that the output doesn't
    // hold counts as gain 0.
    auto gainAt = [&](float distance) {
        shot->position = {100, 0, distance};
        AudioRuntime::Update(0);
        return output->sounds.empty() ? 0 : output->sounds[0].gain;
    };
    EXPECT_EQ(gainAt(2), 1);
    EXPECT_LT(gainAt(30), gainAt(10));
    EXPECT_EQ(gainAt(56), 0);
    shot->staysAtListener = true;
    EXPECT_EQ(gainAt(56), 1);
    // The volumes of the group and of the whole multiply: 0.5 * 0.5 = 0.25.
    AudioRuntime::SetGroupVolume(SoundGroup::Effects, 0.5f);
    AudioRuntime::SetVolume(0.5f);
    EXPECT_EQ(gainAt(56), 0.25f);
}

TEST_F(AudioTest, ManyOfOneMomentAreHardlyLouder) {
    std::vector<std::shared_ptr<Sound>> pellets;
    for (int i = 0; i < 16; ++i)
        pellets.emplace_back(AudioRuntime::Create(Shot))->Start();
    // Time has to pass here, so that the next shot belongs to another moment than the sixteen.
    AudioRuntime::Update(0.1f);
    auto last = AudioRuntime::Create(Shot);
    last->Start();
    AudioRuntime::Update(0.1f);
    ASSERT_EQ(output->sounds.size(), 17u);
    // Sixteen shots at 0.4 add up to 6.4 instead of 16. The later one shares its moment with none
    // and keeps its full gain.
    EXPECT_NEAR(output->sounds[0].gain, 0.4f, 0.001f);
    EXPECT_EQ(output->sounds[16].gain, 1);
}

TEST_F(AudioTest, ReleasedSoundsPlayToTheirEndOnly) {
    auto shot = AudioRuntime::Create(Shot);
    shot->Start();
    // Release gives the sound up without cutting it off: it is valid until its 500 ms are over,
    // and starting it after that does nothing.
    shot->Release();
    AudioRuntime::Update(0.4f);
    EXPECT_TRUE(shot->IsValid());
    AudioRuntime::Update(0.2f);
    EXPECT_FALSE(shot->IsValid());
    shot->Start();
    AudioRuntime::Update(0.1f);
    EXPECT_EQ(output->Recordings(), "");

    // The second is never started, yet StopAllOf must make it invalid as well.
    auto one = AudioRuntime::Create(Shot), two = AudioRuntime::Create(Shot);
    one->Start();
    AudioRuntime::StopAllOf(Shot);
    EXPECT_FALSE(one->IsValid() || two->IsValid());
}

class OpenAlOutputTest : public testing::Test {
protected:
    OpenAlOutputTest() {
        // OpenAL Soft reads this variable when it sets itself up, so it must be set before a
        // device is opened. The null driver needs no sound card.
        setenv("ALSOFT_DRIVERS", "null", 1);
        std::filesystem::create_directories(folder + "sounds");
        Resources::SetContentFolder(folder);
    }
    ~OpenAlOutputTest() override { AudioRuntime::Reset(nullptr); }

    // Writes a mono FLAC file of 16 bits at 48000 samples a second, so 24000 samples last half a
    // second. Closing it finishes the file, which has to happen before anyone reads it.
    void Write(const std::string& name, const std::vector<float>& samples) const {
        SF_INFO info{.frames = 0,
                     .samplerate = 48000,
                     .channels = 1,
                     .format = SF_FORMAT_FLAC | SF_FORMAT_PCM_16,
                     .sections = 0,
                     .seekable = 0};
        SNDFILE* file = sf_open((folder + "sounds/" + name + ".flac").c_str(), SFM_WRITE, &info);
        sf_write_float(file, samples.data(), static_cast<sf_count_t>(samples.size()));
        sf_close(file);
    }
    // Puts a new bank in place in which Shot has just this recording, and plays it to its end: the
    // two updates make 0.8 s, more than its 500 ms. When it returns, no sound uses the recording
    // any more.
    static void Play(std::string recording) {
        AudioRuntime::SetBank(SoundBank({{.id = Shot, .lengthMs = 500, .recordings = {std::move(recording)}}}));
        AudioRuntime::Create(Shot)->Start();
        AudioRuntime::Update(0.4f);
        AudioRuntime::Update(0.4f);
    }

    const std::string folder = testing::TempDir();
    LogCapture log;
};

TEST_F(OpenAlOutputTest, ADamagedRecordingIsToldOnceAndSilent) {
    // These four letters open every FLAC file. Nothing follows them, so there is nothing to
    // decode.
    std::ofstream(folder + "sounds/damaged.flac") << "fLaC";
    AudioRuntime::Reset(OpenAlOutput::Open());
    for (int i = 0; i < 3; ++i)
        Play("damaged");
    // Three plays give one error, so the failure has to be remembered.
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
    EXPECT_TRUE(log.Contains("damaged"));
}

TEST_F(OpenAlOutputTest, RecordingsThatNobodyHearsAnyMoreAreForgotten) {
    // Counted in samples: at 16 bits each, five million take ten million bytes.
    constexpr size_t tenMegabytes = 5'000'000;
    AudioRuntime::Reset(OpenAlOutput::Open());
    for (const char* name : {"first", "second", "third", "fourth", "fifth"}) {
        Write(name, std::vector<float>(tenMegabytes));
        Play(name);
        // With its file gone, a recording can be played again only from memory. So an error in the
        // log tells that it was forgotten: the fifth must still be held, the first no longer.
        std::filesystem::remove(folder + "sounds/" + name + ".flac");
    }
    Play("fifth");
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
    Play("first");
    EXPECT_EQ(log.Count(LogLevel::Error), 1) << "it has to be read again";
}

TEST_F(OpenAlOutputTest, ManyLoudSoundsStayWithinFullScale) {
    // The test renders the mix itself, as floats, which can go beyond 1 and so show a mix that is
    // too loud. The device's own limiter is off, or it would hide that. The closing 0 ends the
    // list.
    constexpr ALCint attributes[] = {ALC_FORMAT_TYPE_SOFT,    ALC_FLOAT_SOFT, ALC_FORMAT_CHANNELS_SOFT,
                                     ALC_STEREO_SOFT,         ALC_FREQUENCY,  48000,
                                     ALC_OUTPUT_LIMITER_SOFT, ALC_FALSE,      0};
    Write("tone", std::vector<float>(24000, 0.9f));
    ALCdevice* device = alcLoopbackOpenDeviceSOFT(nullptr);
    AudioRuntime::Reset(OpenAlOutput::OpenOn(device, attributes));
    AudioRuntime::SetBank(SoundBank({{.id = Shot, .lengthMs = 500, .recordings = {"tone"}}}));
    const auto loudestOf = [&](int count) {
        for (int i = 0; i < count; ++i)
            AudioRuntime::Create(Shot)->Start();
        // A sixtieth of a second at 48000 is 800 frames, with two samples each for left and right.
        // That is what is rendered below.
        AudioRuntime::Update(1.0f / 60);
        std::vector<float> heard(2 * 800);
        alcRenderSamplesSOFT(device, heard.data(), 800);
        return std::ranges::max(heard);
    };
    EXPECT_GT(loudestOf(1), 0.5f);
    AudioRuntime::StopAllOf(Shot);
    // Renders one stretch after the stop, so that nothing of the first tone is left in the next
    // measurement.
    loudestOf(0);
    // Eight tones with a peak of 0.9 would reach 7.2 if they were simply added.
    EXPECT_LT(loudestOf(8), 1);
}

TEST(SoundBankTest, IsWrittenAndReadAlike) {
    const SoundEvent event{.id = {{0x46F8B7C5, 0x404C8AD5, 0xB1D783A1, 0xCDAE8F83}},
                           .group = SoundGroup::Voices,
                           .isOneShot = false,
                           .lengthMs = 2000,
                           .volume = 0.5f,
                           .distances = {10, 190},
                           .recordings = {"a", "b"}};
    // The first number is printed as it is, the second with its halves swapped, and the last two
    // from their lowest byte up: 0xB1D783A1 becomes a183-d7b1.
    EXPECT_EQ(ToText(event.id), "46f8b7c5-8ad5-404c-a183-d7b1838faecd");
    std::string file = SoundBank::Write(std::span(&event, 1));
    auto read = SoundBank::Read(std::as_bytes(std::span(file))).Find(event.id);
    ASSERT_TRUE(read);
    // Writing what was read must give the same text again, which compares all written fields at
    // once.
    EXPECT_EQ(SoundBank::Write(std::span(read.get(), 1)), file);
    for (const char* damaged : {"", "[{}]", R"([{"id":"46f8b7c5"}])"})
        EXPECT_THROW(SoundBank::Read(std::as_bytes(std::span(std::string_view(damaged)))), std::runtime_error);
}
