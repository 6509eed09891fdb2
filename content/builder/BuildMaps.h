#pragma once

#include <filesystem>
#include <set>
#include <string>

class ContentCache;

// Compiles and lights every `*.level` in the folder itself, or only the named ones.
void BuildMaps(const std::filesystem::path& sources, const std::filesystem::path& output, const ContentCache& cache,
               const std::set<std::string>& only = {});
