#include "audio/SoundEventCatalogue.h"
#include "audio/SoundSystem.h"
#include "audio/VoiceLineBank.h"
#include "combat/items/ItemTable.h"
#include "game/GlobalState.h"
#include "game/MapDescriptor.h"
#include "game/Services.h"
#include "persistence/ProfileRecord.h"
#include "player/BodyAnimation.h"
#include "player/PlayerClient.h"
#include "player/PlayerEntity.h"
#include "services/Achievements.h"
#include "world/collision/CollisionWorld.h"
#include "world/physics/EntityPhysics.h"

#include <cmath>

namespace {

// Now and then the killer has something to say.
void Taunt(Entity& killer, Entity& victim) {
    constexpr float Silence = 4; // since his last words
    if (Random().RandomInt(6) != 0 || killer.speechEndTime >= Level().levelTime - Silence) return;
    if (killer.bodyKind == 1) VoiceLines().SayLine(killer, &victim, 21, 0, 10);
    if (killer.bodyKind == 2) VoiceLines().SayLine(killer, &victim, 92, 0, 8);
}

} // namespace

void PlayerEntity::Die(Entity* inflictor, Entity* attacker, int32_t damageDealt) {
    constexpr int32_t ShatteringDamage = 50;
    constexpr float ShatteredHealth = -30;
    bool isFirstDeath = deathState == 0;
    bool wasAlive = health + static_cast<float>(damageDealt) > 0;
    PlayerClient& client = Client();

    bool isByRivals = attacker && (attacker->characterId == 14 || attacker->characterId == 13);
    if (isByRivals && Level().chapter == 1) Awards().UnlockAchievement(0x800);

    angularVelocity = {};
    damageMode = 1;
    moveKind = MoveKind::Toss;
    if (client.persistent.weapon) {
        client.persistent.weapon = nullptr;
        client.viewState.gunModel = nullptr;
        client.viewState.gunModelIndex = 0;
        client.viewState.gunParts[3].modelIndex = -1;
    }
    eulerAngles.x = eulerAngles.z = 0;
    if (isFirstDeath) SetLoopSound({}); // what hurts a dead body burns on
    client.loopSound = {};
    boundsMax.z = -8;
    worldFlags |= WorldFlag::Body;

    if (isFirstDeath) CountDeath();
    if (isFirstDeath && wasAlive) {
        client.respawnTime = Level().levelTime + 1;
        client.viewState.moveState.moveType = PlayerMoveType::Dead;
        SetKillerYaw(inflictor, attacker);
        LoseEverything();
        if (attacker) Taunt(*attacker, *this);
    }
    engagedCharacter = nullptr;
    renderFlags = 0;
    if (damageDealt >= ShatteringDamage && health < ShatteredHealth && inflictor && !inflictor->isPlayer) {
        Physics().ShatterEntity(*this, inflictor, damageDealt);
        effectFlags |= EffectFlag::Rocket;
    }
    if (isFirstDeath) StartDeathAnimation();
    deathState = 2;
    Collision().LinkEntity(*this);
}

// The profile counts the deaths of each save slot.
void PlayerEntity::CountDeath() const {
    int32_t slot = Global().saveSlot;
    if (slot < 1 || slot > 3) return;
    ++Profile().deathCounts[slot - 1];
    Profile().Save();
}

void PlayerEntity::LoseEverything() {
    PlayerClient& client = Client();
    for (int32_t item = 1; item <= ItemTable::Count(); ++item)
        client.persistent.inventory[item] = 0;
    client.RemoveArmour();
}

void PlayerEntity::SetKillerYaw(const Entity* inflictor, const Entity* attacker) {
    auto isCulprit = [this](const Entity* entity) { return entity && entity->slotIndex != 0 && entity != this; };
    const Entity* culprit = isCulprit(attacker) ? attacker : isCulprit(inflictor) ? inflictor : nullptr;
    float& yaw = Client().deathYaw;
    if (!culprit) {
        yaw = eulerAngles.y;
        return;
    }
    Vector3 way = culprit->position - position;
    yaw = GameMath::RadToDeg(std::atan2(way.y, way.x));
}

void PlayerEntity::StartDeathAnimation() {
    struct FrameRange {
        int32_t first, last;
    };
    constexpr FrameRange Standing[] = {{230, 249}, {249, 265}, {265, 293}, {293, 306}};
    constexpr FrameRange Crouched{373, 385};
    deathAnimIndex = (deathAnimIndex + 1) % 4;
    PlayerClient& client = Client();
    bool isCrouched = (client.viewState.moveState.flags & PlayerMoveFlag::Crouched) != 0;
    FrameRange range = isCrouched ? Crouched : Standing[deathAnimIndex];
    frame = range.first;
    client.animEnd = range.last;
    client.animPriority = BodyAnimation::Death;
    Sound().StartSoundAtEntity(SoundEventCatalogue::Entry(743), this, 2, 55);
}
