/*
 * Takes a character from his kind to his first Act. StartAtSpawn and InitDefaults set him up and
 * leave StartThinkGround for the next step, which puts him on the floor and calls StartCommon. One
 * who waits for a trigger is hidden instead; Use then calls ComeOut, and TriggeredSpawnThink
 * repeats until his place is free enough, shows him and calls StartCommon again. The think due
 * time tells the stages apart: 0 means hidden and not yet called.
 */
#include "assets/map/MapFormat.h"
#include "characters/base/Actor.h"
#include "characters/decisions/NavigationGoals.h"
#include "characters/markers/PlacesToGo.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/Fighting.h"
#include "combat/damage/DamageSystem.h"
#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "entities/Storyteller.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "foundation/RandomNumbers.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/Pose.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

#include <cmath>
#include <cstdlib>

// How a character comes into its level. Some hide until they are triggered.

// Characters think every sixth step, and not all in the same one.
float Actor::StepsApart() const {
    constexpr int32_t stepsOfThink = 6;
    // Slot 8 gives 2 steps.
    return static_cast<float>(slotIndex % stepsOfThink);
}

void Actor::BecomeKind(int32_t kind) {
    kindId = kind;
    moveKind = MoveKind::Step;
    collisionKind = CollisionKind::Box;
    drawn.kind = DrawKind::Character;
    // LoadModel writes into these slots, so they must exist before a body is loaded.
    model.MakeSlots();
}

void Actor::StartAtSpawn(std::string_view itemName) {
    ScaleModelBounds();
    // InitDefaults picks a frame from this move, so it has to be set before.
    SetMove(MoveOfRole(*this, MoveRole::Stand));
    Collision().LinkEntity(*this);
    BeginGroundStart(itemName);
}

void Actor::BeginGroundStart(std::string_view itemName) {
    territory.side = side == Side::Player ? 0 : side;
    SetThink<&Actor::StartThinkGround>();
    InitDefaults(itemName);
}

void Actor::InitDefaults(std::string_view itemName) {
    // A save brings back everybody's place by itself.
    bool registers = !(spawnOptions & CharacterOption::WaitsForTrigger) && !World().IsRestoring();
    // Who waits for a trigger is registered in ComeOut instead. If there is no room among the
    // relations, he is freed and nothing below may run.
    if (registers && !Relations().Register(*this)) return World().Free(*this);
    // The given name is looked up before the display name replaces it.
    person = CharacterNames::Find(givenName);
    givenName = CharacterNames::DisplayName(person);
    Story().Now().Prepare(*this);
    if (!isActive) return; // the story has no place for him any more

    drawn.flags |= DrawFlag::LitByLamps;
    stance.uprightHeight = boundsMax.z;
    // Taken from the place, so the same spot gives the same character: x = -12 gives 5.
    if (temperament == 0) temperament = std::abs(ToInt32(position.x) % 7); // 0, timid, to 6
    thinkDueTime = Level().levelTime + StepSeconds;
    worldFlags = (worldFlags | WorldFlag::Actor) & ~WorldFlag::Body;
    damageMode = DamageMode::DrawsAim;
    vitals.airUntil = Level().levelTime + Vitals::AirSupply;
    answersUse = true;
    // Doubled before the maximum is taken from it. A health other than the usual one is left
    // alone.
    if (side == Side::Player && health == UsualHealth) health = 2 * UsualHealth;
    maxHealth = health;
    deathState = DeathState::Alive;
    dialogue.isOpen = true;
    contentMask = ContentMask::Walker;
    previousPosition = position;
    gait.desiredYaw = eulerAngles.y;
    if (attack.range == 0) attack.range = 1024;
    if (reaction.range == 0) reaction.range = 2048;
    if (!itemName.empty() && ItemTable::Find(itemName)) dropItemName = itemName;
    if (currentMove.id != 0) {
        const AnimationMove& move = currentMove;
        // A random start keeps characters in the same move from moving as one. A move from frame
        // 10 to 19 draws from 10 frames.
        frame = move.firstFrame + Random().RandomInt(move.lastFrame - move.firstFrame + 1);
    }
    routeState.node = -1;
    attack.heat = 0;
}

void Actor::StartThinkGround() {
    constexpr float usualTurnSpeed = 40;
    bool waits = spawnOptions & CharacterOption::WaitsForTrigger;
    // Those who wait are dropped to the floor when they come out.
    if (!waits && Level().levelTime < 1) {
        DropToFloor(*this);
        if (standingOn) WalkMove(*this, 0, 0);
        if (!isActive) return;
    }
    if (gait.turnSpeed == 0) gait.turnSpeed = usualTurnSpeed;
    eyeHeight = UprightEyes(*this);
    StartCommon();
    // Must be last: StartCommon schedules a think, and hiding takes it back by setting the due
    // time to 0.
    if (waits) HideUntilTriggered();
}

void Actor::StartCommon() {
    if (!IsAlive()) return;
    if (Entity* found = World().FindByLabel(plan.postLabel)) post = found;
    if (!labels.target.empty()) FaceWalkTarget();
    if (!plan.leaderName.empty()) leader = World().FindByName(plan.leaderName);
    // Runs a second time for those who were hidden, and the home from the first time stays.
    if (auto* marker = home ? nullptr : World().Create<HomeMarker>()) {
        marker->AttachTo(*this);
        home = marker;
    }
    ScheduleThink<&Actor::Act>(0.1f + StepsApart() * StepSeconds);
}

