#pragma once

#include "foundation/Vector.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <tuple>
#include <vector>

struct FT_FaceRec_;
struct FT_LibraryRec_;

namespace engine {

class Texture2D;

enum class FontWeight { Regular, Bold };

// The letters of the UI in two weights, drawn at the sizes they are used at and kept side by side in one texture.
// Without the files `fonts/regular.ttf` and `fonts/bold.ttf` they take room but show nothing.
class Font {
public:
    // In parts of a font's size.
    static constexpr float CapHeight = 0.71f, LineHeight = 1.25f;

    struct Glyph {
        Vector2 texel, size; // in the texture; no size: nothing to draw
        Vector2 offset;      // from the pen on the base line to the picture's upper left corner, y down
    };

    Font();
    ~Font();
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;

    // How far the pen goes on after a letter, in parts of the font's size.
    float Advance(char32_t letter, FontWeight weight);
    const Glyph& Find(char32_t letter, FontWeight weight, int pixels);

    // Before the letters of a frame are looked for: makes room when the last frame found none.
    void BeginFrame();
    // With all letters found so far. The texel at (0.5, 0.5) is plain white.
    const std::shared_ptr<Texture2D>& Texture();

private:
    struct Face {
        std::vector<std::byte> file; // the library reads from it as long as the face lives
        FT_FaceRec_* face = nullptr;
        std::map<char32_t, float> advances;
    };

    void OpenFace(FontWeight weight, const char* path);
    Glyph Draw(FT_FaceRec_* face, char32_t letter, int pixels);
    void Clear();

    FT_LibraryRec_* library = nullptr;
    std::array<Face, 2> faces;
    std::map<std::tuple<char32_t, FontWeight, int>, Glyph> glyphs;

    std::shared_ptr<Texture2D> texture;
    std::vector<uint8_t> texels;
    int rowTop = 0, rowHeight = 0, rowEnd = 0; // the row of glyphs being filled
    bool hasNewGlyphs = true, isFull = false;
};

} // namespace engine
