/*
 * Compiles a few boxes into a map, reads that back and runs the game's own steps on it. The
 * constructor puts the map into the game and the world entity into slot 0, the Add methods fill
 * the slots behind it, and PlacePlayer brings in the player, who takes part in collision only from
 * then on. RunSteps and RunSeconds just step the level, while Play and PlayUntil let the
 * characters look round before each step.
 */
#include "support/BoxLevel.h"

#include "assets/map/MapReader.h"
#include "assets/ModelCache.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/EntityTable.h"
#include "entities/GameState.h"
#include "entities/PlayerRecord.h"
#include "game/GameStep.h"
#include "player/PlayerEntity.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"

#include <cmath>

BoxLevel::BoxLevel(const MapSource& source, MapShape shape) {
    MapReader::Read(CompileMap(source, shape), map);
    PutOnto(map);
    Entity& world = Entities().Place(0, std::make_unique<Entity>("world"));
    world.collisionKind = CollisionKind::Brush;
}

BoxLevel::~BoxLevel() {
    // The map is a member of this class and is gone before the destructor of TestGame runs, so it
    // has to be taken off here.
    TakeOff();
}

MapSource BoxLevel::Room() {
    MapSource source;
    source.AddRoom({-512, -512, 0}, {512, 512, 512}, "wall");
    return source;
}

// The table takes over the entity, and the reference is for the caller to go on with. Linking
// comes last, when place and bounds are set: whoever changes them afterwards must link again, as
// DropBodies does.
Entity& BoxLevel::Add(std::unique_ptr<Entity> entity) {
    EntityTable& table = Entities();
    int32_t slot = table.count++;
    Entity& added = table.Place(slot, std::move(entity));
    Collision().LinkEntity(added);
    return added;
}

static void TakeBox(Entity& entity, Vector3 position) {
    entity.collisionKind = CollisionKind::Box;
    entity.position = position;
    entity.boundsMin = {-16, -16, -24};
    entity.boundsMax = {16, 16, 32};
}

Entity& BoxLevel::AddBox(Vector3 position) {
    auto entity = std::make_unique<Entity>("box");
    TakeBox(*entity, position);
    return Add(std::move(entity));
}

Character& BoxLevel::AddCharacter(Vector3 position) {
    auto character = std::make_unique<Character>();
    TakeBox(*character, position);
    return static_cast<Character&>(Add(std::move(character)));
}

Entity& BoxLevel::AddBrushModel(int number, Vector3 position, std::unique_ptr<Entity> entity) {
    if (!entity) entity = std::make_unique<Entity>("brushes");
    entity->collisionKind = CollisionKind::Brush;
    entity->position = position;
    // Number 2 becomes the model name "*2". An entity that was passed in keeps its class, but its
    // collision kind and position are overwritten.
    SetBrushModel(*entity, "*" + std::to_string(number));
    return Add(std::move(entity));
}

Entity* BoxLevel::Find(int32_t kind, const Entity* behind) {
    const auto all = EntitiesOfKind(kind);
    return behind ? all.After(*behind) : all.First();
}

Character* BoxLevel::FindCharacter(int32_t kind, const Entity* behind) {
    return ToCharacter(Find(kind, behind));
}

PlayerEntity& BoxLevel::PlacePlayer(Vector3 place, int32_t weapon) {
    PlayerEntity& player = Player();
    player.position = place;
    player.ResetForNewGame();
    player.BeginLevel();
    // With 0 he keeps what the new game gave him. Otherwise the holster is emptied as well, so
    // that this weapon is the one he has in hand or holster.
    if (weapon != 0) {
        PlayerBelongings& carried = player.Record().carried;
        carried.holsteredWeapon = nullptr;
        carried.weapon = ItemTable::Find(weapon);
    }
    Relations().Register(player);
    Collision().LinkEntity(player);
    return player;
}

void BoxLevel::RunSteps(int count) {
    for (int i = 0; i < count; ++i)
        RunLevelStep();
}

void BoxLevel::RunSeconds(float seconds) {
    // Sixty steps make a second, rounded to the nearest: 0.5 gives 30 steps, and 0.01 gives one.
    RunSteps(static_cast<int>(std::lround(seconds * 60)));
}

void BoxLevel::Play(float seconds) {
    PlayUntil(seconds, [] { return false; });
}

// The question is put before each step and once more at the end. If the answer is yes at the
// start, no step runs, but it is asked twice, so `happened` must not change its answer by being
// asked.
bool BoxLevel::PlayUntil(float seconds, const std::function<bool()>& happened) {
    constexpr int32_t pairsInAStep = 16;
    for (auto i = std::lround(seconds / StepSeconds); i > 0 && !happened(); --i) {
        LookRound(pairsInAStep);
        RunLevelStep();
    }
    return happened();
}
