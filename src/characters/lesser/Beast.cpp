/*
 * Gives an animal its moves, its voice, its bites and leaps, and a way of warning strangers before
 * it turns on them. The move table drives it: frames call RunFrameAction, and the end of a move
 * calls RunMoveEndAction. DecideAttack only picks the move, and the harm is done later by the
 * frames that bite. In idle frames WatchAndWarn keeps an eye on dialogue.partner, and a second
 * serious warning makes the two enemies. The sounds and warnings share voice.spokeUntil, which
 * spaces them out.
 */
#include "characters/lesser/Beast.h"

#include "assets/TextureManager.h"
#include "characters/base/MoveTable.h"
#include "characters/decisions/EndActions.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/Fighting.h"
#include "combat/shots/ShotSystem.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/MoveActions.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "world/CharacterRelations.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/sound/SoundSystem.h"

namespace {

namespace Move {
// PainA, PainB and PainC must stay next to each other, because Pain adds 0, 1 or 2 to the first.
enum {
    Stand = 1,
    StandAngry,
    Threaten,
    Bark,
    ShowTeeth,
    Sniff,
    BiteLow,
    BiteHigh,
    LeapAt,
    PainA,
    PainB,
    PainC,
    DeathA,
    DeathB,
    Turn,
    Walk,
    Run,
    Burn,
    Approach,
    Retreat,
    RunTo,
    RunFrom
};
} // namespace Move

namespace Event {
enum { Watch = 1, Call, Growl, Bite, Leap };
} // namespace Event

constexpr int32_t CallSound = 7, GrowlSound = 9, HowlSound = 11;

} // namespace

// clang-format off
// Steps that several moves share.
static const Steps WalkSteps{3.512f, 6.911f, 2.456f, 4.272f, 5.16f, 4.942f, 4.272f, 6.615f};
// One step for each frame: four for frames 161 to 164, as WalkSteps has eight for 153 to 160. A
// full round of the run adds up to about 85.6.
static const Steps RunSteps{11.155f, 25.162f, 27.589f, 21.692f};

// A row holds the id, the first and last frame, what happens at the end, the decision made
// meanwhile, the frame actions and the steps. Actions are counted from the move's own first frame,
// so {1, Event::Bite} in BiteLow falls on frame 73. Retreat and RunFrom play their frames from
// last to first and need their steps reversed to match. Burn borrows the frames of Run but has no
// end action.
const MoveTable Beast::Moves{
    {Move::Stand, 0, 11, EndAction::Idle, Decision::Stand, {{EveryFrame, Event::Watch}}},
    {Move::StandAngry, 12, 25, EndAction::Idle, Decision::Stand, {{EveryFrame, Event::Watch}}},
    {Move::Threaten, 26, 45, EndAction::Idle, Decision::Stand, {{EveryFrame, Event::Watch}}},
    {Move::Bark, 46, 54, EndAction::Idle, Decision::Stand, {{EveryFrame, Event::Watch}, {1, Event::Call},
     {4, Event::Call}}},
    {Move::ShowTeeth, 55, 59, EndAction::Idle, Decision::Stand, {{0, Event::Growl}}},
    {Move::Sniff, 60, 71, EndAction::Idle, Decision::None},
    {Move::BiteLow, 72, 79, EndAction::Resume, Decision::StepFacingEnemy, {{1, Event::Bite}, {2, Event::Bite},
     {4, Event::Bite}, {5, Event::Bite}}, {0, 8.57f, 11.397f, 5.512f, 1.776f, -0.788f, 0.808f, -1.987f}},
    {Move::BiteHigh, 80, 86, EndAction::Resume, Decision::StepFacingEnemy, {{2, Event::Bite}, {3, Event::Bite},
     {4, Event::Bite}, {5, Event::Bite}}, {0, 16.169f, 6.894f, 3.803f, -4.625f, 1.215f, 0.501f}},
    {Move::LeapAt, 87, 96, EndAction::Resume, Decision::None, {{1, Event::Leap}, {2, Event::Leap}, {3, Event::Leap},
     {4, Event::Bite}, {5, Event::Leap}, {6, Event::Bite}, {7, Event::Leap}, {8, Event::Bite}, {9, Event::Bite}},
     {0.004f, 5.304f, 0.102f, 8.523f, 19.589f, 3.179f, 18.59f, 4.629f, -4.434f, 3.514f}},
    {Move::PainA, 97, 101, EndAction::Resume, Decision::Go, {}, {0.712f, -0.637f, -35.731f, -17.782f, -1.044f}},
    {Move::PainB, 102, 108, EndAction::Resume, Decision::Go, {}, {-0.405f, -2.011f, -25.452f, -24.575f, -3.124f, -2.106f,
     2.975f}},
    {Move::PainC, 109, 113, EndAction::Resume, Decision::Go},
    {Move::DeathA, 114, 130, EndAction::SettleCorpse, Decision::Go, {}, {-1.383f, -23.848f, -39.326f, -4.539f, 5.228f,
     -1.049f, -1.829f, 0.942f, 1.584f, 0.862f, 0.14f, 0.16f, -0.249f, -0.246f, 0.217f, 0.65f, 0}},
    {Move::DeathB, 131, 139, EndAction::SettleCorpse, Decision::Go, {}, {0, -9.109f, -8.657f, -10.863f, -2.848f, -0.382f,
     0.707f, -0.066f, 0.067f}},
    {Move::Turn, 140, 152, EndAction::None, Decision::Approach, {}, {0.022f, 0.12f, 0.127f, 0.026f, -0.324f, -0.72f,
     -0.664f, -0.627f, -0.346f, 0.031f, 0.408f, 0.707f, 0.761f}},
    {Move::Walk, 153, 160, EndAction::Follow, Decision::Approach, {}, WalkSteps},
    {Move::Run, 161, 164, EndAction::Follow, Decision::Approach, {}, RunSteps},
    {Move::Burn, 161, 164, EndAction::None, Decision::Burn, {}, RunSteps},
    {Move::Approach, 153, 160, EndAction::Resume, Decision::StepFacing, {}, WalkSteps},
    {Move::Retreat, 160, 153, EndAction::Resume, Decision::StepFacing, {}, Backwards(WalkSteps)},
    {Move::RunTo, 161, 164, EndAction::Resume, Decision::StepFacing, {}, RunSteps},
    {Move::RunFrom, 164, 161, EndAction::Resume, Decision::StepFacing, {}, Backwards(RunSteps)},
};
// clang-format on

