/*
 * Packs bytes in memory with zlib and unpacks them again, each in a single call. Pack sizes its
 * buffer by zlib's upper bound, Unpack by the length that the file records at its end.
 */
#include "engine/Packing.h"

#include <algorithm>
#include <stdexcept>
#include <zlib.h>

namespace engine {

namespace {

// The largest window is 15; adding 16 makes zlib write and expect the gzip wrapping.
constexpr int GzipWindow = 15 + 16;

Bytef* Start(std::span<const std::byte> bytes) {
    return reinterpret_cast<Bytef*>(const_cast<std::byte*>(bytes.data()));
}

bool IsPacked(std::span<const std::byte> file) {
    constexpr std::byte beginning[] = {std::byte{0x1f}, std::byte{0x8b}, std::byte{8}};
    // Longer than the beginning means at least 4 bytes, as many as UnpackedSize reads from the
    // end.
    return file.size() > std::size(beginning) && std::ranges::equal(file.first(std::size(beginning)), beginning);
}

// The last number of the file. Nothing shrinks to less than a thousandth, whatever a damaged file says.
size_t UnpackedSize(std::span<const std::byte> file) {
    constexpr size_t mostGrowth = 1032;
    // The number is little-endian, so the loop starts at the last byte: 00 01 00 00 gives 256. A
    // file of 100 bytes is held to 103,200.
    size_t size = 0;
    for (const std::byte byte : {file.end()[-1], file.end()[-2], file.end()[-3], file.end()[-4]})
        size = size << 8 | std::to_integer<size_t>(byte);
    return std::min(size, file.size() * mostGrowth);
}

} // namespace

std::vector<std::byte> Pack(std::span<const std::byte> bytes) {
    z_stream stream{};
    deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GzipWindow, MAX_MEM_LEVEL, Z_DEFAULT_STRATEGY);
    std::vector<std::byte> file(deflateBound(&stream, static_cast<uLong>(bytes.size())));
    stream.next_in = Start(bytes);
    stream.avail_in = static_cast<uInt>(bytes.size());
    stream.next_out = Start(file);
    stream.avail_out = static_cast<uInt>(file.size());
    const int result = deflate(&stream, Z_FINISH);
    // Cuts the buffer from the upper bound to what was written.
    file.resize(stream.total_out);
    deflateEnd(&stream);
    if (result != Z_STREAM_END) throw std::runtime_error("a file can't be packed");
    return file;
}

std::vector<std::byte> Unpack(std::vector<std::byte> file) {
    if (!IsPacked(file)) return file;
    constexpr size_t largest = 200'000'000; // many times what any file of a game needs
    const size_t size = UnpackedSize(file);
    // Tested before the buffer is made, so a wrong length can't ask for more memory than this.
    if (size > largest) throw std::runtime_error("the packed file is too large");
    std::vector<std::byte> bytes(size);
    z_stream stream{};
    inflateInit2(&stream, GzipWindow);
    stream.next_in = Start(file);
    stream.avail_in = static_cast<uInt>(file.size());
    stream.next_out = Start(bytes);
    stream.avail_out = static_cast<uInt>(bytes.size());
    const int result = inflate(&stream, Z_FINISH);
    inflateEnd(&stream);
    // The stream must reach its end and fill the buffer exactly, or the recorded length and the
    // content disagree.
    if (result != Z_STREAM_END || stream.avail_out != 0) throw std::runtime_error("the packed file is damaged");
    return bytes;
}

} // namespace engine
