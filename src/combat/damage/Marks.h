#pragma once

#include <cstdint>

class Character;
enum class MarkOf;
struct TraceResult;

// What hits leave behind to be seen.

// On the map itself. False where it has no room.
bool PlaceMark(MarkOf mark, int32_t size, const TraceResult& surface);
bool PlaceMarkOnEntity(MarkOf mark, int32_t size, const TraceResult& surface);
// Below a body, where it spreads.
void PlaceCorpsePool(Character& corpse);
