#include "characters/armed/ArmedCharacter.h"

#include "assets/ModelCache.h"
#include "assets/TextureManager.h"
#include "characters/decisions/MonsterAi.h"
#include "characters/decisions/MonsterReactions.h"
#include "characters/decisions/Pose.h"
#include "combat/damage/DamageTypes.h"
#include "entities/EntityWorld.h"
#include "foundation/GameMath.h"
#include "game/flow/CompanionRecord.h"
#include "game/MapDescriptor.h"
#include "game/Services.h"
#include "world/collision/CollisionWorld.h"
#include "world/physics/EntityMovement.h"

#include <algorithm>
#include <fmt/format.h>

ArmedCharacter::ArmedCharacter(const CharacterKind& kind, const CompanionRecord& record)
    : AnimatedMonster(kind.moves.Moves()), kind(kind) {
    scriptName = record.scriptName;
    characterId = record.characterId;
    skinNames = record.skinNames;
    spawnOptions = record.spawnOptions;
    count = record.count;
    modelVariant = record.modelVariant;
    spawnKeyMap = record.spawnKeyMap;
}

void ArmedCharacter::LoadModel(size_t slot, std::string_view name) {
    ModelSlot& part = (*modelSlots)[slot];
    std::string path = fmt::format("models/characters/kind{}/{}.trx", kind.kind, name);
    part.modelIndex = Models().GetModelIndexAndEntry(path, part.model);
    ModelCache::SetEntityBoundsFromModel(*this, part.model.get(), modelSlotCount == 0);
    modelSlotCount = std::max(modelSlotCount, static_cast<int32_t>(slot) + 1);
}

// The words name the looks of head, torso and legs.
void ArmedCharacter::LoadSkins() {
    constexpr std::string_view usualSkin = "plain";
    constexpr size_t slotOfWord[] = {HitPart::Head, HitPart::Torso, HitPart::Legs};
    std::string_view rest = skinNames;
    for (size_t slot : slotOfWord) {
        std::string_view word = rest.substr(0, rest.find(' '));
        rest.remove_prefix(std::min(rest.size(), word.size() + 1));
        ModelSlot& part = (*modelSlots)[slot];
        part.skinIndex = Textures().entityTextures.LoadForEntity(kind.kind, static_cast<int32_t>(slot),
                                                                 word.empty() ? usualSkin : word);
        part.hasSkin = true;
    }
}

void ArmedCharacter::InitBody(std::string_view headModel) {
    constexpr Vector3 mins{-16, -16, -24};
    constexpr Vector3 maxs{16, 16, 48};
    kindId = kind.kind;
    moveKind = MoveKind::Step;
    collisionKind = CollisionKind::Box;
    drawKind = DrawKind::Character;
    AllocModelSlots();
    LoadModel(HitPart::Head, headModel);
    LoadModel(HitPart::Legs, "legs");
    LoadModel(HitPart::Torso, "torso");
    LoadSkins();

    if (health < 1) health = 100;
    shatterHealth = -200;
    mass = 200;
    bodyKind = kind.bodyKind;
    painHandler = kind.pain;
    deathHandler = kind.death;
    if (aimSpreadShift == 0) aimSpreadShift = 2;
    actorState.attackRange = 2000;
    actorState.roleMoves = kind.roleMoves;
    actorState.flags |= ActorFlag::Talks;
    if (actorState.scale == 0) actorState.scale = 1;
    boundsMin = mins * actorState.scale;
    boundsMax = maxs * actorState.scale;
}

void ArmedCharacter::StartAtSpawn(std::string_view itemClassName) {
    modelBoundsMin *= actorState.scale;
    modelBoundsMax *= actorState.scale;
    SetMove(MoveOfRole(*this, MoveRole::Stand));
    Collision().LinkEntity(*this);
    BeginGroundStart(itemClassName);
}

// Placing him beside the player starts his first move.
void ArmedCharacter::StartAsCompanion(const CompanionRecord& record) {
    health = record.health;
    actorState.scale = record.scale;
    BeginGroundStart(record.dropItemName);
    maxHealth = record.maxHealth;
    for (size_t slot = 0; slot < modelSlots->size(); ++slot) {
        for (size_t i = 0; i < record.modelSlots[slot].size(); ++i) {
            const SavedModelLayer& worn = record.modelSlots[slot][i];
            ModelSlotLayer& layer = (*modelSlots)[slot].layers[i];
            layer.damage = worn.damage;
            layer.blendWeight = worn.blendWeight;
            layer.blendTime = worn.blendTime;
            layer.previousState = worn.previousState;
            layer.currentState = worn.currentState;
        }
    }
}

bool ArmedCharacter::OnCheckAttack() {
    return Reactions().DecideAttackOrChase(*this);
}

void ArmedCharacter::ForgetEnemy(Entity*) {
    enemy = nullptr;
    SetMove(kind.burningMove);
}

void ArmedCharacter::PickIdleMove() {
    bool isTalking = (actorState.flags & ActorFlag::KeepsGesturing) || speechEndTime >= Level().levelTime - 1;
    if (!isTalking) return SetMove(MoveOfRole(*this, MoveRole::Stand));
    if (!PlaysRole(*this, MoveRole::Stand)) return;
    auto choice = Random().RandomInt(static_cast<int>(kind.gestures.size()));
    SetMove(kind.gestures[static_cast<size_t>(choice)]);
}

void ArmedCharacter::DodgeShot(Entity* other, bool toward) {
    constexpr float elbowRoom = 72;
    if (health < 1 || !standingOn) return;
    if (!other) return SetMove(MoveOfRole(*this, MoveRole::Stand));
    actorState.lastDodgeTime = Level().levelTime;
    actorState.threatEntity = toward ? other : nullptr;
    desiredYaw =
        toward ? GameMath::YawToward(position, other->position) : GameMath::YawToward(other->position, position);
    if (boundsMax.z <= CrouchedHeight) return SetMove(kind.dodge.crouched);
    if (!(actorState.flags & ActorFlag::HoldPosition)) {
        bool isClose = toward && Distance(position, other->position) <= elbowRoom;
        return SetMove(isClose ? kind.dodge.walkBack : kind.dodge.walk);
    }
    // Who holds its position just steps aside, unless it would step out of its way first.
    int32_t side = Decisions().ProbeDirection(*this, 48, 90, 0);
    int32_t sideThen = Decisions().ProbeDirection(*this, 48, 90 + desiredYaw - eulerAngles.y, side);
    if (side == sideThen) SetMove(side < 0 ? kind.dodge.sideA : kind.dodge.sideB);
    else Movement().TurnTowardIdealYaw(*this);
}
