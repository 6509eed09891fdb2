/*
 * Gives an armed character its body and figures and picks the moves it idles, burns and turns
 * with, mostly from its kind. A companion's record adds who he is in the constructor and his
 * condition in StartAsCompanion. Action numbers from frames and finished moves are passed to
 * shared decisions or to the story, and numbers not listed go to a general handler.
 */
#include "characters/armed/ArmedCharacter.h"

#include "characters/decisions/EndActions.h"
#include "characters/decisions/FrameDecisions.h"
#include "characters/decisions/Talk.h"
#include "combat/damage/DamageTypes.h"
#include "entities/Character.h"
#include "entities/CompanionRecord.h"
#include "entities/LevelRecord.h"
#include "entities/MoveActions.h"
#include "entities/Storyteller.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

ArmedCharacter::ArmedCharacter(const CharacterKind& kind, const CompanionRecord& record)
    : Actor(kind.moves.Moves()), kind(kind) {
    givenName = record.givenName;
    person = record.person;
    outfit = record.outfit;
    spawnOptions = record.spawnOptions;
    mapKeys = record.mapKeys;
    // InitBody multiplies the bounds by this, so it has to be set before then.
    scale = record.scale;
}

void ArmedCharacter::InitBody() {
    BecomeKind(kind.kind);
    LoadBody(kind.look);

    // Health below 1 counts as not set, and so does a spread shift of 0 below; other values are
    // kept.
    if (health < 1) health = UsualHealth;
    mass = 200;
    voice.set = kind.voiceSet;
    if (attack.spreadShift == 0) attack.spreadShift = 2;
    attack.range = 2000;
    roleMoves = kind.roleMoves;
    dialogue.isOpen = true;
    boundsMin = BodyMins * scale;
    boundsMax = BodyMaxs * scale;
}

// Placing him beside the player starts his first move.
void ArmedCharacter::StartAsCompanion(const CompanionRecord& record) {
    health = record.health;
    ScaleModelBounds();
    BeginGroundStart(record.dropItemName);
    maxHealth = record.maxHealth;
    // The slots of the model set the count, so the record needs a wear entry for each of them.
    for (size_t slot = 0; slot < model.slots->size(); ++slot)
        (*model.slots)[slot].layers = record.wear[slot];
}

void ArmedCharacter::RunFrameAction() {
    int32_t action = CurrentFrame().action;
    switch (action) {
    case FrameAction::None: return;
    case FrameAction::SayLine: return Talk(*this);
    case FrameAction::Land: return CheckLanding(*this);
    case FrameAction::StoryFrame: return Story().Now().WalkToGoal(*this);
    case FrameAction::Follow: return ChooseFollowMove(*this);
    case FrameAction::ShowWeapon: return ShowWeapons(*this);
    default: return ActOnFrame(action);
    }
}

void ArmedCharacter::RunMoveEndAction() {
    int32_t action = currentMove.endAction;
    switch (action) {
    case EndAction::None: return;
    case EndAction::Resume: return EndActionResume(*this);
    case EndAction::Reconsider: return EndActionReconsider(*this);
    case EndAction::SettleCorpse: return EndActionSettleCorpse(*this);
    case EndAction::Idle: return EndIdleMove();
    case EndAction::RunOrCrouch: return RunOrCrouch(*this);
    case EndAction::StandOnGround: return StandOnGround(*this);
    case EndAction::Follow: return ChooseFollowMove(*this);
    case EndAction::CrouchRun: return StartRole(*this, MoveRole::CrouchRun);
    case EndAction::Run: return StartRole(*this, MoveRole::Run);
    case EndAction::StoryFrame: return Story().Now().WalkToGoal(*this);
    case EndAction::LeaveGoal: return Story().Now().LeaveGoal(*this);
    default: return EndMove(action);
    }
}

void ArmedCharacter::RunBurning() {
    // Whoever burns drops his enemy before the burning move starts.
    enemy = nullptr;
    SetMove(kind.burningMove);
}

void ArmedCharacter::PickIdleMove() {
    // Speech counts for one more second after its end: if it lasted until 10, he still talks at
    // 10.5 but not at 11.5.
    bool isTalking = voice.keepsGesturing || voice.spokeUntil >= Level().levelTime - 1;
    if (!isTalking) return SetMove(MoveOfRole(*this, MoveRole::Stand));
    // Gestures start only from a standing move; while he talks, a move of another role is left to
    // go on.
    if (!PlaysRole(*this, MoveRole::Stand)) return;
    SetMove(OneOf(gestures));
}

void ArmedCharacter::ChooseTurn(Entity* other, bool toward) {
    constexpr float elbowRoom = 72;
    constexpr int32_t fierce = 4;
    if (!IsAlive() || !standingOn) return;
    if (!other) return SetMove(MoveOfRole(*this, MoveRole::Stand));
    BeginTurn(*other, toward);
    // The height of the box tells whether he crouches, and this comes before distance and
    // temperament.
    if (boundsMax.z <= CrouchedHeight) return SetMove(kind.dodge.crouched);
    if (!gait.staysWhenFacing) {
        bool isClose = toward && Distance(position, other->position) <= elbowRoom;
        // A run move of 0 means that the kind has none, so he walks. With one, a temperament of 3
        // and 60 units to somebody he turns toward, he gets runBack; at 100 units he gets run.
        bool runs = kind.dodge.run != 0 && temperament <= fierce;
        if (runs) return SetMove(isClose ? kind.dodge.runBack : kind.dodge.run);
        return SetMove(isClose ? kind.dodge.walkBack : kind.dodge.walk);
    }
    // Who holds its position just steps aside, unless it would step out of its way first.
    LeftOrRight aside = FindFreeSide(*this, 48);
    // The side is reckoned from the yaw he wants, but the step from the yaw he has. If he wants 90
    // and faces 60, the difference of 30 is added to the angle of the side.
    float angleThen = YawAside(aside) + gait.desiredYaw - eulerAngles.y;
    if (aside != LeftOrRight::Neither && CanStep(*this, 48, angleThen))
        SetMove(aside == LeftOrRight::Right ? kind.dodge.stepRight : kind.dodge.stepLeft);
    else TurnToDesiredYaw(*this);
}
