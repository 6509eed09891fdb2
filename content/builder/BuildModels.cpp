#include "builder/BuildModels.h"

#include "modelwriter/ModelReader.h"
#include "texturewriter/TexturePainter.h"
#include "texturewriter/TextureRecipe.h"

#include <fstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

constexpr int FieldsPerRow = 4;

// Puts a painted surface into its field at half its size.
void Place(const engine::Picture& surface, int field, engine::Picture& picture) {
    const int size = picture.width / FieldsPerRow, step = surface.width / size;
    const int left = field % FieldsPerRow * size, top = field / FieldsPerRow * size;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            for (int channel = 0; channel < 4; ++channel) {
                int sum = 0;
                for (int i = 0; i < step * step; ++i)
                    sum += surface.texels[((y * step + i / step) * surface.width + x * step + i % step) * 4 + channel];
                picture.texels[((top + y) * picture.width + left + x) * 4 + channel] =
                    static_cast<uint8_t>(sum / (step * step));
            }
}

void Save(const engine::Picture& picture, const fs::path& path) {
    fs::create_directories(path.parent_path());
    if (!picture.Save(path.string(), true)) throw std::runtime_error(path.string() + " can't be written");
}

std::map<std::string, int> BuildMaterials(const fs::path& file, const fs::path& output) {
    constexpr int Size = 512;
    engine::Picture colours{Size, Size, std::vector<uint8_t>(Size * Size * 4)}, retro = colours;
    std::map<std::string, int> numbers;
    for (const TextureRecipe& recipe : ReadRecipes(file)) {
        const int field = static_cast<int>(numbers.size());
        if (field >= FieldsPerRow * FieldsPerRow) throw std::runtime_error("there are too many materials");
        const PaintedTexture painted = PaintTexture(recipe);
        Place(painted.colours, field, colours);
        Place(painted.retro, field, retro);
        numbers[recipe.name] = field;
    }
    Save(retro, output / "models/materials.png");
    Save(colours, output / "style1/models/materials.png");
    return numbers;
}

void WriteFile(const fs::path& path, const std::vector<std::byte>& bytes) {
    fs::create_directories(path.parent_path());
    std::ofstream out(path, std::ios::binary);
    out.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    if (!out.flush()) throw std::runtime_error(path.string() + " can't be written");
}

} // namespace

void BuildModels(const fs::path& sources, const fs::path& output) {
    const std::map<std::string, int> materials = BuildMaterials(sources / "materials.txt", output);
    for (const auto& entry : fs::directory_iterator(sources)) {
        if (entry.path().extension() != ".models") continue;
        for (const ModelSource& model : ReadModels(entry.path(), materials))
            WriteFile(output / (model.name + ".bytes"), WriteModel(model));
    }
}
