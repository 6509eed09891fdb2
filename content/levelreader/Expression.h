#pragma once

#include <map>
#include <string>

// Names and their texts in a level's source.
using LevelValues = std::map<std::string, std::string>;

// The value of a sum like `width/2-16`. Throws std::invalid_argument with the reason.
float Evaluate(const std::string& text, const LevelValues& values);
