#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <stdexcept>
#include <string_view>
#include <type_traits>

// Bytes that are text, without a copy.
inline std::string_view TextIn(std::span<const std::byte> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// Thrown when bytes end too early or a value in them can't be right. Whoever starts a load catches it and names the
// file.
struct DamagedFile : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Reads little-endian values from a block of bytes and never past its end.
class ByteReader {
public:
    explicit ByteReader(std::span<const std::byte> data) : data(data) {}

    size_t Size() const { return data.size(); }
    size_t Position() const { return position; }
    size_t Left() const { return data.size() - position; }

    void Seek(size_t to) {
        if (to > data.size()) throw DamagedFile("offset beyond the end of the file");
        position = to;
    }
    void Skip(size_t count) { Take(count); }

    template <class T> T Read() {
        static_assert(std::is_arithmetic_v<T>);
        T value;
        std::memcpy(&value, Take(sizeof(T)).data(), sizeof(T));
        return value;
    }

    std::span<const std::byte> Take(size_t count) {
        if (count > Left()) throw DamagedFile("the file ends too early");
        auto taken = data.subspan(position, count);
        position += count;
        return taken;
    }

    // A text field of fixed width: up to its first zero byte, or all of it.
    std::string_view ReadText(size_t width) {
        const std::string_view text = TextIn(Take(width));
        return text.substr(0, text.find('\0'));
    }

    // A reader over one part of the data, for sections with an offset and a length.
    ByteReader Section(size_t offset, size_t length) const {
        if (offset > data.size() || length > data.size() - offset) throw DamagedFile("a section lies outside the file");
        return ByteReader(data.subspan(offset, length));
    }

private:
    std::span<const std::byte> data;
    size_t position = 0;
};
