/*
 * Fills the level's record from the map's own keys and loads ahead of time what a fight would
 * otherwise have to wait for. The constructor first marks the entity as a pushing brush, then
 * writes into the shared record that Level() gives, and ends with LoadForFights, which needs
 * nothing from the keys.
 */
#include "objects/triggers/WorldEntity.h"

#include "assets/ModelCache.h"
#include "assets/sounds/BodySounds.h"
#include "assets/sounds/SoundEventCatalogue.h"
#include "assets/sounds/ThingSounds.h"
#include "assets/sounds/WeaponSounds.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "world/sound/SoundSystem.h"

#include <ranges>
#include <span>

// What a fight needs all of a sudden.
static void LoadForFights() {
    constexpr int32_t ofPlayer[] = {BodySound::Jump, BodySound::Drowning, BodySound::Gasp, BodySound::Breath};
    constexpr int32_t ofThings[] = {ThingSound::Scrape, ThingSound::ScrapeOfBarrel, ThingSound::Topple,
                                    ThingSound::Break,  ThingSound::Explosion,      ThingSound::SmallExplosion};
    constexpr int32_t ofHits[] = {WeaponSound::ArmourHit, WeaponSound::HitWood, WeaponSound::HitSoft,
                                  WeaponSound::HitStone, WeaponSound::HitMetal};
    // The spans merely point at the lists, so lists of different lengths can share one array; the
    // local ones live until the loops are done.
    const std::span<const int32_t> sounds[] = {
        ofPlayer, ofThings, ofHits, WeaponSound::Ricochets, PeopleSound::Pains, PeopleSound::RoughPains};
    constexpr std::string_view modelNames[] = {
        "models/characters/chunks/a.tri", "models/characters/chunks/b.tri", "models/characters/chunks/c.tri",
        "models/characters/chunks/d.tri", "models/characters/chunks/e.tri", "models/weapons/pieces/a.tri",
        "models/weapons/pieces/b.tri",    "models/weapons/pieces/c.tri",
    };
    // The lists run on as one sequence, so a further list needs just a place in the array above.
    for (int32_t entry : sounds | std::views::join)
        Sound().Preload(SoundEventCatalogue::Entry(entry));
    for (std::string_view name : modelNames)
        Models().Load(name);
}

WorldEntity::WorldEntity(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    moveKind = MoveKind::Push;
    collisionKind = CollisionKind::Brush;

    LevelRecord& level = Level();
    level.chapter = keys.Int("chapter");
    level.enemiesOf = keys.Int("enemies_of");
    // A number other than 0 makes this a home, so -1 does as well as 1.
    level.isHome = keys.Int("home") != 0;
    level.skyName = keys.Text("sky", "day");
    level.skyRotation = keys.Float("sky_rotation");
    level.skyAxis = keys.Vector("sky_axis");
    LoadForFights();
}
