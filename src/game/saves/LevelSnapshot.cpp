#include "game/saves/LevelSnapshot.h"

#include "assets/map/MapData.h"
#include "entities/Character.h"
#include "entities/EntityTable.h"
#include "game/LevelContents.h"
#include "game/LevelInstance.h"
#include "world/EntitySearch.h"
#include "world/lights/Lighting.h"
#include "world/RelationTable.h"

#include <algorithm>

static std::vector<SaveRecordGroup> SaveEntities(const EntityTable& entities) {
    std::vector<SaveRecordGroup> groups(entities.count);
    for (int32_t slot = 0; slot < entities.count; ++slot) {
        Entity* entity = entities.slots[slot];
        if (!entity || !entity->isActive) continue; // free slots keep what they held last
        groups[slot].kindId = entity->kindId;
        groups[slot].mapKeys = entity->mapKeys;
        entity->Save(groups[slot]);
    }
    return groups;
}

static RelationCellSnapshot SaveRelation(const Relation& relation, int32_t row, int32_t column) {
    return {.row = row,
            .column = column,
            .hasRecord = true,
            .otherSlot = relation.otherSlot,
            .position = relation.position,
            .flags = relation.flags,
            .state = static_cast<int32_t>(relation.state),
            .stateTime = relation.stateTime,
            .distance = relation.distance,
            .graceUntil = relation.graceUntil,
            .ignoredUntil = relation.ignoredUntil,
            .talkStep = relation.talkStep,
            .otherNode = relation.otherNode,
            .question = static_cast<int32_t>(relation.question)};
}

static Relation LoadRelation(const RelationCellSnapshot& cell) {
    return {.otherSlot = cell.otherSlot,
            .position = cell.position,
            .flags = cell.flags,
            .state = static_cast<RelationState>(cell.state),
            .stateTime = cell.stateTime,
            .distance = cell.distance,
            .graceUntil = cell.graceUntil,
            .ignoredUntil = cell.ignoredUntil,
            .talkStep = cell.talkStep,
            .otherNode = cell.otherNode,
            .question = static_cast<Question>(cell.question)};
}

LevelSnapshot::LevelSnapshot(LevelInstance& level) : groups(SaveEntities(*level.contents->entities)) {
    const LevelRecord& record = level.contents->record;
    mapChecksum = level.mapData->checksum;
    levelTime = record.levelTime;
    doorReadyTime = record.doorReadyTime;
    talkReadyTime = record.talkReadyTime;
    fadeEndTime = record.fadeEndTime;
    fadeDuration = record.fadeDuration;
    skyRotation = record.skyRotation;
    stepCount = record.stepCount;
    fadesToBlack = record.fadesToBlack;
    skyAxis = record.skyAxis;
    filmViewPosition = record.filmViewPosition;
    filmViewAngles = record.filmViewAngles;
    positionBeforeFilm = record.positionBeforeFilm;
    anglesBeforeFilm = record.anglesBeforeFilm;

    for (const LightStyle& style : level.lights->styles)
        lightStyles.push_back({static_cast<int32_t>(style.values.size()), style.frame, style.GetValue(), style.values});

    const RelationTable& relations = *level.contents->relations;
    participantCount = relations.participantCount;
    for (const auto& [side, time] : relations.huntsForPlayer)
        hunts.push_back({side, time});
    for (int32_t row = 0; row < RelationTable::Size; ++row) {
        for (int32_t column = 0; column < RelationTable::Size; ++column) {
            const Relation* relation = relations.Cell(row, column);
            if (!relation) continue;
            relationCells.push_back(SaveRelation(*relation, row, column));
            relationRecords.push_back({row, column});
        }
    }
}

void LevelSnapshot::RestoreRecord(LevelRecord& record) const {
    record.stepCount = stepCount;
    record.levelTime = levelTime;
    record.doorReadyTime = doorReadyTime;
    record.talkReadyTime = talkReadyTime;
    record.fadeEndTime = 0;
    record.fadeDuration = 0;
    record.fadesToBlack = fadesToBlack;
    record.skyRotation = skyRotation;
    record.skyAxis = skyAxis;
    record.filmViewPosition = filmViewPosition;
    record.filmViewAngles = filmViewAngles;
    record.positionBeforeFilm = positionBeforeFilm;
    record.anglesBeforeFilm = anglesBeforeFilm;
}

void LevelSnapshot::RestoreRelations(RelationTable& table) const {
    table = {};
    for (const RelationCellSnapshot& cell : relationCells) {
        if (!cell.hasRecord || !RelationTable::IsPlace(cell.row) || !RelationTable::IsPlace(cell.column)) continue;
        table.Set(cell.row, cell.column, LoadRelation(cell));
    }
    table.participantCount = participantCount;
    for (const HuntSnapshot& hunt : hunts)
        table.huntsForPlayer[hunt.side] = hunt.time;
    for (Entity* entity : ActiveEntities()) {
        Character* character = entity->AsCharacter();
        if (character && character->relationPlace > 0 && character->relationPlace < table.participantCount)
            table.participants[character->relationPlace] = character;
    }
}

void LevelSnapshot::RestoreLightStyles(LevelLights& lights) const {
    for (size_t i = 0; i < std::min(lights.styles.size(), lightStyles.size()); ++i) {
        const LightStyleSnapshot& saved = lightStyles[i];
        const bool fits = saved.frame >= 0 && saved.frame < std::ssize(saved.values);
        lights.styles[i] = {.values = saved.values, .frame = fits ? saved.frame : 0};
    }
}
