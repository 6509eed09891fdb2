#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

struct SourcePlace {
    std::string file{};
    int line = 0;
};

// A mistake in a content source, with its place so that an editor can jump to it.
struct SourceError : std::runtime_error {
    SourceError(const SourcePlace& place, std::string_view what);
};
