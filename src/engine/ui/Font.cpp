/*
 * Draws letters with FreeType when they are first asked for and packs them in rows into an atlas
 * kept in memory. Find() hands out the remembered glyph or has it drawn, and Texture() uploads the
 * texels only if something changed since the last upload. When a glyph finds no room, the atlas is
 * emptied no sooner than in BeginFrame(), so places handed out during a frame stay valid until it
 * ends.
 */
#include "engine/ui/Font.h"

#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"
#include "foundation/Log.h"

#include <algorithm>
#include <ft2build.h>
#include FT_FREETYPE_H

namespace engine {

static constexpr int AtlasSize = 1024;

Font::Font()
    : texture(std::make_shared<Texture2D>(AtlasSize, AtlasSize, TextureFormat::Alpha8)), texels(AtlasSize * AtlasSize) {
    texture->SetWrapMode(TextureWrapMode::Clamp);
    if (FT_Init_FreeType(&library) != 0) library = nullptr;
    OpenFace(FontWeight::Regular, "fonts/regular.ttf");
    OpenFace(FontWeight::Bold, "fonts/bold.ttf");
    Clear();
}

Font::~Font() {
    // The file bytes the faces read from are still there, since members are destroyed after this
    // body.
    if (library) FT_Done_FreeType(library); // with its faces
}

void Font::OpenFace(FontWeight weight, const char* path) {
    Face& target = faces[static_cast<size_t>(weight)];
    auto file = Resources::ReadFile(path);
    if (!library || !file) return LogOnce(LogLevel::Warning, std::string(path) + " is missing: texts stay invisible");
    target.file = std::move(*file);
    const auto* bytes = reinterpret_cast<const FT_Byte*>(target.file.data());
    if (FT_New_Memory_Face(library, bytes, static_cast<FT_Long>(target.file.size()), 0, &target.face) != 0) {
        target.face = nullptr;
        LogError("{} is no font: texts stay invisible", path);
    }
}

float Font::Advance(char32_t letter, FontWeight weight) {
    Face& face = faces[static_cast<size_t>(weight)];
    // Half the size stands in for a letter that can't be loaded. Unscaled metrics are in font
    // units: 1229 of 2048 units make 0.6.
    auto [found, isNew] = face.advances.try_emplace(letter, 0.5f);
    if (isNew && face.face && FT_Load_Char(face.face, letter, FT_LOAD_NO_SCALE) == 0)
        found->second = static_cast<float>(face.face->glyph->metrics.horiAdvance) / face.face->units_per_EM;
    return found->second;
}

const Font::Glyph& Font::Find(char32_t letter, FontWeight weight, int pixels) {
    // Empty glyphs are remembered too, so a letter that failed is not tried again before Clear().
    auto [found, isNew] = glyphs.try_emplace({letter, weight, pixels});
    FT_Face face = faces[static_cast<size_t>(weight)].face;
    if (isNew && face) found->second = Draw(face, letter, pixels);
    return found->second;
}

Font::Glyph Font::Draw(FT_Face face, char32_t letter, int pixels) {
    constexpr int gap = 1;
    if (FT_Set_Pixel_Sizes(face, 0, pixels) != 0 ||
        FT_Load_Char(face, letter, FT_LOAD_RENDER | FT_LOAD_TARGET_LIGHT) != 0)
        return {};
    const FT_Bitmap& picture = face->glyph->bitmap;
    const int width = static_cast<int>(picture.width), height = static_cast<int>(picture.rows);
    if (rowEnd + width + gap > AtlasSize) {
        // The next row starts below the tallest glyph of this one.
        rowTop += rowHeight + gap;
        rowEnd = rowHeight = 0;
    }
    // With rowTop at 1000, a glyph 30 high would end at 1030 and is refused.
    if (width > AtlasSize || rowTop + height > AtlasSize) {
        isFull = true;
        return {};
    }
    for (int y = 0; y < height; ++y)
        std::copy_n(&picture.buffer[y * picture.pitch], width, &texels[(rowTop + y) * AtlasSize + rowEnd]);

    // FreeType counts bitmap_top upwards from the base line, so the minus makes it y down.
    const Glyph glyph{{static_cast<float>(rowEnd), static_cast<float>(rowTop)},
                      {static_cast<float>(width), static_cast<float>(height)},
                      {static_cast<float>(face->glyph->bitmap_left), -static_cast<float>(face->glyph->bitmap_top)}};
    rowEnd += width + gap;
    rowHeight = std::max(rowHeight, height);
    hasNewGlyphs = true;
    return glyph;
}

void Font::BeginFrame() {
    if (isFull) Clear();
}

void Font::Clear() {
    constexpr int whiteSize = 2;
    // Glyphs and texels must go together, or remembered places would point at wiped texels.
    glyphs.clear();
    std::ranges::fill(texels, 0);
    for (int y = 0; y < whiteSize; ++y)
        for (int x = 0; x < whiteSize; ++x)
            texels[y * AtlasSize + x] = 255;
    rowTop = 0;
    // The first row begins to the right of the white block, with a texel between them.
    rowEnd = rowHeight = whiteSize + 1;
    isFull = false;
    hasNewGlyphs = true;
}

const std::shared_ptr<Texture2D>& Font::Texture() {
    if (hasNewGlyphs) {
        texture->SetPixelData(texels);
        texture->Apply();
        hasNewGlyphs = false;
    }
    return texture;
}

} // namespace engine
