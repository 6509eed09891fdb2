/*
 * Drives a door through its cycle of AtRest, GoingOut, FarEnd and ComingBack, which movePlan.state
 * holds. Use passes a request on to the team, where Open or Close starts a slide or a turn; when
 * that ends, MoveFinished picks ReachedOpen or ReachedClosed by the finish action, and a timer may
 * then start the way back. Area portals are opened before a leaf moves and shut only once it hides
 * the view, so nobody looks through a gap into an undrawn area. Team-wide work goes through the
 * leader.
 */
#include "objects/movers/DoorMover.h"

#include "assets/map/MapFormat.h"
#include "assets/sounds/SoundEventCatalogue.h"
#include "characters/markers/PlacesToGo.h"
#include "combat/damage/DamageTypes.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "entities/SaveRecords.h"
#include "entities/Storyteller.h"
#include "foundation/GameMath.h"
#include "objects/movers/DoorTriggerField.h"
#include "objects/triggers/PortalSwitch.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/sound/LoopSound.h"
#include "world/sound/SoundSystem.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace {

// What runs for a door may free others of its team, so each is asked again.
template <class Action> void ForEachDoor(Entity* first, const Action& action) {
    for (Entity* member = first; member;) {
        // Taken before the action runs, since that may free this member and its link with it.
        Entity* next = member->team.next;
        if (auto* door = dynamic_cast<DoorMover*>(member); door && door->isActive) action(*door);
        member = next;
    }
}

} // namespace

// --- Opening and closing

bool DoorMover::IsShut() const {
    // A door that starts open has its ends swapped, so its far end is the shut one. A moving door
    // is never shut.
    return movePlan.state == ((spawnOptions & DoorOption::StartsOpen) ? MoverState::FarEnd : MoverState::AtRest);
}

// Grates and panes never do.
bool DoorMover::HidesView() const {
    return IsShut() && !(drawn.flags & DrawFlag::LetsShotsThrough);
}

// A door on its way back turns round where it is and uses its targets again. One that stands open
// only has its closing put off: with a wait of 3, open since 10 and used at 12, it closes at 15
// instead of 13.
void DoorMover::Open(Entity* activator) {
    switch (movePlan.state) {
    case MoverState::GoingOut: return;
    case MoverState::FarEnd:
        if (movePlan.wait >= 0) thinkDueTime = Level().levelTime + movePlan.wait; // stays open a while longer
        return;
    case MoverState::AtRest:
    case MoverState::ComingBack: break;
    }
    PlayMoveSounds(movePlan.startSound, movePlan.movingSound);
    StartOpeningMove();
    // Comes last, when the state is already GoingOut, so that a target which calls Open on this
    // door again changes nothing.
    World().UseTargets(*this, activator);
}

void DoorMover::StartOpeningMove() {
    movePlan.state = MoverState::GoingOut;
    if (IsRotating()) {
        // The side is chosen only from a standstill. If a door turned back halfway could change
        // sides, it would sweep through the whole doorway to reach the other end.
        if (Identical(angularVelocity, ZeroVector) && opener && !(spawnOptions & DoorOption::Forceful))
            ChooseSwingSide();
        StartAngularMove(FinishAction::DoorOpened);
    } else {
        StartMove(movePlan.endPosition, FinishAction::DoorOpened);
    }
    SetAreaPortals(true);
}

void DoorMover::Close() {
    PlayMoveSounds(movePlan.startSound, movePlan.movingSound);
    // Takes back what Die did: the door can be shot open again from now on. Without a maxHealth it
    // was never meant to be damaged.
    if (maxHealth != 0) {
        damageMode = DamageMode::Takes;
        health = maxHealth;
    }
    movePlan.state = MoverState::ComingBack;
    if (IsRotating()) StartAngularMove(FinishAction::DoorClosed);
    else StartMove(movePlan.startPosition, FinishAction::DoorClosed);
    SetAreaPortals(true);
}

