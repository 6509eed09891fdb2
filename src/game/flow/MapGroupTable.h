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
struct MapGroup {
    std::string title;
    std::vector<MapEntry> maps;

    int32_t MapCount() const { return static_cast<int32_t>(maps.size()); }
    // -1 when the group has no such map.
    int32_t FindMap(std::string_view mapName) const;
};

// All maps of the game by group. Group 0 stands for none.
class MapGroupTable {
public:
    static constexpr int32_t StartGroup = 1;
    static constexpr int32_t CreditsGroup = 9;   // going there ends the game
    static constexpr int32_t EpilogueGroup = 10; // the last scene; nothing is saved on the way through it

    explicit MapGroupTable(std::vector<MapGroup> groups) : groups(std::move(groups)) {}
    // The maps that the game ships, with the checksums that their builder wrote down.
    static MapGroupTable Shipped();

    const MapGroup& Group(int32_t index) const { return groups.at(index); }
    int32_t GroupCount() const { return static_cast<int32_t>(groups.size()); }
    std::vector<std::string> MapNames() const;

private:
    std::vector<MapGroup> groups;
};
