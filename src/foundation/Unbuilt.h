#pragma once

#include <string_view>

void NoteUnbuilt(std::string_view operation);

// The body of an operation that others already call and that isn't built yet: says so once in the log and answers a
// default. `./check` counts these.
template <class Result = void> Result Unbuilt(std::string_view operation) {
    NoteUnbuilt(operation);
    return Result();
}
