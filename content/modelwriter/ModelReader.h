#pragma once

#include "modelwriter/FigureMotion.h"
#include "modelwriter/ModelWriter.h"

#include <filesystem>
#include <span>
#include <vector>

class Materials;

// The pictures that all models share: of things, and of people.
std::vector<Materials> ReadAllMaterials(const std::filesystem::path& sources);
// How people and beasts move.
Figures ReadAllFigures(const std::filesystem::path& sources);

// From the texts that content/sources/models/README.md explains. The figures must outlive the models.
std::vector<ModelSource> ReadAllModels(const std::filesystem::path& sources, std::span<const Materials> materials,
                                       const Figures& figures);
