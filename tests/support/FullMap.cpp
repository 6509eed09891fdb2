#include "support/FullMap.h"

#include "mapcompiler/MapCompiler.h"

#include <string>

std::vector<std::byte> FullMap(int entityCount) {
    constexpr const char* classes[] = {"light",
                                       "breakable_crate_pushable_bxn3ack",
                                       "ammo_2_gkhc65",
                                       "use_relay_axw7px7",
                                       "light_fixture_with_fae35kw",
                                       "item_21_f7kujs2",
                                       "labelled_point_as3br5q",
                                       "weapon_43_cvh4haa"};
    MapSource source;
    source.AddRoom({0, 0, 0}, {4096, 4096, 256}, "stone/wall");
    source.AddEntity("player_start_point_cj8bjf4", {64, 64, 64});
    for (int i = static_cast<int>(source.entities.size()); i < entityCount; ++i) {
        const Vector3 place = Vector3{static_cast<float>(i % 32), static_cast<float>(i / 32), 0} * 120;
        SourceEntity& entity = source.AddEntity(classes[i % std::size(classes)], place + Vector3{128, 128, 64});
        entity.keys.emplace_back("targetname", "thing_" + std::to_string(i));
        entity.keys.emplace_back("target", "thing_" + std::to_string(i + 1));
    }
    return CompileMap(source);
}
