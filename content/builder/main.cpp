#include "builder/BuildMaps.h"
#include "builder/BuildModels.h"
#include "builder/BuildSounds.h"
#include "builder/BuildTextures.h"
#include "builder/ToolCode.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"
#include "modelwriter/ModelWriter.h"
#include "toolkit/ContentPart.h"

#include <cstdio>
#include <exception>
#include <filesystem>
#include <memory>
#include <set>
#include <string>
#include <vector>

namespace fs = std::filesystem;

static void BuildPicturesAndSounds(const fs::path& sources, const fs::path& output, const ContentCache& cache) {
    const fs::path code = sources.parent_path() / "builder";
    ContentPart textures(output, "textures", DigestOfTool(code / "BuildTextures.cpp"), cache);
    BuildTextures(sources / "textures", textures);
    textures.Finish();
    ContentPart models(output, "models", DigestOfTool(code / "BuildModels.cpp"), cache);
    BuildModels(sources / "models", models);
    models.Finish();
    ContentPart sounds(output / "sounds", "sounds", DigestOfTool(code / "BuildSounds.cpp"), cache);
    BuildSounds(sources / "sounds", sources / "texts/en", sounds);
    sounds.Finish();
}

// Nobody looks at levels here, and nothing stops at a model: all look like one small box.
static std::shared_ptr<engine::Texture2D> OneTexel(const std::string&) {
    return std::make_shared<engine::Texture2D>(1, 1, engine::TextureFormat::RGBA32);
}
static std::shared_ptr<engine::RawFile> SmallBox(const std::string&) {
    static const std::vector<std::byte> file = [] {
        ModelSource box;
        box.shape.AddBox({}, {-1, -1, -1}, {1, 1, 1});
        return WriteModel(box);
    }();
    return std::make_shared<engine::RawFile>(file);
}

static void BuildLevels(const fs::path& sources, const fs::path& output, const ContentCache& cache,
                        const std::set<std::string>& only = {}) {
    engine::Resources::SetContentFolder(output.string());
    engine::Resources::Register<engine::Texture2D, &OneTexel>();
    engine::Resources::Register<engine::RawFile, &SmallBox>();
    BuildMaps(sources / "maps", output / "maps", cache, only);
}

constexpr uintmax_t CacheSize = 2'000'000'000; // three times what all of the game takes

// Writes all that the game ships from the sources in one folder into another. Only the named levels for whoever is at
// work on one, and all but the levels for `models`.
int main(int argumentCount, char** arguments) {
    if (argumentCount < 3) {
        std::fputs("usage: content_builder SOURCES OUTPUT [models | LEVEL...]\n", stderr);
        return 2;
    }
    const fs::path sources = arguments[1], output = arguments[2];
    const std::set<std::string> only{arguments + 3, arguments + argumentCount};
    const bool isForModels = only.contains("models");
    try {
        const ContentCache cache(ContentCache::UsualFolder());
        if (only.empty() || isForModels) {
            BuildPicturesAndSounds(sources, output, cache);
            for (const char* folder : {"config", "texts", "ui"}) { // are used as they stand
                fs::copy(sources / folder, output / folder,
                         fs::copy_options::recursive | fs::copy_options::overwrite_existing);
            }
        }
        if (!isForModels) BuildLevels(sources, output, cache, only); // last: with a mistake in one all else is there
        cache.Trim(CacheSize);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
