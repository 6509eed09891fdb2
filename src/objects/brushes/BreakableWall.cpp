/*
 * Makes a piece of the map breakable and, by option, absent until it is used. The constructor
 * chooses the way in: a solid wall with a label waits for a use, any other takes damage, and a
 * burning character can break it by touch. These ways meet in Break, which first shuts them off,
 * then does its damage, throws the rubble, fires the targets and gives up the wall last. Use and
 * Save tell from collisionKind whether the wall is there.
 */
#include "objects/brushes/BreakableWall.h"

#include "assets/map/MapFormat.h"
#include "assets/ModelCache.h"
#include "combat/damage/DamageSystem.h"
#include "combat/damage/Debris.h"
#include "entities/Character.h"
#include "entities/MapKeys.h"
#include "entities/SaveRecords.h"
#include "entities/Storyteller.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"
#include "world/Senses.h"

#include <algorithm>

namespace {

struct RubbleModels {
    std::string_view material;
    std::string_view large, small;
};

// The first is also that of every material which isn't here.
constexpr RubbleModels Sets[] = {
    {"wood", DebrisModel::CrateA, DebrisModel::CrateB},
    {"metal", DebrisModel::BentSheet, DebrisModel::Bolt},
    {"stone", "models/props/debris/stone_a.tri", "models/props/debris/stone_b.tri"},
    {"glass", "models/props/debris/glass_a.tri", "models/props/debris/glass_b.tri"},
};

// Upper and lower case are alike. A missing or unknown material gives 0, so such a wall also gets
// the wood surface in the constructor.
int32_t SetOf(std::string_view material) {
    const std::string name = ToLower(material);
    const RubbleModels* set = std::ranges::find(Sets, name, &RubbleModels::material);
    return set == std::end(Sets) ? 0 : static_cast<int32_t>(set - Sets);
}

} // namespace

BreakableWall::BreakableWall(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    moveKind = MoveKind::Push;
    if (spawnOptions & BreakableWallOption::LetsShotsThrough) drawn.flags |= DrawFlag::LetsShotsThrough;
    rubble = SetOf(keys.Text("material"));
    rubbleSpeed = keys.Float("speed");
    if (Sets[rubble].material == "wood") surfaceFlags = SurfaceFlag::Wood;
    // Both models are loaded now, so that they are in the cache when the wall breaks.
    for (std::string_view name : {Sets[rubble].large, Sets[rubble].small})
        Models().Load(name);
    SetBrushModel(*this, model.name);

    if (spawnOptions & BreakableWallOption::AppearsWhenUsed) {
        worldFlags |= WorldFlag::Hidden;
        collisionKind = CollisionKind::None;
        answersUse = true;
    } else {
        collisionKind = CollisionKind::Brush;
        answersUse = !label.empty();
    }
    // A solid wall with a label keeps its damage mode and health as they are. One that has yet to
    // appear does get health, 100 if the map gives less than 1, because it can be shot once it is
    // there.
    const bool breaksByUse = answersUse && collisionKind == CollisionKind::Brush;
    if (!breaksByUse) {
        if (health < 1) health = 100;
        damageMode = DamageMode::Takes;
    }
    maxHealth = health;
    answersTouch = true;
    Collision().LinkEntity(*this);
}

// The wall counts as its own inflictor here, so Break finds no direction for the rubble.
void BreakableWall::Touch(Entity* other, const Contact&) {
    if (!other->isPlayer && IsBurning(*other)) Break(this, other);
}

void BreakableWall::Use(Entity* other, Entity*) {
    if (collisionKind == CollisionKind::None) Appear();
    else Break(this, other);
}

void BreakableWall::Die(const Hit& hit) {
    // Full health is put back, or the wall would stay at the end of its strength after a hit that
    // it withstood. A hit without an attacker still breaks it.
    if ((spawnOptions & BreakableWallOption::WithstandsOthers) && hit.attacker && hit.attacker->IsActor()) {
        health = maxHealth;
        return;
    }
    Break(hit.inflictor, hit.attacker);
}

void BreakableWall::Appear() {
    BecomeSolid();
    Damage().KillBoxOccupants(*this);
    Collision().LinkEntity(*this);
}

// Shared by Appear and Load. Load needs the state alone, without killing whoever stands in the
// wall.
void BreakableWall::BecomeSolid() {
    collisionKind = CollisionKind::Brush;
    worldFlags &= ~WorldFlag::Hidden;
    answersUse = false;
}

void BreakableWall::Break(Entity* inflictor, Entity* attacker) {
    // A blast or a target that comes back to it must find nothing left to break.
    damageMode = DamageMode::None;
    answersUse = false;
    answersTouch = false;
    if (attacker) MakeNoise(*attacker, NoiseOf::Shot);
    // The burst and the rubble start from the middle of the wall. With a lower corner at 100 and a
    // size of 64, that is 132 on this axis.
    position = absBoundsMin + size * 0.5f;
    if (damage != 0) Damage().Burst(*this, attacker);
    // Away from the inflictor at 250 units a second. This must follow the move to the middle, from
    // which the direction is measured.
    velocity = inflictor ? position - inflictor->position : ZeroVector;
    GameMath::NormalizeInPlace(velocity);
    velocity *= 250;
    ThrowRubble();
    World().UseTargets(*this, attacker);
    Story().OnDeed(Deed::WallBroken, *this, attacker);
    if (damage != 0) ExplodeAndFree(*this);
    else World().Free(*this);
}

// More the heavier it is.
void BreakableWall::ThrowRubble() {
    // Without a mass it counts as 75: no large piece and three small ones. A mass of 300 gives 3
    // and 12; the limits are reached at 800 for large and 400 for small pieces.
    const Vector3 spread = size * 0.25f;
    const int32_t weight = mass == 0 ? 75 : mass;
    RandomNumbers& random = PictureRandom();
    const auto throwPieces = [&](int32_t pieceCount, std::string_view modelName) {
        for (int32_t i = 0; i < pieceCount; ++i) {
            const float x = random.RandomSigned(), y = random.RandomSigned(), z = random.RandomSigned();
            const Vector3 start = position + Vector3{x * spread.x, y * spread.y, z * spread.z};
            // This leaves the lambda alone: when a large piece fails, the small ones are still
            // tried.
            if (!ThrowPiece(DebrisPiece::OfProp, *this, modelName, rubbleSpeed, start)) return;
        }
    };
    throwPieces(std::min(weight / 100, 8), Sets[rubble].large);
    throwPieces(std::min(weight / 25, 16), Sets[rubble].small);
}

void BreakableWall::Save(SaveRecordGroup& group) {
    Entity::Save(group);
    // A wall that was solid from the start is saved as 0, since its constructor makes it solid
    // again.
    const bool hasAppeared =
        (spawnOptions & BreakableWallOption::AppearsWhenUsed) && collisionKind != CollisionKind::None;
    group.AddRecord({.id = Kind, .ints = {hasAppeared}, .floats = {health}});
}

void BreakableWall::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    const EntitySaveRecord* record = group.FindOptionalRecord(Kind); // older saves have none, or without its health
    if (!record) return;
    if (record->ints == std::vector<int32_t>{1}) BecomeSolid();
    if (!record->floats.empty()) health = record->floats.front();
}
