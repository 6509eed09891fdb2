/*
 * Sets this character up from its kind table and spawn options, and turns the numbers in its move
 * table into calls. Init runs before either start routine and leaves the CloseCombat flag by which
 * DecideAttack later chooses between shooting and striking. While a move plays, RunFrameEvent
 * serves its frames, and RunMoveEndAction decides what follows. The lines it speaks are picked
 * here as well, by occasion and health.
 */
#include "characters/kind18/MonsterKind18.h"

#include "audio/VoiceLineBank.h"
#include "characters/decisions/MonsterAi.h"
#include "characters/decisions/Pose.h"
#include "entities/SpawnKeys.h"
#include "foundation/GameMath.h"
#include "game/MapDescriptor.h"
#include "game/Services.h"
#include "objects/story/StoryScripts.h"

namespace {

namespace SpawnOption {
constexpr int32_t CloseCombat = 0x40;
constexpr int32_t NoLightSampling = 0x80;
} // namespace SpawnOption

constexpr int32_t Gestures[] = {2, 4, 5, 6, 7, 8, 9, 10, 11, 11};
constexpr DeathFall UsualFall{45, 7, 18};
constexpr DeathFall Falls[] = {{41, 7, 11}, {42, 6, 8}, {43, 6, 9}, {44, 7, 15}, {45, 7, 18}};
constexpr DeathFall CrouchedFalls[] = {{64, 6, 9}, {64, 6, 9}, {65, 7, 11}, {67, 6, 20}};

} // namespace

// The numbers of moves refer to the Moves table and have to change with it. The roleMoves go by
// position, so their order must be that of MoveRole.
const CharacterKind MonsterKind18::Kind{
    .kind = 18,
    .bodyKind = 2,
    .pain = PainId::MonsterKind18Pain,
    .death = DeathId::MonsterKind18Die,
    .moves = Moves,
    .roleMoves = {1, 70, 16, 13, 73, 58, 68, 69, 46, 49, 47, 50, 0, 59, 60, 62, 63, 20, 23},
    .dodge = {.crouched = 48, .sideA = 59, .sideB = 60, .walk = 46, .walkBack = 47},
    .burningMove = 19,
    .gestures = Gestures,
    .painMoves = {.crouched = {33, 33, 33},
                  .torso = {35, 29, 30, 28},
                  .front = {33, 38},
                  .behind = {39, 34},
                  .left = {37, 32},
                  .right = {36, 31},
                  .anywhere = 40},
    .usualFall = UsualFall,
    .falls = Falls,
    .crouchedFalls = CrouchedFalls,
};

MonsterKind18::MonsterKind18(const PairListMap& keys, SpawnKeyScratch& scratch) : ArmedCharacter(Kind, keys, scratch) {
    Init();
    StartAtSpawn(scratch.itemClassName);
}

MonsterKind18::MonsterKind18(const CompanionRecord& record) : ArmedCharacter(Kind, record) {
    Init();
    StartAsCompanion(record);
}

void MonsterKind18::Init() {
    constexpr int32_t steppingBack = 13; // this one backs away where others turn round
    InitBody(modelVariant == 2 ? "head2" : "head");
    bool strikes = spawnOptions & SpawnOption::CloseCombat;
    LoadModel(WeaponSlot, strikes ? "strike" : "gun");
    // The club is in hand from the start. The gun stays hidden until a crouched attack or frame
    // event 6 shows it, which is why DecideShot may have to draw first.
    ShowWeapon(strikes);
    if (strikes) actorState.flags |= ActorFlag::CloseCombat;
    if (spawnOptions & SpawnOption::NoLightSampling) renderFlags |= RenderFlag::NoLightSampling;
    // Only fills a gap: a damage that is already set stays.
    if (bulletDamage == 0) bulletDamage = 3;
    // Needs both a script name and this one character id. The role is then given the move of
    // BackOff, so whatever asks for GoalWalk gets that one.
    if (!scriptName.empty() && characterId == steppingBack)
        actorState.roleMoves[MoveRole::GoalWalk] = MoveOfRole(*this, MoveRole::BackOff);
}

void MonsterKind18::RunFrameEvent(bool firstRecord) {
    // The ids are those written in the move table; one without a case does nothing. Events 3 and 4
    // are the same run, firing from the left hand with -1 and from the right with 1.
    switch (FrameEventId(firstRecord)) {
    case 1: return Decisions().FrameVoiceLine(*this, false);
    case 2: return FireAimedBullets(4, false);
    case 3: return FireWhileAdvancing(-1);
    case 4: return FireWhileAdvancing(1);
    case 5:
        // The enemy may be gone by the time this frame comes.
        if (enemy) FacePoint(*this, enemy->position);
        return;
    case 6: return ShowWeapon(true);
    case 7: return FrameCloseIn();
    case 8: return MeleeStrike();
    case 9: return Decisions().CheckLanding(*this);
    case 10: return Story().RunNpcFrameEventHook(*this);
    default: return;
    }
}

void MonsterKind18::RunMoveEndAction() {
    constexpr int32_t startled = 22;
    // These ids are counted apart from the frame events: 8 calls the story hook here but strikes a
    // blow there.
    switch (MoveEndActionId()) {
    case 1: return Decisions().EndActionResume(*this);
    case 2: return Decisions().EndActionReconsider(*this);
    case 3: return Decisions().EndActionSettleCorpse(*this);
    case 4: return EndActionFindTarget();
    case 5: return SetMove(startled);
    case 6: return Decisions().StartActionMove2OrLow(*this);
    case 7: return Decisions().StartActionMove0OnGround(*this);
    case 8: return Story().RunNpcFrameEventHook(*this);
    default: return;
    }
}

// After a fright it stands and looks for a while.
void MonsterKind18::EndActionFindTarget() {
    constexpr float frightTime = 3;
    // With the last activity at 10 it leaves the move alone until 13.
    if (lastActivityTime > Level().levelTime - frightTime) return;
    // Stand comes first, so that a move begun by FindTarget isn't overwritten.
    SetMove(MoveOfRole(*this, MoveRole::Stand));
    Decisions().FindTarget(*this);
}

void MonsterKind18::SaySometimes(int32_t category, int32_t lineCount) {
    constexpr float silence = 4;
    if (speechEndTime < Level().levelTime - silence) VoiceLines().SayLine(*this, enemy, category, 0, lineCount);
}

void MonsterKind18::SayAlertLine(Entity* other) {
    VoiceLines().SayLine(*this, other, 94, 0, 4);
}

// The weaker it is, the louder.
void MonsterKind18::SayPainLine(Entity& attacker) {
    int32_t line = health < 25 ? 4 : health < 50 ? 3 : health < 75 ? 2 : 1;
    VoiceLines().SayReply(*this, &attacker, 97, line);
}

void MonsterKind18::SayDeathLine(Entity& attacker) {
    VoiceLines().SayDeathLine(*this, &attacker, 97, 4, 2);
}
