/*
 * Puts pictures of models side by side on one sheet. DrawSheet reads the sources, then goes
 * through the words in order: some change the clothes or the angle, the others are looked up by
 * Find, drawn once for each entry of Views and blended onto the sheet by Copy. Clothes and angle
 * hold until a later word replaces them, so the order of the words matters.
 */
#include "modelwriter/ModelPicture.h"
#include "modelwriter/ModelReader.h"
#include "modelwriter/Outfits.h"

#include <algorithm>
#include <cstdio>
#include <exception>

// Draws models without the game's renderer, each from two sides and in both visual styles: for looking at them while
// their source is being written. Words joined by + are drawn together, and @12 shows frame 12:
//
//     model_picture content/sources/models out.png items/shells characters/thug/head+characters/thug/legs@335
//
// Two sorts of words change what follows: outfit=a/work dresses people, and turn=90 shows all from another side.

namespace {

constexpr int Size = 320, ViewsPerModel = 3, ModelsPerRow = 3;

// The pointers lead into the given models, which must outlive the result and stay unmoved. An
// unknown name throws and so ends the whole run.
std::vector<const ModelSource*> Find(const std::vector<ModelSource>& models, std::string names) {
    std::vector<const ModelSource*> found;
    // Each round cuts off the first name with its +; the last one has no + and empties the string.
    for (size_t end; !names.empty(); names.erase(0, end == names.npos ? end : end + 1)) {
        end = names.find('+');
        const auto model = std::ranges::find(models, "models/" + names.substr(0, end), &ModelSource::name);
        if (model == models.end()) throw std::runtime_error("there is no model " + names.substr(0, end));
        found.push_back(&*model);
    }
    return found;
}

void Copy(const engine::Picture& from, engine::Picture& to, int left, int top) {
    for (int y = 0; y < from.height; ++y)
        for (int x = 0; x < from.width; ++x) {
            const uint8_t* source = from.At(x, y);
            uint8_t* target = to.At(left + x, top + y);
            constexpr int ground[] = {62, 68, 80, 255};
            // Blends by the source's opacity: 200 at opacity 128 over a ground of 62 gives 131.
            // The fourth channel is then overwritten, so the sheet is opaque throughout.
            for (int i = 0; i < 4; ++i)
                target[i] = static_cast<uint8_t>((source[i] * source[3] + ground[i] * (255 - source[3])) / 255);
            target[3] = 255;
        }
}

struct View {
    float yaw;
    bool isPlain;
};
// Two coloured views 150 degrees apart, then the plain style from the same angle as the first, so
// that the two styles can be compared.
constexpr View Views[ViewsPerModel] = {{25, false}, {-125, false}, {25, true}};

engine::Picture DrawSheet(const std::filesystem::path& sources, const std::vector<std::string>& words) {
    const std::vector<Materials> pictures = ReadAllMaterials(sources);
    const Outfits outfits(sources / "clothes.txt", pictures);
    const Figures figures = ReadAllFigures(sources);
    const std::vector<ModelSource> models = ReadAllModels(sources, pictures, figures);
    ModelPicture::Skins colours, plain;
    // Sets both styles of a skin together, replacing what it wore before. The loop below gives
    // each skin its own picture first, and outfits put theirs over it later.
    const auto wear = [&](const std::string& skin, const Materials::Pictures& arranged) {
        colours[skin] = arranged.colours;
        plain[skin] = arranged.plain;
    };
    for (const Materials& picture : pictures)
        wear(picture.Skin(), picture.Arrange());

    constexpr std::string_view dressing = "outfit=", turning = "turn=";
    // The sheet needs its size before anything is drawn, so words that set something are left out
    // of the count by their equals sign.
    const auto count = static_cast<int>(
        std::ranges::count_if(words, [](const std::string& word) { return word.find('=') == std::string::npos; }));
    // Rounded up, so 4 models take 2 rows, on a sheet of 2880 by 640. Fewer than 3 models make it
    // narrower.
    const int rows = (count + ModelsPerRow - 1) / ModelsPerRow;
    const int width = std::min(count, ModelsPerRow) * ViewsPerModel * Size, height = rows * Size;
    engine::Picture sheet = engine::Picture::Empty(width, height);
    int drawn = 0;
    float turn = 0;
    for (const std::string& word : words) {
        if (word.starts_with(dressing)) {
            wear("models/people", outfits.Picture(word.substr(dressing.size())));
            continue;
        }
        if (word.starts_with(turning)) {
            // Replaces the earlier turn rather than adding to it: turn=90 followed by turn=0 is
            // back at the usual views.
            turn = std::stof(word.substr(turning.size()));
            continue;
        }
        const size_t at = word.find('@');
        const int frame = at == std::string::npos ? 0 : std::stoi(word.substr(at + 1));
        const auto group = Find(models, word.substr(0, at));
        for (int i = 0; i < ViewsPerModel; ++i) {
            const ModelPicture picture{.size = Size, .yaw = Views[i].yaw + turn, .pitch = 8, .frame = frame};
            // The fifth model has drawn = 4, so it stands in the second column of the second row,
            // and its last view starts at (1 * 3 + 2) * 320 = 1600 from the left and 320 from the
            // top.
            Copy(picture.Draw(group, Views[i].isPlain ? plain : colours), sheet,
                 (drawn % ModelsPerRow * ViewsPerModel + i) * Size, drawn / ModelsPerRow * Size);
        }
        // Only drawn models move on to the next place; the words skipped above leave no gap.
        ++drawn;
    }
    return sheet;
}

} // namespace

int main(int argumentCount, char** arguments) {
    if (argumentCount < 4) {
        std::fputs("usage: model_picture SOURCES OUTPUT.png MODEL...\n", stderr);
        return 2;
    }
    // Unknown models and numbers that can't be parsed arrive here as exceptions and end with 1, as
    // a failed save does.
    try {
        return DrawSheet(arguments[1], {arguments + 3, arguments + argumentCount}).Save(arguments[2]) ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
