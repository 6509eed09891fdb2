#pragma once

#include "foundation/Vector.h"
#include "persistence/SaveRecords.h"

#include <cstdint>
#include <vector>

class LevelInstance;

// One map as a save holds it, in the order of the file.
struct WorldStateSnapshot {
    WorldStateSnapshot() = default;
    // Of a level that is the attached one.
    explicit WorldStateSnapshot(LevelInstance& level);

    std::vector<SaveRecordGroup> groups; // by slot; none for a map that wasn't in memory
    float levelTime = 0;
    float valueA = 0;      // commandCheckValue
    float motionStamp = 0; // sequenceStart
    float valueB = 0;      // panelValue
    float valueC = 0;      // sequenceValueA
    float valueD = 0;      // sequenceValueB
    float valueE = 0;      // skyRotation
    float valueF = 0;      // rotationB
    int32_t stepCount = 0;
    int32_t countA = 0; // sequenceCountdown
    bool flagA = false; // sequenceFlag
    Vector3 vectorA;    // skyAxis
    Vector3 vectorB;    // axisB
    Vector3 vectorC;    // sequenceViewPosition
    Vector3 vectorD;    // sequenceViewAngles
    Vector3 vectorE;    // sequencePlayerPosition
    Vector3 vectorF;    // sequencePlayerAngles
};
