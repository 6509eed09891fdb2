#pragma once

#include <filesystem>
#include <set>
#include <string>

// Compiles and lights every `*.level` in the folder itself, or only the named ones.
void BuildMaps(const std::filesystem::path& sources, const std::filesystem::path& output,
               const std::set<std::string>& only = {});
