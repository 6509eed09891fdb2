/*
 * Passes the name of an unbuilt operation to the log as a warning.
 */
#include "foundation/Unbuilt.h"

#include "foundation/Log.h"

void NoteUnbuilt(std::string_view operation) {
    LogOnce(LogLevel::Warning, fmt::format("not built yet: {}", operation));
}
