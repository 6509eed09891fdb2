#include "game/LevelInstance.h"

#include "assets/map/MapData.h"
#include "game/flow/MapUnitTable.h"
#include "game/MapHolder.h"
#include "game/saves/WorldStateSnapshot.h"
#include "render/effects/EffectsManager.h"
#include "world/lights/Lighting.h"

#include <algorithm>

LevelInstance::LevelInstance(const MapEntry& entry, int32_t index)
    : mapName(entry.name), mapIndex(index), fixUpNumber(entry.fixUpNumber), mapData(std::make_unique<MapData>()),
      lightState(std::make_unique<LightStyleTable>()), effectState(std::make_unique<LevelEffectState>()),
      holder(std::make_unique<MapHolder>(entry.name)) {
    mapData->mapIndex = index;
}
LevelInstance::~LevelInstance() = default;

void LevelInstance::RestoreFromSave(const WorldStateSnapshot& record) {
    MapDescriptor& level = holder->descriptor;
    level.stepCount = record.stepCount;
    level.levelTime = record.levelTime;
    level.commandCheckValue = record.valueA;
    level.sequenceStart = record.motionStamp;
    level.sequenceCountdown = record.countA;
    level.panelValue = record.valueB;
    level.sequenceValueA = 0;
    level.sequenceValueB = 0;
    level.sequenceFlag = record.flagA;
    level.skyRotation = record.valueE;
    level.rotationB = record.valueF;
    level.skyAxis = record.vectorA;
    level.axisB = record.vectorB;
    level.sequenceViewPosition = record.vectorC;
    level.sequenceViewAngles = record.vectorD;
    level.sequencePlayerPosition = record.vectorE;
    level.sequencePlayerAngles = record.vectorF;
}

void LevelInstance::RestoreLightStyles(const WorldStateSnapshot& record) {
    for (size_t i = 0; i < std::min(lightState->styles.size(), record.lightStyles.size()); ++i) {
        const LightStyleSnapshot& saved = record.lightStyles[i];
        const bool fits = saved.frame >= 0 && saved.frame < std::ssize(saved.values);
        lightState->styles[i] = {.values = saved.values, .frame = fits ? saved.frame : 0};
    }
}
