#pragma once

#include "mapcompiler/MapCompiler.h"
#include "mapcompiler/MapTree.h"

// Which of a tree's regions can be entered, and how they hang together.
struct MapRegions {
    struct Door {
        int portal = 0;
        int areas[2]{};
    };

    bool isInline = false; // the model of a brush entity: without clusters and areas
    int clusterCount = 0;
    int areaCount = 1;           // area 0 holds whatever is solid
    std::vector<int> clusters{}; // of each region; -1: solid, or outside a closed map
    std::vector<int> areas{};    // of each region
    std::vector<Door> doors{};
};

MapRegions FindRegions(const PlaneTable& planes, const MapTree& tree, const MapSource& source, MapShape shape);
