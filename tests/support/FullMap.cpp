/*
 * Compiles a room with a start for the player and a grid of things, taken in turn from a list of
 * kinds. Each thing targets the label of the next, which makes one long chain.
 */
#include "support/FullMap.h"

#include "mapcompiler/MapCompiler.h"

#include <string>

std::vector<std::byte> FullMap(int entityCount) {
    constexpr const char* kinds[] = {"light",   "crate_small", "bullets", "relay",
                                     "fixture", "first_aid",   "marker",  "pistol"};
    MapSource source;
    source.AddRoom({0, 0, 0}, {4096, 4096, 256}, "stone/wall");
    source.AddEntity("player_start", {64, 64, 64});
    // Begins at what the source already holds, so `entityCount` is the total; if it is no greater
    // than that, nothing is added.
    for (int i = static_cast<int>(source.entities.size()); i < entityCount; ++i) {
        // Rows of 32, 120 units apart: number 33 is in column 1 of row 1, at (248, 248, 64).
        const Vector3 place = Vector3{static_cast<float>(i % 32), static_cast<float>(i / 32), 0} * 120;
        SourceEntity& entity = source.AddEntity(kinds[i % std::size(kinds)], place + Vector3{128, 128, 64});
        entity.keys.emplace_back("label", "thing_" + std::to_string(i));
        entity.keys.emplace_back("target", "thing_" + std::to_string(i + 1));
    }
    return CompileMap(source);
}
