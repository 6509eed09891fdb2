#pragma once

#include "engine/drawing/Picture.h"

#include <cstddef>
#include <filesystem>
#include <optional>
#include <span>
#include <string>

// None when it can't be read.
std::optional<std::string> ReadWholeFile(const std::filesystem::path& file);

// They make the folder when it is missing, and throw when the file can't be written.
void SaveFile(std::span<const std::byte> bytes, const std::filesystem::path& path);
void SaveText(const std::string& text, const std::filesystem::path& path);
void SavePacked(std::span<const std::byte> bytes, const std::filesystem::path& path);
void SaveFile(const engine::Picture& picture, const std::filesystem::path& path);
