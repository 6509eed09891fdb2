/*
 * Copies one level's state into a save and puts parts of it back. The constructor gathers
 * entities, record, light styles, relations and hunts; the three Restore methods each write one
 * part into an object that already exists. RestoreRelations comes after the entities are made
 * anew, since it walks the active ones to fill in the participants.
 */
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
    // One group for each slot, free ones too, so that a group's index stays the slot number.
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

LevelSnapshot::LevelSnapshot(LevelInstance& level)
    : groups(SaveEntities(*level.contents->entities)), record(level.contents->record),
      mapChecksum(level.mapData->checksum) {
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
            relationCells.push_back({row, column, true, *relation});
            relationRecords.push_back({row, column});
        }
    }
}

void LevelSnapshot::RestoreRecord(LevelRecord& restored) const {
    // Only the saved part is overwritten; what LevelRecord adds to it stays, but for the fade.
    static_cast<SavedLevelRecord&>(restored) = record;
    restored.fadeEndTime = restored.fadeDuration = 0;
}

void LevelSnapshot::RestoreRelations(RelationTable& table) const {
    table = {};
    for (const RelationCellSnapshot& cell : relationCells) {
        // Rows and columns come from a save, so a cell outside the table is skipped rather than
        // written.
        if (!cell.hasRecord || !RelationTable::IsPlace(cell.row) || !RelationTable::IsPlace(cell.column)) continue;
        table.Set(cell.row, cell.column, cell.relation);
    }
    // Needed before the loop over the entities, which checks places against it: with a count of 5,
    // places 1 to 4 are filled and others passed over.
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
    // Styles beyond the shorter list stay as they are. A saved frame outside its values, as with
    // an empty list, becomes 0.
    for (size_t i = 0; i < std::min(lights.styles.size(), lightStyles.size()); ++i) {
        const LightStyleSnapshot& saved = lightStyles[i];
        const bool fits = saved.frame >= 0 && saved.frame < std::ssize(saved.values);
        lights.styles[i] = {.values = saved.values, .frame = fits ? saved.frame : 0};
    }
}
