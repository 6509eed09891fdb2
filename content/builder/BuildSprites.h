#pragma once

#include "engine/drawing/Picture.h"

#include <filesystem>
#include <vector>

struct ModelSource;

// The pictures of the HUD. Icons of items show their models.
void BuildSprites(const std::vector<ModelSource>& models, const engine::Picture& materials,
                  const std::filesystem::path& output);