Beast::Beast(int32_t kind, const MapKeys& keys) : Actor(Moves.Moves(), keys) {
    constexpr int32_t dark = 1; // skin
    BecomeKind(kind);
    LoadModel(0, "body");
    ModelSlot& body = (*model.slots)[0];
    body.skinIndex = Textures().entityTextures.LoadForEntity(keys.Int("skin") == dark ? "d/dark" : "d/plain");

    // A level may set its own health; anything below 1 counts as not given.
    if (health < 1) health = 200;
    money = 0;
    mass = 100;
    gait.turnSpeed = 20;
    attack.range = 400; // it sprints from there, and leaps at last
    roleMoves[MoveRole::Stand] = Move::Stand;
    roleMoves[MoveRole::Run] = Move::Run;
    roleMoves[MoveRole::Walk] = Move::Walk;
    roleMoves[MoveRole::GoalWalk] = Move::Approach;
    roleMoves[MoveRole::GoalWalkBack] = Move::Retreat;
    roleMoves[MoveRole::GoalRun] = Move::RunTo;
    roleMoves[MoveRole::GoalRunBack] = Move::RunFrom;
    // Where others would back off, this one stays and shows its teeth.
    roleMoves[MoveRole::BackOff] = Move::ShowTeeth;
    voice.isSilent = attack.isClose = travel.ignoresWays = stance.tiltsToSlope = true;
    // At scale 1 the box is 32 wide and 50 high, at 1.5 it is 48 by 75. The origin stays 24 units,
    // scaled, above its bottom.
    boundsMin = Vector3{-16, -16, -24} * scale;
    boundsMax = Vector3{16, 16, 26} * scale;
    // Comes last, when the body, the roles and the box are complete.
    StartAtSpawn(keys.Text("item"));
}

void Beast::RunFrameAction() {
    switch (CurrentFrame().action) {
    case Event::Watch: return WatchAndWarn();
    case Event::Call: return Call();
    case Event::Growl: return Growl();
    case Event::Bite: return Bite();
    case Event::Leap: return Leap();
    default: return;
    }
}

void Beast::RunMoveEndAction() {
    switch (currentMove.endAction) {
    case EndAction::Resume: return EndActionResume(*this);
    case EndAction::Reconsider: return EndActionReconsider(*this);
    case EndAction::SettleCorpse: return EndActionSettleCorpse(*this);
    case EndAction::Idle: return PickIdleMove();
    case EndAction::Follow: return ChooseFollowMove(*this);
    default: return;
    }
}

// --- Voice

void Beast::Call() {
    voice.spokeUntil = Level().levelTime;
    Sound().Play(CallSound, this);
}

void Beast::Growl() {
    // Half a second ahead, where Call notes just the present, so the silence after a growl is
    // counted from that later moment.
    voice.spokeUntil = Level().levelTime + 0.5f;
    Sound().Play(GrowlSound, this);
}

