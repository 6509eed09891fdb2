/*
 * Runs a character that idles, talks and ducks when others fight. The move table drives it:
 * SayLine frames of the upright idle moves lead to RunFrameAction, which first drops an enemy it
 * need not fear, then either takes fright or turns and talks. Moves that end with Idle lead to
 * RunMoveEndAction, which picks the next one. Pain sets vitals.painUntil and RunFrameAction reads
 * it, so a hit also leads to crouching once the pain move has played.
 */
#include "characters/lesser/Bystander.h"

#include "characters/base/KindLook.h"
#include "characters/base/MoveTable.h"
#include "characters/decisions/EndActions.h"
#include "characters/decisions/NavigationGoals.h"
#include "characters/decisions/Talk.h"
#include "characters/quarrels/Blame.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "combat/damage/DamageTypes.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/MoveActions.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "foundation/RandomNumbers.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/sound/SoundSystem.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

namespace {

namespace Move {
enum { Stand = 1, StandB, Flinch, Cower, Gesture, PainA, PainB, DeathA, DeathB, CrouchDown, StayDown, Rise, Walk };
} // namespace Move

constexpr int32_t DeathCry = 2, PainCry = 3;
constexpr KindLook Look{.people = "b", .outfits = "work work work", .heads = TownsfolksHeads, .wearsThings = true};

// Who shoots, or fights: with a gun from afar, too.
bool IsDangerNear(const Character& character) {
    // At 500 units a shot heard in the last 1.5 seconds frightens, while a mere fight doesn't
    // until it is within 300.
    constexpr float shotRange = 700, fightRange = 300, justNow = 1.5f;
    if (IsFilmRunning()) return false;
    const auto isDangerous = [&](const Character& other) {
        const float distance = Distance(character.position, other.position);
        if (&other == &character || !other.IsAlive() || distance > shotRange) return false;
        const Entity* enemy = other.CanFight() ? other.enemy.Get() : nullptr;
        // A blade counts only when its bearer is within arm's length of his enemy; anybody else
        // alarms as soon as he has one.
        const bool fights = enemy && distance < fightRange &&
                            (!HasBlade(other) || Distance(other.position, enemy->position) < Character::ArmsLength);
        return (fights || WasHeardShooting(other, justNow)) &&
               Collision().Visibility().IsInVisibleSet(character.position, other.position);
    };
    return (Player() && isDangerous(*Player())) || Relations().HasParticipant(isDangerous);
}

} // namespace

// Frame ranges include both ends, so Walk's 284 to 295 needs exactly 12 steps of 6. Flinch and
// Cower share their frames, but Cower has no end action and no SayLine.
const MoveTable Bystander::Moves{
    {Move::Stand, 0, 51, EndAction::Idle, Decision::Stand, {{EveryFrame, FrameAction::SayLine}}},
    {Move::StandB, 52, 84, EndAction::Idle, Decision::Stand, {{EveryFrame, FrameAction::SayLine}}},
    {Move::Flinch, 85, 139, EndAction::Idle, Decision::Stand, {{EveryFrame, FrameAction::SayLine}}},
    {Move::Cower, 85, 139, EndAction::None, Decision::Idle},
    {Move::Gesture, 140, 174, EndAction::Idle, Decision::Stand, {{EveryFrame, FrameAction::SayLine}}},
    {Move::PainA, 175, 188, EndAction::Idle, Decision::None},
    {Move::PainB, 189, 204, EndAction::Idle, Decision::None},
    {Move::DeathA, 205, 220, EndAction::SettleCorpse, Decision::None},
    {Move::DeathB, 221, 237, EndAction::SettleCorpse, Decision::None},
    {Move::CrouchDown, 238, 245, EndAction::Idle, Decision::None},
    {Move::StayDown, 246, 275, EndAction::Idle, Decision::Stand},
    {Move::Rise, 276, 283, EndAction::Idle, Decision::None},
    {Move::Walk, 284, 295, EndAction::None, Decision::Approach, {}, std::vector<float>(12, 6.0f)},
};

