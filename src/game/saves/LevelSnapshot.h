#pragma once

#include "entities/LevelRecord.h"
#include "entities/SaveRecords.h"
#include "foundation/Vector.h"
#include "world/RelationTable.h"

#include <cstdint>
#include <vector>

class LevelInstance;
struct LevelLights;

// What one character thinks of another, with its place in the table of relations.
struct RelationCellSnapshot {
    int32_t row = 0;
    int32_t column = 0;
    bool hasRecord = false;
    Relation relation = {};
};

struct IndexPair {
    int32_t row = 0;
    int32_t column = 0;
};

// When people of a side last fought the player.
struct HuntSnapshot {
    int32_t side = 0;
    float time = 0;
};

// A brightness that changes by letters; see the lights of the level.
struct LightStyleSnapshot {
    int32_t letterCount = 0;
    int32_t frame = 0;
    float value = 0;
    std::vector<float> values;
};

// One map as a save holds it.
struct LevelSnapshot {
    LevelSnapshot() = default;
    // Of a level that is the attached one.
    explicit LevelSnapshot(LevelInstance& level);
    // What the level's record said, but for a fade that was under way.
    void RestoreRecord(LevelRecord& restored) const;
    // When the entities of the attached level have been made anew: they get their places in it back.
    void RestoreRelations(RelationTable& table) const;
    void RestoreLightStyles(LevelLights& lights) const;

    std::vector<SaveRecordGroup> groups; // by slot; none for a map that was never in memory
    SavedLevelRecord record;
    float reservedTime = 0; // only keeps its place in the file, as do the next three
    int32_t reservedCount = 0;
    float unusedSkyRotation = 0;
    Vector3 unusedSkyAxis;
    std::vector<LightStyleSnapshot> lightStyles;
    std::vector<RelationCellSnapshot> relationCells;
    std::vector<IndexPair> relationRecords; // the same cells again
    int32_t participantCount = 0;
    std::vector<HuntSnapshot> hunts;
    uint32_t mapChecksum = 0; // of the map's file: the records mean nothing in another one
};