void Beast::CallOrGrowl(float silence) {
    // After a growl at 10, which sets 10.5, a silence of 2 keeps it quiet until 12.5.
    if (voice.spokeUntil >= Level().levelTime - silence) return;
    if (Random().RandomInt(2) == 1) Call();
    else Growl();
}

void Beast::Howl() {
    voice.spokeUntil = Level().levelTime;
    Sound().Play(HowlSound, this);
}

// --- Attack

// Against a moving enemy it counts where that one will be in half a second.
bool Beast::DecideAttack() {
    constexpr float bitingRange = 48;
    constexpr float fastEnemy = 250;
    constexpr float leadingRange = 64;
    constexpr float reach = 96;
    constexpr float leapRange = 180;
    constexpr float sprintRange = 400;
    gait.hurries = true;
    // Holds even if no attack comes of it. PickIdleMove asks for the same role, so from now on it
    // stands angrily when idle too.
    roleMoves[MoveRole::Stand] = Move::StandAngry;
    CallOrGrowl(2);
    Vector3 direction = enemy->position - position;
    float distance = GameMath::NormalizeInPlace(direction);
    // A fast enemy doesn't count as close however near it is, because a bite would come too late.
    // At a distance of 40 it is leapt at instead.
    bool isClose = distance < bitingRange && Length(enemy->velocity) < fastEnemy;
    if (!isClose && distance >= leadingRange) {
        // An enemy at 150 that comes on at 120 counts as 90 away, which is within reach for a
        // bite. The direction changes along with the distance, so it also turns to where the enemy
        // will be.
        direction = enemy->position - position + 0.5f * enemy->velocity;
        distance = GameMath::NormalizeInPlace(direction);
        isClose = distance < reach;
    }
    if (!isClose && distance >= leapRange) {
        // From 180 on there is no attack yet, and below 400 it sprints to get there.
        if (distance < sprintRange) gait.sprints = true;
        return false;
    }
    gait.desiredYaw = GameMath::VectorToYaw(direction);
    TurnToDesiredYaw(*this);
    SetMove(isClose ? ChooseBite(direction, distance) : Move::LeapAt);
    // A leap keeps the sprint, so that it can run on if the enemy gets away.
    if (isClose) gait.sprints = false;
    return true;
}

int32_t Beast::ChooseBite(Vector3 direction, float distance) const {
    constexpr float bitingRange = 48;
    // The direction has length 1, so z tells the slope: -0.5 is 30 degrees downward. Steep slopes
    // settle the move before chance is asked.
    if (direction.z < -0.5f) return Move::BiteLow;
    if (direction.z < -0.1f) return Move::BiteHigh;
    if (direction.z > 0.5f) return Move::LeapAt;
    int32_t chance = Random().RandomInt(10);
    // On about level ground and nearer than 48 it bites low four times in ten, high two times and
    // leaps four times. Farther off the high bite takes the share of the low one.
    if (distance < bitingRange && chance < 4) return Move::BiteLow;
    return chance < 6 ? Move::BiteHigh : Move::LeapAt;
}

void Beast::Bite() {
    constexpr int32_t strength = 4;
    constexpr float jaws = 16; // ahead of it
    // Before the test for an enemy, so it is heard even when there is nobody left to bite.
    CallOrGrowl(1);
    if (!enemy) return;
    Vector3 direction = enemy->position - position;
    GameMath::NormalizeInPlace(direction);
    // The blow starts 16 units ahead, toward the enemy and not where the body faces. In a leap
    // each bite counts 8 instead of 4; with four biting frames in each of the three moves that
    // makes up to 32 against 16.
    Shots().StrikeAhead(*this, position + direction * jaws, direction,
                        currentMove.id == Move::LeapAt ? 2 * strength : strength, 0, DamageCause::Bite);
}

// The leaping move calls this on five of its frames, so a jump that can't start on one of them
// gets another chance.
void Beast::Leap() {
    constexpr float speed = 500;
    constexpr float lift = 200;
    if (!enemy) return;
    TurnToward(*this, enemy->position);
    // In the air it may still turn, but gets no new push.
    if (!standingOn) return;
    velocity = GameMath::AnglesToAxes(eulerAngles).forward * speed;
    // Replaces the upward part of the forward speed, so the height of the leap doesn't depend on
    // its pitch.
    velocity.z = lift;
    // Takes it off the ground at once. Otherwise the next leaping frame could push it again before
    // it has risen.
    standingOn = nullptr;
}

// --- Others

