#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

// A mistake in a content source, with its place so that an editor can jump to it.
struct SourceError : std::runtime_error {
    SourceError(std::string_view file, int line, std::string_view what);
};
