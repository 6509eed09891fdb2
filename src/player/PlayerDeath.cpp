/*
 * Turns a player into a dead body and handles later hits on that body. Die reads deathState at the
 * start: the blocks for a first death count it, fix the view toward the killer, empty the
 * inventory and start the animation, while the rest runs again on each call. The other methods are
 * the steps of that first death.
 */
#include "assets/sounds/BodySounds.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/ProfileRecord.h"
#include "entities/Storyteller.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "player/BodyAnimation.h"
#include "player/PlayerEntity.h"
#include "world/collision/CollisionWorld.h"
#include "world/sound/LoopSound.h"
#include "world/sound/SoundSystem.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

#include <cmath>

namespace {

// Now and then the killer has something to say.
void Taunt(Character& killer, Character& victim) {
    constexpr float silence = 4; // since his last words
    // He needs a draw of 0 and more than 4 seconds of silence: at level time 100, spokeUntil must
    // lie below 96.
    if (Random().RandomInt(6) != 0 || killer.voice.spokeUntil >= Level().levelTime - silence) return;
    VoiceLines().Say(killer, &victim, LinesOf(killer, Occasion::Attack, &OwnWords::attack));
}

} // namespace

void PlayerEntity::Die(const Hit& hit) {
    constexpr int32_t shatteringDamage = 50;
    constexpr float shatteredHealth = -30;
    bool isFirstDeath = deathState == DeathState::Alive;
    PlayerRecord& record = Record();

    // Later hits don't replace the killer, who may also be null. The story is told of him again on
    // each call.
    if (isFirstDeath) death.killer = hit.attacker; // nobody has noted it yet when he gives up
    if (death.killer) Story().Now().NoteKiller(*death.killer);

    angularVelocity = {};
    damageMode = DamageMode::Takes;
    moveKind = MoveKind::Toss;
    if (record.carried.weapon) {
        record.carried.weapon = nullptr;
        record.viewState.heldModel = nullptr;
    }
    eulerAngles.x = eulerAngles.z = 0;
    if (isFirstDeath) SetLoopSound(*this, {}); // what hurts a dead body burns on
    boundsMax.z = -8;
    worldFlags |= WorldFlag::Body;

    if (isFirstDeath) {
        CountDeath();
        record.respawnTime = Level().levelTime + 1;
        record.viewState.moveState.moveType = PlayerMoveType::Dead;
        SetKillerYaw(hit.inflictor, hit.attacker);
        LoseEverything();
        if (death.killer) Taunt(*death.killer, *this);
    }
    orders.pointedEnemy = nullptr;
    drawn.flags = 0;
    // Both limits must be met: 60 damage at a health of -31 shatters the body, at exactly -30 it
    // doesn't. This isn't tied to the first death, so a later hit can do it too.
    if (hit.damage >= shatteringDamage && health < shatteredHealth && hit.inflictor && !hit.inflictor->isPlayer)
        Damage().ShatterBody(*this, hit.inflictor, static_cast<int32_t>(hit.damage));
    if (isFirstDeath) StartDeathAnimation();
    deathState = DeathState::Dead;
    // Comes after the bounds and flags have changed, so that the body is linked with its new,
    // lower box.
    Collision().LinkEntity(*this);
}

// The profile counts the deaths of each save slot.
void PlayerEntity::CountDeath() const {
    int32_t slot = Game().saveSlot;
    // Slots count from 1 and the array from 0, so slot 1 uses entry 0. A slot outside the array
    // counts nothing.
    if (slot < 1 || slot > std::ssize(Profile().deathCounts)) return;
    ++Profile().deathCounts[slot - 1];
    Profile().mustBeSaved = true;
}

void PlayerEntity::LoseEverything() {
    PlayerRecord& record = Record();
    record.carried.inventory = {};
    record.RemoveArmour();
}

void PlayerEntity::SetKillerYaw(const Entity* inflictor, const Entity* attacker) {
    // The attacker is preferred to the inflictor. Null, the entity in slot 0 and the player
    // himself don't qualify, and without a culprit the view keeps its present yaw.
    auto isCulprit = [this](const Entity* entity) { return entity && entity->slotIndex != 0 && entity != this; };
    const Entity* culprit = isCulprit(attacker) ? attacker : isCulprit(inflictor) ? inflictor : nullptr;
    if (!culprit) {
        deathYaw = eulerAngles.y;
        return;
    }
    Vector3 way = culprit->position - position;
    // A culprit straight along +y gives 90 degrees, one along -x gives 180.
    deathYaw = GameMath::RadToDeg(std::atan2(way.y, way.x));
}

void PlayerEntity::StartDeathAnimation() {
    struct FrameRange {
        int32_t first, last;
    };
    constexpr FrameRange standing[] = {{230, 249}, {249, 265}, {265, 293}, {293, 306}};
    constexpr FrameRange crouched{373, 385};
    // Moves on before use and wraps from 3 to 0, so standing deaths in a row look different. A
    // crouched death uses up a turn too, though it has just one animation.
    deathAnimationIndex = (deathAnimationIndex + 1) % 4;
    bool isCrouched = (Record().viewState.moveState.flags & PlayerMoveFlag::Crouched) != 0;
    FrameRange range = isCrouched ? crouched : standing[deathAnimationIndex];
    frame = range.first;
    animation.end = range.last;
    animation.priority = BodyAnimation::Death;
    Sound().Play(BodySound::Death, this);
}
