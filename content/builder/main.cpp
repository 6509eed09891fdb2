#include "builder/BuildMaps.h"
#include "builder/BuildModels.h"
#include "builder/BuildSounds.h"
#include "builder/BuildTextures.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"

#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <memory>
#include <set>
#include <sstream>
#include <string>
#include <vector>

#include <fmt/format.h>

// Pictures, models and sounds are made anew only when one of their sources or this program has changed.
static std::string KeyOf(const std::vector<std::filesystem::path>& folders) {
    std::set<std::string> files;
    auto add = [&](const std::filesystem::path& file) {
        files.insert(fmt::format("{} {} {}\n", file.string(), std::filesystem::file_size(file),
                                 std::filesystem::last_write_time(file).time_since_epoch().count()));
    };
    add(std::filesystem::read_symlink("/proc/self/exe"));
    for (const std::filesystem::path& folder : folders) {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.is_regular_file()) add(entry.path());
    }
    return fmt::format("{}", fmt::join(files, ""));
}

// Levels are put up with their models, but nobody looks at them here.
static std::shared_ptr<engine::Texture2D> OneTexel(const std::string&) {
    return std::make_shared<engine::Texture2D>(1, 1, engine::TextureFormat::RGBA32);
}

static void BuildLevels(const std::filesystem::path& sources, const std::filesystem::path& output,
                        const std::set<std::string>& only = {}) {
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
    std::filesystem::path sources = arguments[1], output = arguments[2];
    try {
        if (argumentCount > 3) {
            BuildLevels(sources, output, {arguments + 3, arguments + argumentCount});
            return 0;
        }
        const std::string key =
            KeyOf({sources / "textures", sources / "models", sources / "sounds", sources / "texts"});
        if (std::ostringstream made; !(made << std::ifstream(output / "made.key").rdbuf()) || made.str() != key) {
            BuildTextures(sources / "textures", output);
            BuildModels(sources / "models", output);
            BuildSounds(sources / "sounds", sources / "texts/en", output / "sounds");
            std::ofstream(output / "made.key") << key;
        }
        for (const char* folder : {"config", "texts", "ui"}) { // are used as they stand
            std::filesystem::copy(sources / folder, output / folder,
                                  std::filesystem::copy_options::recursive |
                                      std::filesystem::copy_options::overwrite_existing);
        }
        BuildLevels(sources, output); // last: with a mistake in one of them all else is there
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
