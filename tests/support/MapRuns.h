#pragma once

#include <string>
#include <vector>

// Runs `run` for each of these maps, or for all when none is named, in processes side by side. False when one of them
// answers false.
bool RunMaps(std::vector<std::string> maps, bool (*run)(const std::string& map));
