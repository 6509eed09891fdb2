#pragma once

#include "mapcompiler/Polygon.h"

#include <cstddef>
#include <vector>

// An opening between two clusters.
struct ClusterOpening {
    int clusters[2]{};
    SourcePlane plane; // looks into the first cluster
    Polygon shape;
};

// The visibility lump of a map: for each cluster which others can be seen and heard from it. Heard is whatever can be
// seen from a place that is seen.
std::vector<std::byte> BuildVisibility(int clusterCount, const std::vector<ClusterOpening>& openings);