void Beast::ChooseTurn(Entity* other, bool toward) {
    if (!IsAlive() || !standingOn || !other) return;
    BeginTurn(*other, toward);
    // Turning toward the other, it steps back if there is room for 64 units behind it. Without
    // room, or when it turns away, it walks forward.
    SetMove(toward && CanStep(*this, -64) ? Move::Retreat : Move::Approach);
}

void Beast::RunBurning() {
    // Without an enemy, Bite and Leap do no more harm while it burns.
    enemy = nullptr;
    SetMove(Move::Burn);
}

void Beast::PickIdleMove() {
    if (Random().RandomUnit() <= 0.2f) return SetMove(Move::Threaten);
    // Reached eight times in ten, so it barks in about 8 of 100 cases, threatens in 20 and stands
    // in 72.
    if (Random().RandomUnit() > 0.1f) return SetMove(MoveOfRole(*this, MoveRole::Stand));
    SetMove(Move::Bark);
    // A first bark at once; the frames of the move add two more.
    Call();
}

void Beast::WatchAndWarn() {
    Character* other = dialogue.partner;
    if (!other) return;
    if (HasLostInterest(*other)) {
        // Once let go, the partner is not watched again until something sets a new one.
        dialogue.partner = nullptr;
        return;
    }
    const Relation* relation = Relations().FindRelation(*this, *other);
    // Only players are warned, and only those it has a relation with that isn't silent.
    if (!relation || (relation->flags & RelationFlag::Silent) || !other->isPlayer || !HasSomethingToSay(*other)) return;
    Warn(*other);
    // Starts the pause until the next warning. It also replaces the half second that a growl in
    // Warn has set ahead.
    voice.spokeUntil = Level().levelTime;
    if (!IsInFront(*this, *other)) TurnTo(other);
}

bool Beast::HasLostInterest(const Entity& other) const {
    constexpr float watchRange = 600;
    // Each of these is enough: the other is dead, farther than 600, out of sight, or has turned
    // its back.
    return !other.IsAlive() || Distance(position, other.position) > watchRange ||
           !HasClearLineBetweenEyes(*this, other) || !IsInFront(other, *this);
}

// Every nine seconds, or when it is answered. It lets the other one speak.
bool Beast::HasSomethingToSay(const Character& other) const {
    constexpr float pause = 9;
    constexpr float answerTime = 2.4f;
    constexpr float speechTime = 1.6f;
    float now = Level().levelTime;
    // Say it warned at 100. Unanswered, it speaks again after 109. If the other answers at 101, it
    // waits until 102.6 and must reply before 103.4, or the long pause applies again.
    if (other.voice.spokeUntil >= now - speechTime) return false;
    if (voice.spokeUntil < now - pause) return true;
    return other.voice.spokeUntil > now - answerTime && other.dialogue.partner == this &&
           other.voice.spokeUntil > voice.spokeUntil;
}

// Only bold ones mean it, and they say it once.
void Beast::Warn(Character& other) {
    // Only when the other has warned first and it hasn't yet. A temperament of 3 then loses heart
    // on a 4, 5 or 6, three times in seven; one of 6 or more never does.
    bool isProvokedLess = dialogue.warnings == 0 && other.dialogue.warnings != 0 && temperament < Random().RandomInt(7);
    bool meansIt = IsBold() && !isProvokedLess;
    // A serious warning was given before, so this time it attacks. One that doesn't mean it never
    // gets here, however often it calls.
    if (meansIt && dialogue.warnings != 0) {
        MakeHostile(*this, other);
        return Call();
    }
    SetMove(Move::Threaten);
    if (!meansIt) return Call();
    Growl();
    // Marks the serious warning. Any value but 0 would make the next one the last.
    dialogue.warnings = 3;
}

// --- Pain and death

void Beast::Pain(const Hit& hit) {
    UpdateDamageSkin(0, 0);
    // Comes before the tests below, so it strikes back even when it shows no pain. Harm from
    // something that is no character leaves nobody to retaliate against.
    if (Character* attacker = ToCharacter(hit.attacker)) RetaliateAgainst(*this, *attacker);
    // From hard skill on it neither howls nor flinches, so hits don't interrupt its attacks.
    if (!BeginPain() || Game().skill >= GameState::HardSkill) return;
    if (Random().RandomInt(2) == 1) Howl();
    if (!IgnoresPain(*hit.attacker)) SetMove(Move::PainA + Random().RandomInt(3));
}

void Beast::Die(const Hit& hit) {
    // When this says no, there is no howl and no death move.
    if (!BeginDeath(hit)) return;
    Relations().RemoveParticipant(*this);
    Howl();
    SetMove(Random().RandomInt(2) == 0 ? Move::DeathA : Move::DeathB);
}
