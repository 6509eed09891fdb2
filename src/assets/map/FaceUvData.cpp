/*
 * Holds texture coordinates for the corners of faces and turns them into bytes and back. Each face
 * has two lists of vectors, and each vector packs two channels of two coordinates. The bytes begin
 * with Magic and the number of faces; for each face follow its id, its number of corners and, if
 * it is used, both lists. Read relies on the order in which Write appends, so the two must change
 * together.
 */
#include "assets/map/FaceUvData.h"

#include "foundation/ByteReader.h"
#include "foundation/Log.h"

namespace {

constexpr uint32_t Magic = 0x56524E54;

// Copies a value as it lies in memory, in the machine's byte order, so it suits only plain types
// without pointers.
template <class T> void Append(std::vector<std::byte>& bytes, const T& value) {
    auto raw = std::as_bytes(std::span(&value, 1));
    bytes.insert(bytes.end(), raw.begin(), raw.end());
}

std::vector<Vector4> ReadVectors(ByteReader& reader, size_t count) {
    std::vector<Vector4> vectors(count);
    auto bytes = reader.Take(count * sizeof(Vector4));
    std::memcpy(vectors.data(), bytes.data(), bytes.size());
    return vectors;
}

} // namespace

void FaceUvData::SetChannel(int32_t face, int32_t id, std::span<const Vector2> corners, int32_t channel) {
    FaceUvEntry& entry = entries[face];
    // 0xFFFF is -1 in 16 bits, so it means no id just as a negative number does.
    entry.id = id < 0 || id == 0xFFFF ? int16_t{-1} : static_cast<int16_t>(id);
    // Both lists get the same length because Write stores one count for the two. Resizing to the
    // same number of corners keeps the channels set earlier.
    entry.first.resize(corners.size());
    entry.second.resize(corners.size());
    auto& vectors = channel < 2 ? entry.first : entry.second;
    // Even channels fill the first two components, odd ones the last two. Channel 3 goes to
    // `second` from component 3 % 2 * 2 = 2 on.
    int component = channel % 2 * 2;
    for (size_t i = 0; i < corners.size(); ++i) {
        vectors[i][component] = corners[i].x;
        vectors[i][component + 1] = corners[i].y;
    }
}

std::vector<std::byte> FaceUvData::Write() const {
    std::vector<std::byte> bytes;
    Append(bytes, Magic);
    Append(bytes, static_cast<int32_t>(entries.size()));
    for (const FaceUvEntry& entry : entries) {
        // An unused face still takes four bytes, -1 and a count of 0, so that the faces after it
        // keep their numbers.
        bool used = entry.id >= 0 && !entry.first.empty();
        Append(bytes, used ? entry.id : int16_t{-1});
        Append(bytes, static_cast<uint16_t>(used ? entry.first.size() : 0));
        if (!used) continue;
        for (const Vector4& vector : entry.first)
            Append(bytes, vector);
        for (const Vector4& vector : entry.second)
            Append(bytes, vector);
    }
    return bytes;
}

std::optional<FaceUvData> FaceUvData::Read(std::span<const std::byte> data) {
    try {
        ByteReader reader(data);
        if (reader.Read<uint32_t>() != Magic) throw DamagedFile("it doesn't begin as one");
        auto count = reader.Read<int32_t>();
        constexpr size_t smallestEntry = 4;
        // Checked before the entries are made, so a damaged number can't ask for a huge amount of
        // memory. An entry has at least an id and a count of two bytes each: 100 bytes left allow
        // at most 25 faces.
        if (count <= 0 || static_cast<size_t>(count) > reader.Left() / smallestEntry)
            throw DamagedFile("its number of faces can't be right");
        FaceUvData result(count);
        for (FaceUvEntry& entry : result.entries) {
            entry.id = reader.Read<int16_t>();
            auto corners = reader.Read<uint16_t>();
            // Write puts no vectors behind a negative id, so the next entry begins right here.
            if (entry.id < 0) continue;
            entry.first = ReadVectors(reader, corners);
            entry.second = ReadVectors(reader, corners);
        }
        return result;
    } catch (const DamagedFile& error) {
        // Damage found at any point above discards the faces read so far; the caller gets all of
        // them or none.
        LogWarning("texture coordinates of faces can't be read: {}", error.what());
        return std::nullopt;
    }
}
