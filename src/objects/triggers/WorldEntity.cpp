#include "objects/triggers/WorldEntity.h"

#include "assets/ModelCache.h"
#include "assets/sounds/SoundEventCatalogue.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "world/sound/SoundSystem.h"

// What a fight needs all of a sudden.
static void LoadForFights() {
    constexpr int32_t sounds[] = {757,  721,  722,  764,  551,  552,  553,  554,  161,  162,  163,  164,  755,  756,
                                  1570, 1571, 1572, 1335, 1336, 1337, 1255, 1256, 1257, 1258, 1259, 1292, 1293, 1294};
    constexpr std::string_view modelNames[] = {
        "models/characters/chunks/a.tri", "models/characters/chunks/b.tri", "models/characters/chunks/c.tri",
        "models/characters/chunks/d.tri", "models/characters/chunks/e.tri", "models/weapons/pieces/a.tri",
        "models/weapons/pieces/b.tri",    "models/weapons/pieces/c.tri",
    };
    for (int32_t entry : sounds)
        Sound().Preload(SoundEventCatalogue::Entry(entry));
    for (std::string_view name : modelNames)
        Models().GetModelIndex(name);
}

WorldEntity::WorldEntity(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    moveKind = MoveKind::Push;
    collisionKind = CollisionKind::Brush;

    LevelRecord& level = Level();
    level.chapter = keys.Int("chapter");
    level.skyName = keys.Text("sky", "day");
    level.skyRotation = keys.Float("sky_rotation");
    level.skyAxis = keys.Vector("sky_axis");
    LoadForFights();
}
