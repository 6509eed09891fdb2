/*
 * Plays sounds of the game into memory instead of a device and prints how loud they are. Measuring
 * takes the place of the game's sound output and passes the sounds of each frame on to several
 * Ears, which render them with OpenAL and feed a Loudness. Depending on the arguments, main runs
 * this over a written play, over places in a level or over single recordings. The macro must stand
 * before alext.h is included, or the loopback functions aren't declared.
 */
#define AL_ALEXT_PROTOTYPES
#include "assets/sounds/SoundEventCatalogue.h"
#include "engine/audio/AudioRuntime.h"
#include "engine/audio/OpenAlOutput.h"
#include "engine/audio/SoundOutput.h"
#include "entities/GameState.h"
#include "player/PlayerEntity.h"
#include "sound/Loudness.h"
#include "support/player/PlayersBody.h"
#include "support/player/ScriptedPlayer.h"
#include "support/RunFolder.h"
#include "support/ShippedGame.h"
#include "support/WrittenPlay.h"
#include "world/navigation/NavigationGraph.h"

#include <AL/alext.h>
#include <algorithm>
#include <fmt/format.h>
#include <fstream>
#include <map>
#include <memory>
#include <set>
#include <sndfile.h>
#include <string>

namespace {

// 800 samples for each side, as much as a sixtieth of a second holds.
constexpr int FrameSamples = Loudness::Rate / 60;

// Hears sounds without a device. Unless it is limited as a device does, what is louder than full scale stays so.
class Ears {
public:
    explicit Ears(bool isLimited = false) {
        // Pairs of name and value, ended by 0. Samples are floats so that values beyond full scale
        // survive, and HRTF is off so that it doesn't colour what is measured.
        const ALCint attributes[] = {ALC_FORMAT_TYPE_SOFT,
                                     ALC_FLOAT_SOFT,
                                     ALC_FORMAT_CHANNELS_SOFT,
                                     ALC_STEREO_SOFT,
                                     ALC_FREQUENCY,
                                     Loudness::Rate,
                                     ALC_OUTPUT_LIMITER_SOFT,
                                     isLimited,
                                     ALC_HRTF_SOFT,
                                     ALC_FALSE,
                                     0};
        device = alcLoopbackOpenDeviceSOFT(nullptr);
        output = engine::OpenAlOutput::OpenOn(device, attributes);
        // Remembered right after opening, because several Ears exist at once and each has to find
        // its own context again.
        context = alcGetCurrentContext();
    }
    ~Ears() {
        // The output is taken down with its own context current, not that of whichever Ears were
        // used last.
        alcMakeContextCurrent(context);
        output.reset();
    }
    Ears(const Ears&) = delete;
    Ears& operator=(const Ears&) = delete;

    Loudness loudness;
    std::vector<float> samples;

    // Renders one frame of the given sounds. The order matters: choose the context, load, play,
    // render, and only then measure what came out.
    void Hear(std::span<const engine::HeardSound> sounds, float echo) {
        alcMakeContextCurrent(context);
        for (const engine::HeardSound& sound : sounds)
            output->Load(sound.recording); // frames come faster here than long recordings are read
        output->Play(sounds, echo);
        // Room for both sides, 1600 floats, whereas the call below counts pairs and gets 800. The
        // next frame overwrites them.
        samples.resize(2 * FrameSamples);
        alcRenderSamplesSOFT(device, samples.data(), FrameSamples);
        loudness.Feed(samples);
    }

private:
    ALCdevice* device;
    ALCcontext* context;
    std::unique_ptr<engine::OpenAlOutput> output;
};

// A recording's name without the number of its take.
std::string KindOf(const std::string& recording) {
    // "step12" becomes "step". For a name of digits only, npos + 1 wraps round to 0 and the result
    // is empty.
    return recording.substr(0, recording.find_last_not_of("0123456789") + 1);
}

// What a run sounded like: all of it, and each kind of recording for itself.
struct Measured {
    Ears all, limited{true};
    // Ears can't be copied, so they are made in place by the map's operator[].
    std::map<std::string, Ears> kinds;
    std::vector<float> recording;
};

class Measuring final : public engine::SoundOutput {
public:
    explicit Measuring(Measured& result) : measured(result) {}