// The home marker belongs to the character and goes with him.
void Actor::OnFreed() {
    if (home) World().Free(*home);
}

void Actor::FaceWalkTarget() {
    const Entity* target = World().PickRandomByLabel(labels.target);
    // A label that nobody bears is dropped. One that leads to something else than a patrol point
    // is kept, but he does not turn to it.
    if (!target) return labels.target.clear();
    if (target->kindId != Kinds::PatrolPoint) return;
    gait.desiredYaw = eulerAngles.y = GameMath::YawToward(position, target->position);
    if (!(spawnOptions & CharacterOption::WaitsForTrigger)) gait.pauseUntil = Level().levelTime + 3;
    SetMove(roleMoves[MoveRole::Stand]);
}

void Actor::HideUntilTriggered() {
    collisionKind = CollisionKind::None;
    moveKind = MoveKind::None;
    worldFlags |= WorldFlag::Hidden;
    // Use takes this 0 as the sign that he still hides.
    thinkDueTime = 0;
}

void Actor::ComeOut(Character* activator) {
    // Also makes the due time other than 0, so that another Use while he waits for room does not
    // bring him here again.
    ScheduleThink<&Actor::TriggeredSpawnThink>(StepSeconds);
    if (!Relations().Register(*this)) return World().Free(*this);
    Character* player = Player();
    const bool isProvoked = activator == player && (spawnOptions & CharacterOption::HostileWhenTriggered);
    if (!player || !(isProvoked || (spawnOptions & CharacterOption::ComesForPlayer))) return;
    MakeHostile(*this, *player);
    VoiceLines().Say(*this, player, LinesOf(*this, Occasion::ArmedIntruder, &OwnWords::attack));
}

// Near enough for their boxes to meet, also at a corner, or while he leaps.
static bool StandsInPlaceOf(const Character& other, const Actor& hidden) {
    // Two boxes reaching 16 to each side have their centres about 45 apart when they meet at a
    // corner, which is within 33 + 16 = 49.
    constexpr float elbowRoom = 33, tall = 72;
    const Vector3 gap = other.position - hidden.position;
    return other.IsAlive() && std::hypot(gap.x, gap.y) < elbowRoom + hidden.boundsMax.x && std::fabs(gap.z) < tall;
}

static bool IsCompanionInPlaceOf(const Actor& hidden) {
    const Character* player = Player();
    return player && Relations().HasParticipant([&](const Character& other) {
        return Follows(other, *player) && StandsInPlaceOf(other, hidden);
    });
}

// Whoever stands in its place would be crushed. A companion may never leave, so the wait for him has an end.
void Actor::TriggeredSpawnThink() {
    constexpr float pause = 0.5f, patience = 10;
    float now = Level().levelTime;
    const bool isPlayerInPlace = Player() && StandsInPlaceOf(*Player(), *this);
    // The 10 seconds for companions begin when the player is out of the way, and begin anew if he
    // steps back in.
    if (isPlayerInPlace) yieldsUntil = 0; // who follows him leaves after him
    else if (yieldsUntil == 0) yieldsUntil = now + patience;
    if (isPlayerInPlace || (now < yieldsUntil && IsCompanionInPlaceOf(*this)))
        return ScheduleThink<&Actor::TriggeredSpawnThink>(pause);
    spawnOptions &= ~CharacterOption::WaitsForTrigger; // first: whoever dies in its place may use it
    position.z += 1;
    DropToFloor(*this);
    SetMove(roleMoves[MoveRole::Stand]);
    // All three frames are the same, so the first picture does not blend from the pose he had
    // while hidden.
    frame = renderSnapshot.frame = renderSnapshot.blendFromFrame = currentMove.firstFrame;
    renderSnapshot.frameBlendStart = now + 0.1f;
    renderSnapshot.placeBlendStart = now + StepSeconds;
    // Clears the place before he gets his box back and is linked into the collision world.
    Damage().KillBoxOccupants(*this);
    collisionKind = CollisionKind::Box;
    moveKind = MoveKind::Step;
    worldFlags &= ~WorldFlag::Hidden;
    vitals.airUntil = now + Vitals::AirSupply;
    Collision().LinkEntity(*this);
    // The waiting flag is gone by now, so this time a patrol point also gives him his pause of 3
    // seconds.
    StartCommon();
    if (spawnOptions & CharacterOption::ComesForPlayer) SendToAlarm(*this); // also when he sees nobody
}

// Asks it to fight, or to go where it belongs.
void Actor::Use(Entity* other, Entity* activator) {
    const bool hides = (spawnOptions & CharacterOption::WaitsForTrigger) && thinkDueTime == 0;
    if (hides) return ComeOut(ToCharacter(activator));
    // The next label moves up once and is then empty; later uses send him to the same combat
    // label.
    if (!plan.nextCombatLabel.empty()) plan.combatLabel = std::exchange(plan.nextCombatLabel, {});
    if (!plan.combatLabel.empty()) SendToCombatPoint(*this);
    // The story is asked last, and if it takes the use for itself, no quarrel follows.
    if (!IsAlive() || enemy || !activator || Story().Now().GoToTheDead(*this, ToCharacter(other))) return;
    Character* user = activator->AsCharacter();
    const Relation* relation = user ? Relations().FindRelation(*this, *user) : nullptr;
    // Without a known relation nothing happens; with one, all but allies make him hostile.
    if (relation && relation->state != RelationState::Allied) MakeHostile(*this, *user);
}