void DoorMover::MoveFinished() {
    if (movePlan.finishAction == FinishAction::DoorOpened) ReachedOpen();
    if (movePlan.finishAction == FinishAction::DoorClosed) ReachedClosed();
}

void DoorMover::ReachedOpen() {
    PlayMoveSounds(movePlan.endSound, {});
    movePlan.state = MoverState::FarEnd;
    // For a door that starts open this is the shut end, so the portals close here and open in
    // ReachedClosed.
    SetAreaPortals(!HidesView());
    if (ClosesByItself()) ScheduleThink<&DoorMover::Close>(movePlan.wait);
}

void DoorMover::ReachedClosed() {
    PlayMoveSounds(movePlan.endSound, {});
    movePlan.state = MoverState::AtRest;
    SetAreaPortals(!HidesView());
}

// Close must run first: it leaves the state at ComingBack, which ReachedClosed overrides with
// AtRest although the leaf still has its way to go.
void DoorMover::ForceClosed() {
    Close();
    ReachedClosed();
    SetAreaPortals(true); // its leaf is home a little later
    CalcMove();
}

void DoorMover::ResumeAtLevelStart() {
    // Doors that toggle or have a negative wait stay as they were left, even halfway. One forced
    // shut here is AtRest at once and so gets no moving sound below.
    if (movePlan.state != MoverState::AtRest && ClosesByItself()) ForceClosed();
    if (!HidesView()) SetAreaPortals(true);
    SoundWhileItMoves();
}

void DoorMover::SoundWhileItMoves() {
    const bool isMoving = movePlan.state == MoverState::GoingOut || movePlan.state == MoverState::ComingBack;
    if (isMoving) PlayMoveSounds({}, movePlan.movingSound);
}

// One sound once and one for as long as the door moves. The leader sounds for the whole team.
void DoorMover::PlayMoveSounds(SoundEventId once, SoundEventId moving) {
    if (IsTeamFollower()) return;
    if (once.IsSet()) Sound().Play(once, this, {.distance = 15, .throughWalls = true});
    // An unset id takes the place of the loop, which is how ReachedOpen and ReachedClosed end it.
    SetLoopSound(*this, moving);
}

void DoorMover::SelectSounds(int32_t soundSet) {
    struct Row {
        int32_t set, start, moving, end; // moving 0: none
    };
    static constexpr Row rows[] = {
        {DoorSound::Iron, 1354, 1353, 1352},  {DoorSound::Stone, 1357, 1356, 1355}, {DoorSound::Gate, 1360, 1359, 1358},
        {DoorSound::Steam, 1363, 1362, 1361}, {DoorSound::Rail, 1366, 1365, 1364},  {DoorSound::Lift, 1369, 1368, 1367},
        {DoorSound::Creaking, 1372, 0, 1373}, {DoorSound::Glass, 1370, 0, 1371},
    };
    // The ids stay unset, and PlayMoveSounds skips a start or end sound that isn't set.
    if (soundSet == DoorSound::Silent) return;
    // Stands for every set without a row, so 2 sounds like 0. Creaking, for one, replaces it with
    // start 1372 and end 1373 and has no moving sound.
    Row sounds{0, 1351, 1350, 1349}; // wood
    for (const Row& row : rows)
        if (row.set == soundSet) sounds = row;
    movePlan.startSound = SoundEventCatalogue::Entry(sounds.start);
    if (sounds.moving) movePlan.movingSound = SoundEventCatalogue::Entry(sounds.moving);
    movePlan.endSound = SoundEventCatalogue::Entry(sounds.end);
}

void DoorMover::SetAreaPortals(bool open) {
    // The target label may also name things that are no portals; these are passed over.
    for (Entity* found : EntitiesWithLabel(labels.target))
        if (const auto* portal = dynamic_cast<PortalSwitch*>(found)) portal->OpenPortal(open);
}

// Nothing fills the doorway any more. The switches remember it for saved games.
void DoorMover::OnFreed() {
    for (Entity* found : EntitiesWithLabel(labels.target))
        if (auto* portal = dynamic_cast<PortalSwitch*>(found)) portal->isOpen = true;
    SetAreaPortals(true);
}

