/*
 * Answers each request with what Unbuilt gives for the method's name and return type; the
 * arguments go unread here, and the methods share no state.
 */
#include "persistence/SaveFiles.h"

#include "foundation/Unbuilt.h"

bool SaveFiles::Write(int32_t, std::string_view, const SavedGame&) {
    return Unbuilt<bool>("SaveFiles::Write");
}
std::optional<SavedGame> SaveFiles::Read(int32_t, std::string_view) {
    return Unbuilt<std::optional<SavedGame>>("SaveFiles::Read");
}
bool SaveFiles::Copy(int32_t, std::string_view, std::string_view) {
    return Unbuilt<bool>("SaveFiles::Copy");
}
std::string SaveFiles::FindNewest(int32_t) {
    return Unbuilt<std::string>("SaveFiles::FindNewest");
}