Bystander::Bystander(int32_t kind, const MapKeys& keys) : Actor(Moves.Moves(), keys) {
    BecomeKind(kind);
    LoadBody(Look);

    if (health < 1) health = UsualHealth;
    mass = 200;
    voice.set = VoiceSet::Plain;
    attack.range = 64;
    roleMoves = {Move::Stand};
    roleMoves[MoveRole::Walk] = Move::Walk;
    roleMoves[MoveRole::CrouchDown] = Move::CrouchDown;
    roleMoves[MoveRole::CrouchStand] = Move::StayDown;
    roleMoves[MoveRole::StandUp] = Move::Rise;
    dialogue.isOpen = gait.staysWhenFacing = true;
    // The scale must be set by now: at 1 the body is 48 wide and 72 high, at 1.5 it is 72 and 108.
    boundsMin = Vector3{-24, -24, -24} * scale;
    boundsMax = Vector3{24, 24, 48} * scale;
    StartAtSpawn(keys.Text("item"));
}

void Bystander::TakeFright() {
    // Asked before CrouchFor can change the pose, so that only one who was still up calls for
    // help.
    const bool isUp = IsUpright(*this);
    CrouchFor(*this, TimeToCalm(*this));
    if (isUp) VoiceLines().Say(*this, enemy, Occasion::CallForHelp);
}

void Bystander::PickIdleMove() {
    if (IsCrouched(*this)) return SetMove(Move::StayDown);
    // Gesture stands here twice, so it gets two of five draws. Right after a gesture only the
    // first three entries are open, so it doesn't follow itself.
    constexpr int32_t moves[] = {Move::Stand, Move::StandB, Move::Flinch, Move::Gesture, Move::Gesture};
    int32_t move = moves[Random().RandomInt(currentMove.id == Move::Gesture ? 3 : 5)];
    SetMove(gait.standsStill && move == Move::Gesture ? Move::Stand : move);
}

void Bystander::ChooseTurn(Entity* other, bool toward) {
    // Only the wish to turn is noted here; TurnToDesiredYaw turns the body during Flinch, on its
    // SayLine frames.
    if (toward && other) WantToFace(*this, other->position);
    SetMove(Move::Flinch);
}

void Bystander::RunBurning() {
    enemy = nullptr;
    // Cower has no end action, so RunMoveEndAction leaves it alone and something else must end it.
    SetMove(Move::Cower);
}

void Bystander::SayAlertLine(Character* other) {
    VoiceLines().Say(*this, other, Occasion::SeesFight);
}

// It fears a weapon and not who carries it, and nobody whose shot went astray.
void Bystander::ForgiveWeapon() {
    if (!enemy || IsArmedPlayer(*enemy)) return;
    if (Relation* relation = Relations().FindRelation(*this, *enemy)) relation->flags &= ~RelationFlag::MadeHostile;
    enemy = nullptr;
}

void Bystander::RunFrameAction() {
    if (CurrentFrame().action != FrameAction::SayLine) return;
    ForgiveWeapon();
    const bool wasHurt = vitals.painUntil > Level().levelTime;
    // Fright goes before talk: hurt or alarmed, it leaves here without turning or speaking.
    if (wasHurt || IsDangerNear(*this)) return TakeFright();
    TurnToDesiredYaw(*this);
    Talk(*this);
}

void Bystander::RunMoveEndAction() {
    // The crouching moves have no SayLine frames, so RunFrameAction does nothing in them and a
    // crouched bystander can forgive only here.
    if (currentMove.endAction == EndAction::Idle) {
        ForgiveWeapon(); // or it would never rise
        return PickIdleMove();
    }
    if (currentMove.endAction == EndAction::SettleCorpse) EndActionSettleCorpse(*this);
}

void Bystander::Pain(const Hit&) {
    constexpr float pause = 3;
    float now = Level().levelTime;
    // Hits during the pause start no cry and no move: hurt at 10 with a draw of 0.5, it answers
    // again from 13.5.
    if (vitals.painUntil > now) return;
    vitals.painUntil = now + pause + Random().RandomUnit();
    Sound().Play(PainCry, this);
    SetMove(Random().RandomInt(2) == 0 ? Move::PainA : Move::PainB);
}

void Bystander::Die(const Hit& hit) {
    if (!BeginDeath(hit)) return;
    DropMoney();
    Sound().Play(DeathCry, this);
    SetMove(Random().RandomInt(2) == 0 ? Move::DeathA : Move::DeathB);
}
