#pragma once

#include "mapcompiler/ConvexSolid.h"

#include <cstdint>
#include <vector>

// A brush ready to be sorted into a tree.
struct TreeBrush {
    ConvexSolid shape;
    int32_t contents = 0;
    bool dividesSight = false;
    int portal = -1;
    std::vector<int> backSides{}; // sides of the source brush that are seen only where no other has its surface
};

// Space divided by the sides of brushes until each leaf lies wholly inside or outside each of them. Regions are what is
// left when only the brushes that divide sight have cut; the leaves of one region see the same.
struct MapTree {
    struct Node {
        int plane = 0;     // an even one
        int children[2]{}; // front, back; negative: the leaf -1 - child
        Bounds bounds{};
    };
    struct Leaf {
        int32_t contents = 0;
        std::vector<int> brushes{};
        int region = 0;
        Bounds bounds{};
    };
    struct Region {
        bool isSolid = false;
        int portal = -1;
        Bounds bounds{};
    };
    // Where two regions meet.
    struct Opening {
        int regions[2]{};
        int plane = 0; // looks into the first region
        Polygon shape;
    };

    std::vector<Node> nodes; // the first is the root
    std::vector<Leaf> leaves;
    std::vector<Region> regions;
    std::vector<Opening> openings;

    int LeafAt(const PlaneTable& planes, Vector3 point) const;
};

// `margin` is the empty space around the brushes that still belongs to the tree.
MapTree BuildTree(PlaneTable& planes, const std::vector<TreeBrush>& brushes, float margin);
