#include "sourcetext/SourceError.h"

#include <fmt/format.h>

SourceError::SourceError(std::string_view file, int line, std::string_view what)
    : std::runtime_error(fmt::format("{}:{}: {}", file, line, what)) {}
