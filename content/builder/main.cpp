#include "builder/BuildMaps.h"
#include "builder/BuildModels.h"
#include "builder/BuildSounds.h"
#include "builder/BuildTextures.h"
#include "builder/SaveFile.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"
#include "mapcompiler/BuildRecord.h"

#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <functional>
#include <memory>
#include <set>
#include <span>
#include <string>
#include <vector>

namespace fs = std::filesystem;

// The folders of code that a tool is made of: its own, those of the tools it uses, and what it includes of the game.
static void AddCodeOf(const fs::path& tool, std::set<fs::path>& folders) {
    const fs::path tools = tool.parent_path(), game = tools.parent_path() / "src";
    if (!folders.insert(tool).second) return;
    for (const auto& entry : fs::directory_iterator(tool)) {
        std::ifstream file(entry.path());
        for (std::string line; std::getline(file, line);) {
            if (!line.starts_with("#include \"")) continue;
            const fs::path included = line.substr(10, line.rfind('"') - 10);
            if (fs::exists(tools / included)) AddCodeOf((tools / included).parent_path(), folders);
            else if (fs::exists(game / included)) folders.insert((game / included).parent_path());
        }
    }
}

// Runs `build` unless what it made last time came from the same files. Those are the sources and the code that reads
// them, so that a change in the rest of the game costs nothing.
static void BuildIfChanged(const fs::path& record, const std::set<fs::path>& folders,
                           const std::function<void()>& build) {
    const std::string key = DigestOf({folders.begin(), folders.end()});
    if (ReadWholeFile(record) == key) return;
    fs::remove(record);
    build();
    SaveFile(std::as_bytes(std::span(key)), record);
}

static void BuildPicturesAndSounds(const fs::path& sources, const fs::path& output) {
    const fs::path tools = sources.parent_path(), code = tools.parent_path() / "src";
    auto build = [&](const char* name, const char* writer, std::set<fs::path> folders,
                     const std::function<void()>& work) {
        folders.insert(tools / "builder");
        AddCodeOf(tools / writer, folders);
        BuildIfChanged(output / (std::string(name) + ".made"), folders, work);
    };
    build("textures", "texturewriter", {sources / "textures"}, [&] { BuildTextures(sources / "textures", output); });
    build("models", "modelwriter",
          {sources / "models", sources / "textures", code / "combat/items", code / "combat/arsenal",
           code / "characters/gunners", code / "characters/sidearm"}, // whose steps the figures follow
          [&] { BuildModels(sources / "models", output); });
    build("sounds", "soundwriter", {sources / "sounds", sources / "texts"},
          [&] { BuildSounds(sources / "sounds", sources / "texts/en", output / "sounds"); });
}

// Levels are put up with their models, but nobody looks at them here.
static std::shared_ptr<engine::Texture2D> OneTexel(const std::string&) {
    return std::make_shared<engine::Texture2D>(1, 1, engine::TextureFormat::RGBA32);
}

static void BuildLevels(const fs::path& sources, const fs::path& output, const std::set<std::string>& only = {}) {
    engine::Resources::SetContentFolder(output.string());
    engine::Resources::Register<engine::Texture2D, &OneTexel>();
    BuildMaps(sources / "maps", output / "maps", only);
}

// Writes all that the game ships from the sources in one folder into another, or only the named levels, for whoever is
// at work on one.
int main(int argumentCount, char** arguments) {
    if (argumentCount < 3) {
        std::fputs("usage: content_builder SOURCES OUTPUT [LEVEL...]\n", stderr);
        return 2;
    }
    fs::path sources = arguments[1], output = arguments[2];
    try {
        if (argumentCount > 3) {
            BuildLevels(sources, output, {arguments + 3, arguments + argumentCount});
            return 0;
        }
        BuildPicturesAndSounds(sources, output);
        for (const char* folder : {"config", "texts", "ui"}) { // are used as they stand
            fs::copy(sources / folder, output / folder,
                     fs::copy_options::recursive | fs::copy_options::overwrite_existing);
        }
        BuildLevels(sources, output); // last: with a mistake in one of them all else is there
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
