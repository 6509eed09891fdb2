#pragma once

#include <filesystem>
#include <vector>

class ContentPart;
class Materials;
struct ModelSource;

// The pictures of the HUD. Icons of items show their models.
void BuildSprites(const std::vector<ModelSource>& models, const std::vector<Materials>& materials, ContentPart& part);
