#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct MapEntry {
    static constexpr int32_t AnyChecksum = -1;
    static constexpr int32_t NotAMapChecksum = static_cast<int32_t>(0xBADAFECA); // has no file and is never loaded

    std::string name;
    int32_t checksum = AnyChecksum; // of the map's file

    bool IsMap() const { return checksum != NotAMapChecksum; }
};

// Maps that are loaded together.
struct MapUnit {
    std::string title;
    std::vector<MapEntry> maps;

    int32_t MapCount() const { return static_cast<int32_t>(maps.size()); }
    // -1 when the unit has no such map.
    int32_t FindMap(std::string_view mapName) const;
};

// All maps of the game by unit. Unit 0 stands for none.
class MapUnitTable {
public:
    static constexpr int32_t StartUnit = 1;
    static constexpr int32_t EndUnit = 9;     // going there ends the game
    static constexpr int32_t EndingUnit = 10; // the last scene; nothing is saved on the way through it
    static constexpr int32_t LargestUnit = 9; // maps

    explicit MapUnitTable(std::vector<MapUnit> units) : units(std::move(units)) {}
    // The maps that the game ships, with the checksums that their builder wrote down.
    static MapUnitTable Shipped();

    const MapUnit& Unit(int32_t index) const { return units.at(index); }
    int32_t UnitCount() const { return static_cast<int32_t>(units.size()); }
    std::vector<std::string> MapNames() const;

private:
    std::vector<MapUnit> units;
};