// --- Turning

void DoorMover::StartAngularMove(FinishAction action) {
    // Stops the old turn first, or the door would go on with it during the step before
    // AngularMoveBegin.
    angularVelocity = ZeroVector;
    movePlan.finishAction = action;
    if (IsRunningNow()) AngularMoveBegin();
    else ScheduleThink<&DoorMover::AngularMoveBegin>(StepSeconds);
}

// Every state but GoingOut leads to startAngles, AtRest included, which TurningDoor::ForceClosed
// relies on.
Vector3 DoorMover::RemainingTurn() const {
    return (movePlan.state == MoverState::GoingOut ? movePlan.endAngles : movePlan.startAngles) - eulerAngles;
}

void DoorMover::AngularMoveBegin() {
    const Vector3 turn = RemainingTurn();
    const float time = Length(turn) / movePlan.speed;
    // Less than one step would round down to no time at all below, so the last step does it alone.
    if (time < StepSeconds) return AngularMoveFinal();
    angularVelocity = turn * (1 / time);
    // Runs for whole steps only and leaves the rest to AngularMoveFinal. Were a step 0.1 s, 45
    // degrees at speed 100 would take 0.45 s: four steps turn 40 degrees, and the last one turns 5
    // at speed 50.
    ScheduleThink<&DoorMover::AngularMoveFinal>(std::floor(time / StepSeconds) * StepSeconds);
}

// The last step takes all that is left.
void DoorMover::AngularMoveFinal() {
    const Vector3 turn = RemainingTurn();
    if (turn == ZeroVector) return AngularMoveDone();
    angularVelocity = turn * (1 / StepSeconds);
    ScheduleThink<&DoorMover::AngularMoveDone>(StepSeconds);
}

void DoorMover::AngularMoveDone() {
    angularVelocity = ZeroVector;
    MoveFinished();
}

// Away from whoever opens it.
void DoorMover::ChooseSwingSide() {
    // The middle of the leaf as seen from the hinge, which is at position. Its y is subtracted
    // below because the right axis points against positive y.
    const Vector3 leaf = (boundsMin + boundsMax) / 2;
    const auto distanceToOpenLeaf = [&](Vector3 angles) {
        const Axes axes = GameMath::AnglesToAxes(angles);
        const Vector3 open = axes.forward * leaf.x - axes.right * leaf.y + axes.up * leaf.z;
        return Distance(position + open, opener->position);
    };
    // The end nearer to the opener is the one that would hit him. With the leaf's middle at (32,
    // 0), an end of 90 degrees brings it to (0, 32); an opener at (32, 40) from the hinge is about
    // 33 away from that and 79 from (0, -32), so the turn becomes -90. A tie keeps the side.
    if (distanceToOpenLeaf(movePlan.endAngles) < distanceToOpenLeaf(-movePlan.endAngles))
        movePlan.endAngles = -movePlan.endAngles;
}

// --- What others do to it

bool DoorMover::AcceptsUser(const Entity& activator) const {
    if (activator.isPlayer) return AcceptsPlayer();
    // Others than the player can't open a locked door, whatever its code, and missiles open none.
    return interaction.lockCode == 0 && activator.moveKind != MoveKind::FlyMissile;
}

// Secrets and objectives hear of the doors that the player opens by hand.
void DoorMover::ReportButtonUse(Entity& player) {
    interaction.flags &= ~InteractFlag::Used;
    Story().OnDeed(Deed::DoorUsed, *this, &player);
}

