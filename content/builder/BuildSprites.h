#pragma once

#include "modelwriter/ModelPicture.h"

#include <filesystem>
#include <vector>

struct ModelSource;

// The pictures of the HUD. Icons of items show their models.
void BuildSprites(const std::vector<ModelSource>& models, const ModelPicture::Skins& skins,
                  const std::filesystem::path& output);
