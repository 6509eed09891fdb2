#pragma once

#include "engine/drawing/Picture.h"

#include <cstddef>
#include <filesystem>
#include <span>

// They make the folder when it is missing, and throw when the file can't be written.
void SaveFile(std::span<const std::byte> bytes, const std::filesystem::path& path);
void SavePacked(std::span<const std::byte> bytes, const std::filesystem::path& path);
void SaveFile(const engine::Picture& picture, const std::filesystem::path& path);