void DoorMover::Use(Entity*, Entity* activator) {
    firedBy = activator;
    // Done before the user is checked, so even a refused use ends the clearing of the way. Without
    // an activator there is no check at all.
    ReleaseClearanceMarker();
    if (activator && !AcceptsUser(*activator)) return;
    if (activator && activator->isPlayer && (interaction.flags & InteractFlag::TakesUseButton))
        ReportButtonUse(*activator);
    if (activator && !activator->isPlayer && activator->IsActor())
        Story().OnDeed(Deed::DoorUsed, *this, activator); // the player finds it open

    auto* leader = this;
    // A sliding follower hands the use to its leader, while a turning one ignores it.
    if (IsTeamFollower()) leader = IsRotating() ? nullptr : dynamic_cast<DoorMover*>(team.leader.Get());
    if (!leader) return;

    // The leader's state decides for the whole team, so its parts can't be sent opposite ways.
    const bool closes =
        (leader->spawnOptions & DoorOption::Toggle) &&
        (leader->movePlan.state == MoverState::GoingOut || leader->movePlan.state == MoverState::FarEnd);
    ForEachDoor(leader, [&](DoorMover& door) {
        if (!closes) {
            door.opener = activator;
            // Each door overwrites the last one here, so a character ends up waiting for the final
            // door of the team.
            if (Character* waiting = ToCharacter(activator)) waiting->travel.awaitedMover = &door;
        }
        door.message.clear();
        if (closes) door.Close();
        else door.Open(activator);
    });
}

void DoorMover::Die(const Hit& hit) {
    Entity* leader = team.leader;
    ForEachDoor(leader, [](DoorMover& door) {
        // All parts are refilled, not just the one that was shot, so none is left at no health
        // while the team opens.
        door.health = door.maxHealth;
        door.damageMode = DamageMode::None; // until it closes
    });
    if (!leader) return;
    leader->interaction.flags |= InteractFlag::Used; // a shot opens it as a hand does
    leader->BeUsed(hit.attacker, hit.attacker);
}

void DoorMover::Blocked(Entity* other) {
    if (CrushObject(*other)) return;
    if (IsRotating()) {
        const bool openedByCharacter = firedBy && firedBy->IsActor();
        // Characters are sent out of the way, and so is the player if a character opened the door.
        // Only a player before a door that no character opened gets as far as the reversal below.
        if (!other->isPlayer || openedByCharacter) return ClearWayForCharacters(*other);
    } else {
        HurtBlocker(*other);
        if (spawnOptions & DoorOption::Crusher) return;
    }
    // Such a door doesn't close by itself, so a reversal could leave it at the wrong end for good;
    // it keeps pushing instead.
    if (movePlan.wait < 0) return;
    // The blocked part decides for the team: on its way back all open again, otherwise all close.
    const bool opens = movePlan.state == MoverState::ComingBack;
    if (IsRotating() && !opens) return; // it waits until he is out of its way
    ForEachDoor(team.leader, [&](DoorMover& door) {
        if (opens) door.Open(door.firedBy);
        else door.Close();
    });
}

// Sends the blocker and the characters behind him away from the door.
void DoorMover::ClearWayForCharacters(Entity& blocker) {
    constexpr float probeStep = 500;
    constexpr int probeCount = 6;

    const Vector3 away = Normalized(blocker.position - position);
    std::vector<Character*> inTheWay;
    if (Character* character = blocker.AsCharacter()) inTheWay.push_back(character);
    // Five probes from the blocker, 500 to 2500 units long. An actor found more than once does no
    // harm, as all get the same target, 3000 units from the door.
    for (int probe = 1; probe < probeCount; ++probe) {
        const Vector3 end = blocker.position + away * (probeStep * static_cast<float>(probe));
        Entity* hit = Collision().Trace(blocker.position, end, &blocker, ContentFlag::Box | ContentFlag::Body).entity;
        if (Character* actor = hit->AsActor()) inTheWay.push_back(actor);
    }

    // The old marker goes before its reference is overwritten. If no new one can be made, the
    // characters keep the targets they had.
    ReleaseClearanceMarker();
    auto* marker = World().Create<PlaceAside>();
    if (!marker) return;
    clearanceMarker = marker;
    marker->Start(this, position + away * (probeStep * probeCount));
    for (Character* character : inTheWay)
        character->walk.target = marker;
}

