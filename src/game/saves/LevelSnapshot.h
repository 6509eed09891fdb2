#pragma once

#include "entities/SaveRecords.h"
#include "foundation/Vector.h"

#include <cstdint>
#include <vector>

class LevelInstance;
class RelationTable;
struct LevelLights;
struct LevelRecord;

// What one character thinks of another (Relation), with its place in the table of relations.
struct RelationCellSnapshot {
    int32_t row = 0;
    int32_t column = 0;
    bool hasRecord = false;
    int32_t otherSlot = 0;
    Vector3 position;
    int32_t flags = 0;
    int32_t state = 0;
    float stateTime = 0;
    float distance = 0;
    float graceUntil = 0;
    float ignoredUntil = 0;
    uint8_t talkStep = 0;
    int16_t otherNode = 0;
    int32_t question = 0;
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

// One map as a save holds it, in the order of the file.
struct LevelSnapshot {
    LevelSnapshot() = default;
    // Of a level that is the attached one.
    explicit LevelSnapshot(LevelInstance& level);
    // What the level's record said, but for a fade that was under way.
    void RestoreRecord(LevelRecord& record) const;
    // When the entities of the attached level have been made anew: they get their places in it back.
    void RestoreRelations(RelationTable& table) const;
    void RestoreLightStyles(LevelLights& lights) const;

    std::vector<SaveRecordGroup> groups; // by slot; none for a map that wasn't in memory
    float levelTime = 0;
    float doorReadyTime = 0;
    float reservedTime = 0; // only keeps its place in the file, as do all that are reserved or unused
    int32_t reservedCount = 0;
    float talkReadyTime = 0;
    float fadeEndTime = 0;
    float fadeDuration = 0;
    float skyRotation = 0;
    float unusedSkyRotation = 0;
    int32_t stepCount = 0;
    bool fadesToBlack = false;
    Vector3 skyAxis;
    Vector3 unusedSkyAxis;
    Vector3 filmViewPosition;
    Vector3 filmViewAngles;
    Vector3 positionBeforeFilm;
    Vector3 anglesBeforeFilm;
    std::vector<LightStyleSnapshot> lightStyles;
    std::vector<RelationCellSnapshot> relationCells;
    std::vector<IndexPair> relationRecords; // the same cells again
    int32_t participantCount = 0;
    std::vector<HuntSnapshot> hunts;
    uint32_t mapChecksum = 0; // of the map's file: the records mean nothing in another one
};
