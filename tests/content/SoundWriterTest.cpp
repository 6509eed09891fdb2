/*
 * Writes short recipes to a temporary file, reads them back as SoundRecipe objects and judges the
 * signals they make by loudness and length. Speech is tried alone through Speak and then as whole
 * recordings, which AddRecordings derives from the cue lists and the English texts.
 */
#include "soundwriter/SoundRecipe.h"
#include "soundwriter/SpokenLines.h"
#include "soundwriter/VoiceMaker.h"
#include "sourcetext/SourceError.h"
#include "world/speech/CueScriptPlayer.h"

#include <algorithm>
#include <fstream>
#include <gtest/gtest.h>

namespace {

std::vector<SoundRecipe> Read(const std::string& text) {
    // Each call overwrites the same file. The stream is a temporary that closes at the end of its
    // statement, so the text is complete on disk before ReadAll opens it.
    const std::filesystem::path file = std::filesystem::path(testing::TempDir()) / "test.sounds";
    std::ofstream(file) << text;
    return SoundRecipe::ReadAll(file);
}

// The largest absolute sample from "from" up to but not including "to". An empty range gives 0,
// and an index past the end throws.
float Loudest(const Signal& signal, size_t from, size_t to) {
    float loudest = 0;
    for (size_t i = from; i < to; ++i)
        loudest = std::max(loudest, std::fabs(signal.at(i)));
    return loudest;
}

} // namespace

TEST(SoundWriterTest, TakesDifferAndStayTheSame) {
    const auto recipes = Read("effect steps/stone 839 wind takes=2 loud=0.5\n  noise 0 0.2 fall=0.05 # the heel\n"
                              "music song music_calm\n  notes 0 2 A3 . step=0.1\n");
    ASSERT_EQ(recipes.size(), 2u);
    // An event may be given by number or by name: 839 stays as it is, and "wind" is looked up and
    // becomes 1532.
    EXPECT_EQ(recipes[0].events, (std::vector<int32_t>{839, 1532}));
    EXPECT_EQ(recipes[0].TakeName(1), "steps/stone2");
    const Signal first = recipes[0].Make(0);
    EXPECT_EQ(first, recipes[0].Make(0));
    EXPECT_NE(first, recipes[0].Make(1));
    EXPECT_GT(Loudest(first, 0, 1000), 5 * Loudest(first, first.size() - 1000, first.size()));
    EXPECT_LT(Loudest(first, 0, first.size()), 1);
    EXPECT_EQ(recipes[1].Make(0).size() / 2, SamplesIn(0.4f) + 1) << "for both ears";
}

TEST(SoundWriterTest, LoopsHaveNoSeam) {
    const Signal hum = Read("ambience hum hum loop=1\n  tone 0 2 from=100\n")[0].Make(0);
    // The largest jump between neighbouring samples inside the hum. The jump from the last sample
    // back to the first may hardly exceed it, or each round would click.
    float step = 0;
    for (size_t i = 1; i < hum.size(); ++i)
        step = std::max(step, std::fabs(hum[i] - hum[i - 1]));
    EXPECT_LE(std::fabs(hum.front() - hum.back()), step * 1.5f);
    // Silence would pass the check for a seam too, so the hum must also be heard from its start.
    EXPECT_GT(Loudest(hum, 0, 441), 0.1f);
}

TEST(SoundWriterTest, SpeechLastsAsLongAsItsWords) {
    // The fixed seed makes every run alike. All the calls draw from this one generator, so their
    // order affects the speech they get.
    std::mt19937 random(1);
    const auto secondsOf = [&](std::string_view text) {
        const Signal speech = Speak({std::string(text), {}, 3}, random);
        // For empty text the size is 0, and the minimum keeps the subtraction from wrapping
        // around.
        EXPECT_LT(Loudest(speech, speech.size() - std::min<size_t>(speech.size(), 100), speech.size()), 0.05f) << text;
        return static_cast<float>(speech.size()) / SampleRate;
    };
    EXPECT_EQ(secondsOf(""), 0);
    EXPECT_NEAR(secondsOf("Really?"), 0.5, 0.25);
    EXPECT_NEAR(secondsOf("They pay for honest work at the gate."), 2.3, 0.6);
    EXPECT_NEAR(secondsOf("Rockets. Don't fire them indoors."), 2.2, 0.6);
    EXPECT_LE(secondsOf("Whoever has so much to say that nobody listens any more must hurry, or be sent away."), 3.01);
}

TEST(SoundWriterTest, RecordingsSaySubtitlesAtTheirTimes) {
    std::vector<SoundRecipe> recipes = Read("voice talk/there_is_amber talk/there_is_amber force=0.7\n  dull 2000\n");
    AddRecordings(recipes, "content/sources/texts/en");
    EXPECT_EQ(recipes.size(), AllCueLists().size()) << "one that has a recipe keeps it";
    const Signal signal = recipes[0].Make(0);
    ASSERT_EQ(recipes[0].spoken.size(), 4u);
    for (const SpokenText& said : recipes[0].spoken) {
        EXPECT_EQ(said.speaker.force, 0.7f);
        // The silence before a text is cut to what there is: one that starts at 0.05 s is checked
        // over 0.05 s, and one at 0 over nothing.
        const size_t start = SamplesIn(said.start), silence = std::min(start, SamplesIn(0.1f));
        EXPECT_LT(Loudest(signal, start - silence, start), 0.02f) << said.text;
        EXPECT_GT(Loudest(signal, start, start + SamplesIn(0.3f)), 0.1f) << said.text;
    }
}

TEST(SoundWriterTest, MistakesNameTheirLine) {
    for (const char* text : {"\nnoise 0 1\n", "\neffect a no_such_event\n", "\neffect a 1\n"}) {
        try {
            // The recipes are made as well as read, since a mistake may come to light at either
            // step. The third text has a proper head, so there the unknown "howl" has to fail.
            for (const SoundRecipe& recipe : Read(std::string(text) + "  howl 0 1\n"))
                recipe.Make(0);
            FAIL() << text;
        } catch (const SourceError& error) {
            EXPECT_NE(std::string(error.what()).find("test.sounds"), std::string::npos) << error.what();
        }
    }
    EXPECT_THROW(Read("effect a 1\n  notes 0 1 C#\n")[0].Make(0), SourceError) << "it needs an octave";
}