void DoorMover::ReleaseClearanceMarker() {
    auto* marker = static_cast<PlaceAside*>(clearanceMarker.Get());
    if (marker && marker->isActive) marker->Release();
    clearanceMarker = nullptr;
}

// --- Its team

// All parts of a team arrive together, in the time that the shortest way takes at the leader's speed.
void DoorMover::SyncTeamSpeeds() {
    if (IsTeamFollower()) return;
    const auto canMove = [](const DoorMover& door) { return door.movePlan.distance != 0 && door.movePlan.speed != 0; };
    // Parts without a way or a speed are left out, as they would make the time zero or divide by
    // zero.
    if (!canMove(*this)) return;

    float shortest = std::fabs(movePlan.distance);
    ForEachDoor(this, [&](DoorMover& door) {
        if (canMove(door)) shortest = std::min(std::fabs(door.movePlan.distance), shortest);
    });
    // The leader itself may speed up: if it has 100 units to go at speed 100 and another part 50,
    // the time is 0.5 s, which gives the leader 200 and the other 100. A lone door keeps its
    // speed.
    const float time = shortest / movePlan.speed;
    ForEachDoor(this, [&](DoorMover& door) {
        if (!canMove(door)) return;
        MovePlan& move = door.movePlan;
        const float newSpeed = std::fabs(move.distance) / time;
        const float ratio = newSpeed / move.speed;
        // An acceleration equal to the speed is set to the new speed outright, since scaling could
        // round it to something slightly different and break the equality.
        move.acceleration = move.acceleration == move.speed ? newSpeed : move.acceleration * ratio;
        move.deceleration = move.deceleration == move.speed ? newSpeed : move.deceleration * ratio;
        move.speed = newSpeed;
    });
}

void DoorMover::SpawnTriggerField() {
    if (IsTeamFollower()) return;
    CreateTriggerField();
    SyncTeamSpeeds();
}

void DoorMover::CreateTriggerField() {
    // Reaches out sideways but not up or down: a door from 0 to 128 along x gets a field from -60
    // to 188.
    constexpr Vector3 reach{60, 60, 0};
    Vector3 mins = absBoundsMin, maxs = absBoundsMax;
    ForEachDoor(this, [&](DoorMover& door) {
        GameMath::AddPointToBounds(door.absBoundsMin, mins, maxs);
        GameMath::AddPointToBounds(door.absBoundsMax, mins, maxs);
    });
    triggerFieldSpawned = true;
    if (auto* field = World().Create<DoorTriggerField>()) field->Start(*this, mins - reach, maxs + reach);
}

// --- Saves

int32_t DoorMover::KeyUsedOn(const SaveRecordGroup& door) {
    constexpr size_t lockCode = 2; // its place among the numbers below
    const EntitySaveRecord* record = door.FindOptionalRecord(SavedRecord::Door);
    // A door that has no record or is still locked has used up no key.
    const bool isUnlocked = record && record->Int(lockCode) == 0;
    return isUnlocked && door.mapKeys ? KeyOfLock(door.mapKeys->Int("key")) : 0;
}

void DoorMover::ListSaved(SavedFields& saved) {
    Mover::ListSaved(saved);
    // Holds its place in the record. Without it lockCode would move from place 2 to 1, and
    // KeyUsedOn would read the wrong number.
    bool unused = false;
    saved.Record(SavedRecord::Door, interaction.flags, unused, interaction.lockCode, triggerFieldSpawned, message,
                 labels.target, label, angularVelocity);
}

void DoorMover::RestoreLinks(const SaveRecordGroup& group) {
    if (triggerFieldSpawned) CreateTriggerField(); // saves leave it out
    if (interaction.lockCode == 0 && mapKeys && mapKeys->Int("key") == Interaction::LockedWithoutKey)
        interaction.prompt.clear(); // told why it didn't open
    Mover::RestoreLinks(group);
    // Portals are only ever opened here, so a door that hides the view leaves them as they are.
    if (!HidesView()) SetAreaPortals(true);
    SoundWhileItMoves();
}
