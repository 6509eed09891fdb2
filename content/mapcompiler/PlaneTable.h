#pragma once

#include "mapcompiler/Polygon.h"

#include <cstdint>
#include <map>
#include <vector>

// Every plane of a map once, in pairs: a plane at an even place and the same one looking the other way behind it. The
// even one looks along the positive direction of its longest axis.
class PlaneTable {
public:
    int Find(SourcePlane plane);
    const SourcePlane& operator[](int index) const { return planes[index]; }
    const std::vector<SourcePlane>& All() const { return planes; }

    static int Opposite(int index) { return index ^ 1; }
    static int Pair(int index) { return index & ~1; }

private:
    std::vector<SourcePlane> planes;
    std::multimap<int32_t, int> byDistance; // whole distance of the even planes
};
