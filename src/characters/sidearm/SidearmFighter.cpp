/*
 * Sets a fighter up from its kind's table and links the actions named by its moves to the methods
 * that do them. Both constructors run Init before placing the fighter, so weapon models, damage
 * and resting move are settled by then. While a move plays, ActOnFrame handles the actions of its
 * frames; when it is over, EndMove picks what follows. Facing and cries of pain are here too.
 */
#include "characters/sidearm/SidearmFighter.h"

#include "assets/sounds/BodySounds.h"
#include "characters/decisions/EndActions.h"
#include "characters/decisions/Talk.h"
#include "entities/Character.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/MoveActions.h"
#include "entities/Sides.h"
#include "entities/Storyteller.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/sound/SoundSystem.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

// The kind is kept by reference, not copied, so it has to outlive the fighter; the kinds in use
// are constants that last as long as the program.
SidearmFighter::SidearmFighter(const SidearmKind& kind, const MapKeys& keys)
    : ArmedCharacter(kind.character, keys), sidearm(kind) {
    Init();
    StartAtSpawn(keys.Text("item"));
}

SidearmFighter::SidearmFighter(const SidearmKind& kind, const CompanionRecord& record)
    : ArmedCharacter(kind.character, record), sidearm(kind) {
    Init();
    StartAsCompanion(record);
}

int32_t SidearmFighter::WeaponItem() const {
    return ItemIndex::Pistol;
}

void SidearmFighter::Init() {
    InitBody();
    // This option decides between club and gun for good: isClose is what StrikesOnly reads. The
    // club is in view from the start, while guns stay hidden until they are shown.
    if (spawnOptions & SidearmOption::CloseCombat) {
        LoadModel(BodySlot::Weapon, "strike");
        attack.isClose = true;
    } else if (!sidearm.hasTwoGuns) {
        LoadModel(BodySlot::Weapon, "gun");
        HideWeapons(*this);
    } else {
        LoadModel(BodySlot::Weapon, "left");
        LoadModel(BodySlot::OtherWeapon, "right");
        HideWeapons(*this);
    }
    if (spawnOptions & SidearmOption::NoLightSampling) drawn.flags |= DrawFlag::NoLightSampling;
    // Zero means that no damage was set for this fighter, and the kind's own is taken; other
    // values stand.
    if (attack.bulletDamage == 0) attack.bulletDamage = sidearm.bulletDamage;
    if (IsTimid() && sidearm.restWhenCalm != 0) roleMoves[MoveRole::Rest] = sidearm.restWhenCalm;
}

void SidearmFighter::ActOnFrame(int32_t action) {
    switch (action) {
    case FrameAction::FireLeft: return FireAimedBullets(-4, true);
    case FrameAction::FireRight: return FireAimedBullets(4, false);
    case FrameAction::Strike: return MeleeStrike();
    case FrameAction::CloseIn: return CloseIn();
    case FrameAction::TurnWhenNotFacing: return TurnWhenNotFacing();
    case FrameAction::FaceTarget: return FaceTarget();
    case FrameAction::FireSteppingRight: return FireAside(LeftOrRight::Right);
    case FrameAction::FireSteppingLeft: return FireAside(LeftOrRight::Left);
    default: return;
    }
}

// After a fright it stands and looks for a while.
void SidearmFighter::EndIdleMove() {
    constexpr float frightTime = 3;
    // With the last activity at 10, the idle move is left alone until level time 13.
    if (lastActivityTime > Level().levelTime - frightTime) return;
    SetMove(MoveOfRole(*this, MoveRole::Stand));
    FindTalkPartner(*this);
}

void SidearmFighter::EndMove(int32_t action) {
    switch (action) {
    // Steady fire starts itself again here, so it is PauseFire that breaks the round.
    case EndAction::AimSteadily: return SetMove(sidearm.steadyFire);
    case EndAction::LowerGun:
        // The usual follow-up is chosen first; the gun is lowered only if that turned out to be
        // standing.
        EndActionResume(*this);
        if (PlaysRole(*this, MoveRole::Stand)) SetMove(sidearm.lowerGun);
        return;
    case EndAction::StandReady: {
        bool isCalm = sidearm.readyWhenCalm != 0 && (!enemy || IsTimid());
        return SetMove(isCalm ? sidearm.readyWhenCalm : sidearm.ready);
    }
    case EndAction::StorySpawn: return Story().Now().RiseAgain(*this);
    default: return;
    }
}

bool SidearmFighter::AimsSteadily() const {
    // Kinds without this move have 0, which must not match a current move numbered 0.
    return sidearm.steadyFire != 0 && currentMove.id == sidearm.steadyFire;
}

bool SidearmFighter::CanFlinch() const {
    return !AimsSteadily();
}

void SidearmFighter::TurnWhenNotFacing() {
    // Either of the two is enough: a fighter that faces its enemy still turns if what has its
    // attention is out of its facing.
    for (const Entity* other : {static_cast<Entity*>(enemy), attention.to.Get()})
        if (other && !IsFacingTarget(*this, *other)) return SetMove(sidearm.turn);
}

void SidearmFighter::FaceTarget() {
    const Entity* target = enemy ? enemy : attention.to.Get();
    if (target) WantToFace(*this, target->position);
}

// The weaker it is, the louder.
void SidearmFighter::CryInPain(Character* attacker) {
    constexpr float hurtStep = 25;
    // Health of 80 gives 0, 60 gives 1, 40 gives 2 and 20 gives 3, which picks the voice line or
    // the sound.
    int32_t weakness = health < hurtStep ? 3 : health < 2 * hurtStep ? 2 : health < 3 * hurtStep ? 1 : 0;
    if (kind.voiceSet == VoiceSet::Rough) return VoiceLines().Say(*this, attacker, Occasion::RoughCries.Line(weakness));
    Sound().Play(PeopleSound::Pains[weakness], this);
}

void SidearmFighter::CryDying(Character* attacker) {
    if (kind.voiceSet == VoiceSet::Rough) return ArmedCharacter::CryDying(attacker);
    Sound().Play(PeopleSound::Death, this);
}
