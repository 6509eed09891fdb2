/*
 * Passes each call on to Unbuilt under the method's own name and returns the result; the arguments
 * have no names because nothing here reads them.
 */
#include "persistence/SaveFileManager.h"

#include "foundation/Unbuilt.h"

std::string SaveFileManager::GetSaveFolder() const {
    return Unbuilt<std::string>("SaveFileManager::GetSaveFolder");
}
bool SaveFileManager::WriteFile(std::string_view, std::span<const std::byte>) {
    return Unbuilt<bool>("SaveFileManager::WriteFile");
}
std::optional<std::vector<std::byte>> SaveFileManager::ReadFile(std::string_view) const {
    return Unbuilt<std::optional<std::vector<std::byte>>>("SaveFileManager::ReadFile");
}
