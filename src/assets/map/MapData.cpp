#include "assets/map/MapData.h"

#include "assets/map/BrushGrid.h"
#include "assets/map/FaceUvData.h"

MapData::MapData() = default;
MapData::~MapData() = default;
