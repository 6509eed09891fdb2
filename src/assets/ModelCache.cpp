/*
 * Loads model files on demand and shares them by name, and builds entries for the map's own brush
 * models from its surfaces. Load keeps its entries in the cache, while MakeBrushModel gives a new
 * one at each call and leaves keeping it to the caller.
 */
#include "assets/ModelCache.h"

#include "assets/map/MapData.h"
#include "assets/map/SurfaceBuilder.h"
#include "assets/ModelFile.h"
#include "engine/Resources.h"
#include "foundation/ByteReader.h"
#include "foundation/Log.h"
#include "foundation/Numbers.h"

#include <algorithm>
#include <fmt/format.h>

static std::shared_ptr<ModelFile> LoadModel(std::string_view name, const std::string& path) {
    // round things come in files of the other ending, with normals of their own
    const auto normals = name.ends_with(".trx") ? ModelFile::Normals::FromFile : ModelFile::Normals::Smoothed;
    const auto asset = engine::Resources::Load<engine::RawFile>(path);
    if (!asset) {
        LogOnce(LogLevel::Warning, fmt::format("there is no model {}", path));
        return nullptr;
    }
    try {
        // The model gets a function for reading its `.bytes` file, which yields no bytes when
        // there is no such file.
        return std::make_shared<ModelFile>(asset->bytes, normals, [file = ToLower(path) + ".bytes"] {
            return engine::Resources::ReadFile(file).value_or(std::vector<std::byte>());
        });
    } catch (const DamagedFile& error) {
        LogOnce(LogLevel::Error, fmt::format("the model {} can't be used: {}", path, error.what()));
        return nullptr;
    }
}

std::shared_ptr<ModelCacheEntry> ModelCache::Load(std::string_view name) {
    // The ending is cut at the first dot, so `crate.trx` is kept as `crate`. Names that differ
    // only in their ending share one entry, and the first one loaded decides where the normals
    // come from.
    const std::string path(name.substr(0, name.find('.')));
    if (path.empty() || path.starts_with('*')) return nullptr;
    auto known = std::ranges::find(entries, path, &ModelCacheEntry::name);
    if (known == entries.end()) {
        auto made = std::make_shared<ModelCacheEntry>();
        made->name = path;
        // An entry is made even when loading failed; its null file keeps later calls from trying
        // the disk again.
        made->file = LoadModel(name, path);
        known = entries.insert(entries.end(), std::move(made));
    }
    return (*known)->file ? *known : nullptr; // it has been looked for
}

std::shared_ptr<ModelCacheEntry> ModelCache::MakeBrushModel(const MapModel& model, std::string_view name) const {
    auto entry = std::make_shared<ModelCacheEntry>();
    entry->name = name;
    entry->headNode = model.headNode;
    // Needs a map set by SetMap beforehand, as the pointer is used without a check.
    SurfaceBuilder builder(*map, model.headNode);
    entry->surfaceBatches = builder.TakeBatches();
    entry->cutoutBatches = builder.TakeCutoutBatches();
    entry->translucentFaceCount = builder.TranslucentFaceCount();
    entry->opaqueLiquidFaceCount = builder.OpaqueLiquidFaceCount();
    return entry;
}