    // Nothing to do, since Ears load each recording just before they play it.
    void Load(const std::string&) override {}
    void Play(std::span<const engine::HeardSound> sounds, float echo) override {
        measured.all.Hear(sounds, echo);
        measured.limited.Hear(sounds, echo);
        // Has to follow the call of Hear above, which fills these samples for this frame alone.
        std::ranges::copy(measured.limited.samples, std::back_inserter(measured.recording));
        std::map<std::string, std::vector<engine::HeardSound>> byKind;
        for (const engine::HeardSound& sound : sounds)
            byKind[KindOf(sound.recording)].push_back(sound);
        // A kind gets its Ears in the frame in which it is first heard, so the silence before that
        // isn't in its figures.
        for (const auto& [kind, unused] : byKind)
            measured.kinds[kind];
        // Goes through all kinds heard so far, not just those of this frame. For a silent one
        // byKind gives an empty list, so its Ears go on in time and hear sounds end and echoes
        // fade.
        for (auto& [kind, ears] : measured.kinds)
            ears.Hear(byKind[kind], echo);
    }

private:
    Measured& measured;
};

void Save(const std::vector<float>& samples, const char* path) {
    SF_INFO info{.frames = 0,
                 .samplerate = Loudness::Rate,
                 .channels = 2,
                 .format = SF_FORMAT_WAV | SF_FORMAT_FLOAT,
                 .sections = 0,
                 .seekable = 0};
    SNDFILE* file = sf_open(path, SFM_WRITE, &info);
    // Counts single floats and not pairs, hence the whole size.
    if (file) sf_write_float(file, samples.data(), static_cast<sf_count_t>(samples.size()));
    // A file that fails only when it is closed is reported, too. One that was never opened isn't
    // closed.
    if (!file || sf_close(file) != 0) fmt::print(stderr, "{} can't be written\n", path);
}

void Print(const std::string& name, const Loudness& loudness) {
    fmt::print("{:28} loudest {:6.1f}  whole {:6.1f}  peak {:6.1f}\n", name, loudness.Loudest(), loudness.Whole(),
               loudness.Peak());
}

int MeasurePlay(const std::string& path, const char* recording) {
    Measured measured;
    // Handed to the play as a callback, so that the play decides when the listening begins.
    const auto begin = [&] { engine::AudioRuntime::SetOutput(std::make_unique<Measuring>(measured)); };
    const std::string mistake = RunWrittenPlay(path, {.reloads = 0, .begins = begin});
    // The figures are printed even if the play ended with a mistake; that shows in the text after
    // them and in the exit code 1.
    for (const auto& [kind, ears] : measured.kinds)
        Print(kind, ears.loudness);
    Print("all", measured.all.loudness);
    Print("all, as a device limits it", measured.limited.loudness);
    if (recording) Save(measured.recording, recording);
    if (!mistake.empty()) fmt::print("{}\n", mistake);
    return mistake.empty() ? 0 : 1;
}

// Listens at places all over the level, where nobody does anything.
void MeasureLevel(const std::string& map) {
    constexpr size_t places = 16;
    constexpr float hardlyHeard = -65;
    ShippedGame game(map);
    ScriptedPlayer player(game);
    if (!game.WaitFor(map)) return fmt::print("{:16} doesn't load\n", map);
    // The films come before the output is exchanged below, so they aren't measured.
    player.SitThroughFilms(60, true);
    player.fights.defendsHimself = false;
    player.hands.isInvulnerable = true;
    PlayersBody().moveKind = MoveKind::NoClip; // exits don't take him
    Measured measured;
    engine::AudioRuntime::SetOutput(std::make_unique<Measuring>(measured));
    const NavNodeSet* nodes = Navigation().GetNodes();
    for (size_t i = 0; i < places && IsInPlay(); ++i) {
        // Spreads the places evenly over the list: of 160 nodes it takes 0, 10, 20 and so on to
        // 150. With fewer than 16 some come twice, and without any he stays where he is.
        if (nodes && nodes->Count() > 0) player.hands.PutAt(nodes->nodes[i * nodes->nodes.size() / places].position);
        player.hands.Wait(2);
    }
    const Loudness& heard = measured.all.loudness;
    fmt::print("{:16} usual {:6.1f}  loudest {:6.1f}  silent for {:4.1f} s\n", map, heard.Usual(), heard.Loudest(),
               heard.LongestBelow(hardlyHeard));
}

// Each sound whose recordings' names begin like that, as loud as at the listener's ear: in all its takes, or for as
// long as it may go on.
void MeasureRecordings(const std::string& beginning) {
    constexpr const char* quietPlace = "workshop_0";
    constexpr int times = 8, second = 60, longest = 60;
    ShippedGame game(quietPlace);
    if (!game.WaitFor(quietPlace)) return;
    // A set, so that an entry with several names is measured once.
    std::set<int32_t> entries; // some have several names
    for (const auto& [name, entry] : SoundEventCatalogue::EventsByName())
        entries.insert(entry);
    for (int32_t entry : entries) {
        const auto sound = engine::AudioRuntime::Create(SoundEventCatalogue::Entry(entry));
        if (!sound || sound->Event().recordings.empty()) continue;
        const std::string& first = sound->Event().recordings.front();
        // The name of the first recording decides for the whole event, and its kind is the one
        // printed at the end.
        if (!first.starts_with(beginning)) continue;
        // New for each sound, so that nothing of the one before is in its figures.
        Measured measured;
        engine::AudioRuntime::SetOutput(std::make_unique<Measuring>(measured));
        sound->staysAtListener = true;
        // What loops, and music, is started once and heard for 3600 frames. Anything else is
        // started eight times, 60 frames apart, so that different takes can come up.
        const bool goesOn = !sound->Event().isOneShot || sound->Event().group == engine::SoundGroup::Music;
        for (int i = 0; i < (goesOn ? 1 : times); ++i) {
            sound->Start();
            game.Frames(goesOn ? longest * second : second);
        }
        sound->Stop();
        Print(KindOf(first), measured.kinds.at(KindOf(first)).loudness);
    }
}

} // namespace

// measure_sound FILE.play [FILE.wav]: how loud each kind of sound is in a written play, and its recording.
// measure_sound FOLDER/[NAME] ...: how loud those recordings are.
// measure_sound LEVEL ...: how loud those levels are where nothing happens.
int main(int count, char** arguments) {
    const RunFolder folder;
    const std::string first = count > 1 ? arguments[1] : "";
    // Without arguments the usage goes to stderr, and the comma makes 2 the exit code.
    if (first.empty())
        return fmt::print(stderr, "measure_sound FILE.play [FILE.wav], or FOLDER/[NAME] ..., or LEVEL ...\n"), 2;
    if (first.ends_with(".play")) return MeasurePlay(first, count > 2 ? arguments[2] : nullptr);
    for (int i = 1; i < count; ++i) {
        const std::string name = arguments[i];
        // The slash tells the two apart: "weapons/" measures recordings, "amber_2" a level. Both
        // kinds may be mixed in one call.
        name.find('/') == name.npos ? MeasureLevel(name) : MeasureRecordings(name);
    }
    return 0;
}
