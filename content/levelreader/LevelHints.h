#pragma once

struct MapSource;

// Stops the build at a task that would never end, and at hints that wait for what nothing in the level does. Those that
// are told everywhere stand where the player arrives, clear of walls.
void PlaceHints(MapSource& map);
