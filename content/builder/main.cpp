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
#include <functional>
#include <memory>
#include <set>
#include <span>
#include <string>
#include <vector>

namespace fs = std::filesystem;

// Runs `build` unless what it made last time came from the same files. Those are the sources and the code that reads
// them, so that a change in the rest of the game costs nothing.
static void BuildIfChanged(const fs::path& record, const std::vector<fs::path>& folders,
                           const std::function<void()>& build) {
    const std::string key = DigestOf(folders);
    if (ReadWholeFile(record) == key) return;
    fs::remove(record);
    build();
    SaveFile(std::as_bytes(std::span(key)), record);
}

static void BuildPicturesAndSounds(const fs::path& sources, const fs::path& output) {
    const fs::path tools = sources.parent_path(), code = tools.parent_path() / "src";
    auto build = [&](const char* name, std::vector<fs::path> folders, const std::function<void()>& work) {
        for (const fs::path& folder : {tools / "builder", code / "foundation", code / "engine", code / "assets"})
            folders.push_back(folder);
        BuildIfChanged(output / (std::string(name) + ".made"), folders, work);
    };
    build("textures", {sources / "textures", tools / "texturewriter"},
          [&] { BuildTextures(sources / "textures", output); });
    build("models",
          {sources / "models", sources / "textures", tools / "texturewriter", tools / "modelwriter",
           code / "characters/armed", code / "combat/items", code / "combat/weapons"},
          [&] { BuildModels(sources / "models", output); });
    build("sounds", {sources / "sounds", sources / "texts", tools / "soundwriter", code / "world/speech"},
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
