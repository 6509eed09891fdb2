#include "assets/map/MapData.h"

#include "assets/map/BrushGrid.h"

MapData::MapData() = default;
MapData::~MapData() = default;
