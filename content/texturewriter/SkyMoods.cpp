/*
 * Reads a text of skies into a list of moods, line by line: a "sky" line starts a new mood, and
 * the lines after it set its values until the next such line.
 */
#include "sourcetext/SourceLine.h"
#include "texturewriter/SkyPainter.h"

namespace {

Colour ColourOf(const SourceLine& line) {
    const Vector3 colour = line.Point(1);
    return {colour.x, colour.y, colour.z};
}

// A value that isn't given keeps its default, and one given twice takes the later. The direction
// to the sun may have any length, since PaintSky and SkyColour normalize it.
void Read(const SourceLine& line, SkyMood& mood) {
    const std::string& what = line.Word(0);
    if (what == "sun") mood.towardSun = line.Point(1);
    else if (what == "haze") mood.haze = ColourOf(line);
    else if (what == "zenith") mood.zenith = ColourOf(line);
    else if (what == "lit_clouds") mood.litCloud = ColourOf(line);
    else if (what == "dark_clouds") mood.darkCloud = ColourOf(line);
    else if (what == "glare") mood.glare = ColourOf(line);
    else if (what == "cover") mood.cover = line.Number(1);
    else if (what == "air") mood.air = line.Number(1);
    else if (what == "northern_lights") mood.northernLights = line.Number(1);
    else line.Fail("a sky has no " + what);
}

} // namespace

std::vector<SkyMood> ReadSkies(const std::filesystem::path& file) {
    std::vector<SkyMood> moods;
    for (const SourceLine& line : SourceLine::ReadAll(file)) {
        if (line.Word(0) == "sky") moods.emplace_back().name = line.Word(1);
        else if (moods.empty()) line.Fail("a sky must begin here");
        else Read(line, moods.back());
        // Needs a mood to exist, so the Fail above must not return.
        moods.back().inputs += line.Written() + '\n';
    }
    return moods;
}
