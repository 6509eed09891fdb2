#pragma once

#include "levelreader/LevelArguments.h"
#include "mapcompiler/MapSource.h"

#include <map>
#include <string>

struct Material {
    SideLook look;
    int32_t contents = ContentFlag::Solid;
};

// What brushes are made of, by the names that a level's source gives.
class LevelMaterials {
public:
    // From a line `material NAME TEXTURE ...`.
    void Add(LevelArguments& arguments);
    // Throws when there is none.
    const Material& Named(const std::string& name) const;

private:
    std::map<std::string, Material> materials;
};
