#include "sourcetext/SourceError.h"

#include <fmt/format.h>

SourceError::SourceError(const SourcePlace& place, std::string_view what)
    : std::runtime_error(fmt::format("{}:{}: {}", place.file, place.line, what)) {}
