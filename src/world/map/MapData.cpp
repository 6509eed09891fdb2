/*
 * Builds and destroys MapData where FaceUvData's header is at hand.
 */
#include "world/map/MapData.h"

#include "world/map/FaceUvData.h"

MapData::MapData() = default;
MapData::~MapData() = default;
