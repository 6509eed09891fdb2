#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

enum class PlayerAction : int32_t;

// Hints name a control by a word in braces, such as `{jump}`. What it does; none when there is no such word.
std::optional<PlayerAction> ActionOfWord(std::string_view word);

// A hint's text with the controls of the device in use, with or without what it tells only later.
std::string HintText(std::string_view key, bool tellsAll = true);
