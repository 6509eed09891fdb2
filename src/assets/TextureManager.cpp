#include "assets/TextureManager.h"

#include "assets/SettingsRecord.h"
#include "assets/TextureKey.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"
#include "foundation/Numbers.h"
#include "foundation/StringSwitchHash.h"

#include <algorithm>
#include <array>

namespace {

using engine::Texture2D;
using engine::TextureFormat;
using Texel = std::array<uint8_t, 4>;

constexpr std::string_view RichFolder = "style1/";

std::shared_ptr<Texture2D> MakeTexel(Texel texel) {
    auto texture = std::make_shared<Texture2D>(1, 1, TextureFormat::RGBA32);
    texture->SetPixelData(texel);
    texture->Apply();
    return texture;
}

std::shared_ptr<Texture2D> MakePalette() {
    constexpr int side = 16;
    std::vector<Texel> texels;
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
            texels.push_back({static_cast<uint8_t>(x * 17), static_cast<uint8_t>(y * 17),
                              static_cast<uint8_t>((x ^ y) & 1 ? 200 : 60), 255});
    auto texture = std::make_shared<Texture2D>(side, side, TextureFormat::RGBA32);
    texture->SetPixelData(texels);
    texture->Apply();
    return texture;
}

void Load(TextureVariant& variant, const TextureFilterSetting& filter, std::shared_ptr<Texture2D> (*makeStandIn)()) {
    variant.texture = engine::Resources::Load<Texture2D>(variant.path);
    if (!variant.texture) variant.texture = makeStandIn();
    variant.width = variant.texture->Width();
    variant.height = variant.texture->Height();
    filter.ApplyTo(*variant.texture);
}

} // namespace

std::string TextureKey(std::string_view name) {
    std::string key = ToLower(name.substr(0, name.find('.')));
    return key.starts_with('/') ? key.substr(1) : key;
}

TextureManager::TextureManager() : surfaceTextures(*this), skins(*this), entityTextures(*this), effectTextures(*this) {
    for (TextureVariant& variant : defaultPair.variants)
        variant.texture = MakePalette();
}

void TextureManager::LoadPair(TexturePair& pair) const {
    for (TextureVariant& variant : pair.variants)
        Load(variant, filter, MakePalette);
}

void TextureManager::LoadStylePair(TexturePair& pair, std::string key) const {
    pair.variants[VisualStyle::Rich].path = std::string(RichFolder) + key;
    pair.variants[VisualStyle::Plain].path = std::move(key);
    LoadPair(pair);
}

void TextureManager::LoadFlatPair(TexturePair& pair) const {
    for (TextureVariant& variant : pair.variants)
        Load(variant, filter, [] { return MakeTexel({127, 127, 0, 0}); });
}

void TextureManager::LoadVariantOrDark(TextureVariant& variant) const {
    Load(variant, filter, [] { return MakeTexel({0, 0, 0, 0}); });
}

void TextureManager::LoadVariantOrEven(TextureVariant& variant) const {
    Load(variant, filter, [] { return MakeTexel({127, 127, 255, 0}); });
}

int32_t TextureManager::LoadNamedTextureSet(std::string_view name) {
    std::string key = TextureKey(name);
    auto known =
        std::find_if(slots.begin(), slots.end(), [&](const TexturePair& pair) { return pair.variants[0].path == key; });
    if (known != slots.end()) return static_cast<int32_t>(known - slots.begin());
    LoadStylePair(slots.emplace_back(), std::move(key));
    return static_cast<int32_t>(slots.size()) - 1;
}

const std::shared_ptr<Texture2D>& TextureManager::SelectVariant(int32_t slot) const {
    bool exists = slot >= 0 && static_cast<size_t>(slot) < slots.size();
    const TexturePair& pair = exists ? slots[static_cast<size_t>(slot)] : defaultPair;
    return pair.variants[Options().display.visualStyle].texture;
}

void TextureManager::ClearRegistries() {
    slots.clear();
    surfaceTextures.Clear();
    entityTextures.Clear();
    skins.Clear();
}

void TextureManager::ApplyFilterSetting(int32_t setting) {
    filter.Apply(setting);
    effectTextures.ApplyFilter(filter);
    surfaceTextures.ApplyFilter(filter);
    entityTextures.ApplyFilter(filter);
    skins.ApplyFilter(filter);
}
