#include "assets/map/MapData.h"
#include "assets/map/MapFile.h"
#include "assets/map/MapReader.h"
#include "assets/TextureManager.h"
#include "engine/Resources.h"
#include "engine/Routine.h"
#include "foundation/Log.h"
#include "foundation/Md4Digest.h"

#include <algorithm>

namespace {

// Gives a texture to every texture info that a drawn brush side uses. A side may come up again with another brush,
// which can change what the texture's set is for, so none is skipped.
class TextureResolver {
public:
    explicit TextureResolver(MapData& map) : map(map) {}

    // Does a frame's share; false when all is done. The share isn't a time, since a map has to load in the same number
    // of frames in every run.
    bool Continue() {
        constexpr int32_t share = 300;
        for (const int32_t end = std::min(brush + share, map.brushCount); brush < end; ++brush)
            ResolveSides(map.brushes[brush]);
        return brush < map.brushCount;
    }

private:
    void ResolveSides(const MapBrush& drawn) {
        if (drawn.contents & (ContentFlag::PlayerClip | ContentFlag::WalkerClip)) return;
        for (int32_t i = 0; i < drawn.sideCount; ++i) {
            int32_t index = map.brushSides[drawn.firstSide + i].textureInfo;
            if (index < 0 || (map.textureInfos[index].flags & SurfaceFlag::NeverDrawn)) continue;
            MapTextureInfo& textureInfo = map.textureInfos[index];
            textureInfo.contents = drawn.contents;
            textureInfo.textureIndex =
                Textures().surfaceTextures.ResolveMapTexture(textureInfo.name, textureInfo.flags, textureInfo.contents);
        }
    }

    MapData& map;
    int32_t brush = 0;
};

MapFile OpenMap(const engine::RawFile* asset, int32_t checksum, MapData& target) {
    if (!asset) throw DamagedFile("there is no such map");
    target.checksum = Md4Digest::BlockChecksum(asset->bytes);
    const bool isVerified = checksum == -1 || static_cast<int32_t>(target.checksum) == checksum;
    if (!isVerified) throw DamagedFile("the file isn't the one that belongs to the game");
    return MapFile(asset->bytes);
}

} // namespace

engine::Routine MapReader::StartLoading(std::string mapName, int32_t checksum, MapData& target) {
    std::string path = "maps/" + mapName;
    try {
        auto asset = engine::Resources::Load<engine::RawFile>(path);
        MapFile file = OpenMap(asset.get(), checksum, target);
        for (Step step : steps) {
            step(file, target);
            co_await engine::NextFrame{};
        }
        TextureResolver resolver(target);
        while (resolver.Continue())
            co_await engine::NextFrame{};
        KeepFloorLight(target);
        target.isLoaded = true;
    } catch (const DamagedFile& error) {
        LogError("{}: {}", path, error.what());
    }
}
