#include "builder/BuildMaps.h"
#include "builder/BuildModels.h"
#include "builder/BuildSounds.h"
#include "builder/BuildTextures.h"
#include "engine/Resources.h"

#include <cstdio>
#include <exception>
#include <filesystem>

// Writes all that the game ships from the sources in one folder into another.
int main(int argumentCount, char** arguments) {
    if (argumentCount != 3) {
        std::fputs("usage: content_builder SOURCES OUTPUT\n", stderr);
        return 2;
    }
    std::filesystem::path sources = arguments[1], output = arguments[2];
    try {
        BuildTextures(sources / "textures", output);
        BuildModels(sources / "models", output);
        BuildSounds(sources / "sounds", sources / "texts/en", output / "sounds");
        engine::Resources::SetContentFolder(output.string()); // levels are put up with their models
        BuildMaps(sources / "maps", output / "maps");
        for (const char* folder : {"config", "texts", "ui"}) { // are used as they stand
            std::filesystem::copy(sources / folder, output / folder,
                                  std::filesystem::copy_options::recursive |
                                      std::filesystem::copy_options::overwrite_existing);
        }
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
