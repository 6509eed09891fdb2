#pragma once

#include "assets/map/MapFormat.h"
#include "foundation/ByteReader.h"

#include <cstddef>
#include <cstring>
#include <span>
#include <vector>

// The bytes of a map file by its directory. Throws DamagedFile when it is no map or a lump leaves the file.
class MapFile {
public:
    explicit MapFile(std::span<const std::byte> bytes);

    std::span<const std::byte> Bytes(MapFormat::LumpIndex lump) const;

    // The whole records of a lump; bytes left over at its end are ignored.
    template <class Record> std::vector<Record> Records(MapFormat::LumpIndex lump) const {
        auto source = Bytes(lump);
        std::vector<Record> records(source.size() / sizeof(Record));
        if (!records.empty()) std::memcpy(records.data(), source.data(), records.size() * sizeof(Record));
        return records;
    }

private:
    std::span<const std::byte> bytes;
    MapFormat::Header header{};
};
