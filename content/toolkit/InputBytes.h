#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Collects, as bytes, all that something is made from, to find it again by that.
class InputBytes {
public:
    // Numbers, and what consists of them without gaps between.
    template <class T>
    requires std::is_trivially_copyable_v<T>
    void Add(const T& value) { bytes.append(reinterpret_cast<const char*>(&value), sizeof value); }
    template <class T>
    requires std::is_trivially_copyable_v<T>
    void Add(const std::vector<T>& values) {
        Add(values.size());
        bytes.append(reinterpret_cast<const char*>(values.data()), values.size() * sizeof(T));
    }
    void Add(const std::string& text) {
        Add(text.size());
        bytes += text;
    }

    std::string bytes;
};
