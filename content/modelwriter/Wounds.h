#pragma once

#include <cstdint>

namespace engine {
struct Picture;
}

// How badly somebody is hurt, and where he bleeds: no two outfits alike.
struct Wounds {
    float share; // of his clothes that blood covers
    int cuts;    // on his forehead
    uint32_t seed;
};

// Of a picture of clothes, as Outfits has them.
void Stain(engine::Picture& picture, const Wounds& wounds);
