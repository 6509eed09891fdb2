#pragma once

#include "mapcompiler/MapSource.h"

// The entities in the order in which they have to stand in the map's text, so that those with a slot of their own get
// it: the game hands slots out one after the other. Where entities are lacking before one, floor points fill up.
std::vector<const SourceEntity*> OrderBySlots(const MapSource& source);
