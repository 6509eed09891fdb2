#include "game/LevelInstance.h"

#include "assets/map/MapData.h"
#include "game/flow/MapGroupTable.h"
#include "game/LevelContents.h"
#include "game/saves/LevelSnapshot.h"
#include "render/effects/EffectsManager.h"
#include "world/lights/Lighting.h"

#include <algorithm>

LevelInstance::LevelInstance(const MapEntry& entry, int32_t index)
    : mapName(entry.name), mapIndex(index), mapData(std::make_unique<MapData>()),
      lights(std::make_unique<LevelLights>()), effectState(std::make_unique<LevelEffectState>()),
      contents(std::make_unique<LevelContents>(entry.name)) {
    mapData->mapIndex = index;
}
LevelInstance::~LevelInstance() = default;

void LevelInstance::RestoreFromSave(const LevelSnapshot& record) {
    LevelRecord& level = contents->record;
    level.stepCount = record.stepCount;
    level.levelTime = record.levelTime;
    level.doorReadyTime = record.doorReadyTime;
    level.talkReadyTime = record.talkReadyTime;
    level.fadeEndTime = 0;
    level.fadeDuration = 0;
    level.fadesToBlack = record.fadesToBlack;
    level.skyRotation = record.skyRotation;
    level.skyAxis = record.skyAxis;
    level.filmViewPosition = record.filmViewPosition;
    level.filmViewAngles = record.filmViewAngles;
    level.positionBeforeFilm = record.positionBeforeFilm;
    level.anglesBeforeFilm = record.anglesBeforeFilm;
}

void LevelInstance::RestoreLightStyles(const LevelSnapshot& record) {
    for (size_t i = 0; i < std::min(lights->styles.size(), record.lightStyles.size()); ++i) {
        const LightStyleSnapshot& saved = record.lightStyles[i];
        const bool fits = saved.frame >= 0 && saved.frame < std::ssize(saved.values);
        lights->styles[i] = {.values = saved.values, .frame = fits ? saved.frame : 0};
    }
}
