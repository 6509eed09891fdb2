/*
 * Loads textures from the engine's resources, puts small generated pictures in place of those that
 * fail, and gives them the current filter setting. Load remembers what it returns in `loaded` by
 * weak reference, so a later change of the setting reaches the textures still in use without
 * keeping unused ones alive. The registries get a reference to the manager, and those that belong
 * to a group of maps are emptied together by ClearRegistries.
 */
#include "assets/TextureManager.h"

#include "assets/TextureKey.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"
#include "foundation/Numbers.h"

#include <array>
#include <tuple>
#include <utility>

namespace {

using engine::Texture2D;
using engine::TextureFormat;
using Texel = std::array<uint8_t, 4>;

std::shared_ptr<Texture2D> MakeTexel(Texel texel) {
    auto texture = std::make_shared<Texture2D>(1, 1, TextureFormat::RGBA32);
    texture->SetPixelData(texel);
    texture->Apply();
    return texture;
}

std::shared_ptr<Texture2D> MakeSquares() {
    constexpr int side = 16;
    std::vector<Texel> texels;
    // Red and green climb by 17 per texel, so that 15 reaches 255. The lowest bit of x ^ y differs
    // between direct neighbours, which makes blue jump between 200 and 60 like a chessboard.
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
            texels.push_back({static_cast<uint8_t>(x * 17), static_cast<uint8_t>(y * 17),
                              static_cast<uint8_t>((x ^ y) & 1 ? 200 : 60), 255});
    auto texture = std::make_shared<Texture2D>(side, side, TextureFormat::RGBA32);
    texture->SetPixelData(texels);
    texture->Apply();
    return texture;
}

std::shared_ptr<Texture2D> MakeStandIn(StandIn standIn) {
    switch (standIn) {
    case StandIn::Squares: return MakeSquares();
    case StandIn::StillLiquid: return MakeTexel({127, 127, 0, 0});
    case StandIn::Even: return MakeTexel({127, 127, 255, 0});
    default: return MakeTexel({0, 0, 0, 0});
    }
}

} // namespace

std::string TextureKey(std::string_view name) {
    // Without a dot, find gives npos and the whole name stays. The cut is at the first dot:
    // "/Walls/Brick.old.tga" becomes "/walls/brick" here and "walls/brick" below.
    std::string key = ToLower(name.substr(0, name.find('.')));
    return key.starts_with('/') ? key.substr(1) : key;
}

// The pictures of `missing` don't pass through Load, so they aren't in `loaded` and the filter
// setting doesn't reach them.
TextureManager::TextureManager()
    : surfaceTextures(*this), skins(*this), entityTextures(*this),
      effectTextures(*this), missing{MakeSquares(), MakeSquares()} {}

std::shared_ptr<Texture2D> TextureManager::Load(const std::string& path, StandIn standIn) {
    std::shared_ptr<Texture2D> texture = engine::Resources::Load<Texture2D>(path);
    if (!texture) texture = MakeStandIn(standIn);
    ApplyFilterTo(*texture);
    loaded.push_back(texture);
    return texture;
}

TexturePair TextureManager::LoadPair(const std::string& name, StandIn standIn) {
    return {Load(name, standIn), LoadRich(name, standIn)};
}

std::shared_ptr<Texture2D> TextureManager::LoadRich(const std::string& name, StandIn standIn) {
    return Load(std::string(RichFolder) + name, standIn);
}

void TextureManager::ClearRegistries() {
    surfaceTextures.Clear();
    entityTextures.Clear();
    skins.Clear();
    // Comes last, because the registries must let go of their textures before the references can
    // expire. A texture that someone else still holds stays listed.
    std::erase_if(loaded, [](const auto& texture) { return texture.expired(); });
}

void TextureManager::ApplyFilterTo(Texture2D& texture) const {
    texture.SetAnisoLevel(anisoLevel);
    texture.SetFilterMode(filterMode);
}

void TextureManager::ApplyFilterSetting(int32_t setting) {
    using engine::FilterMode;
    constexpr std::pair<int32_t, FilterMode> settings[] = {
        {0, FilterMode::Point},     {0, FilterMode::Bilinear},  {0, FilterMode::Trilinear},  {2, FilterMode::Trilinear},
        {4, FilterMode::Trilinear}, {8, FilterMode::Trilinear}, {16, FilterMode::Trilinear},
    };
    if (setting < 0 || setting >= std::ssize(settings)) return;
    // Kept in the members too, so that textures loaded later get the same setting.
    std::tie(anisoLevel, filterMode) = settings[setting];
    for (const auto& texture : loaded)
        if (const auto used = texture.lock()) ApplyFilterTo(*used);
}
