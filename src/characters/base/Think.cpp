/*
 * One think of a character is run here. Act cleans out references to whatever is gone, ends fights
 * that have lost their object, notes the height of a fall, plays one frame of the current move and
 * then looks after ground, eyes and liquids. Playing the frame or looking after the body can end
 * the character itself, so isActive is asked again after each. While a film holds the character
 * up, only the next think is set.
 */
#include "characters/base/Actor.h"
#include "characters/base/LiquidEffects.h"
#include "characters/decisions/NavigationGoals.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "foundation/Numbers.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/Footing.h"

#include <algorithm>

// Everything a character remembers of others may be gone by now, and must not hold it up.
void Actor::ForgetWhoIsGone() {
    for (EntityRef* other : {&attention.to, &hunt.whom, &orders.waitMarker, &post, &walk.target, &burning.by,
                             &hunt.place, &travel.awaitedMover, &travel.headingFor})
        if (*other && !(*other)->isActive) *other = nullptr;
    for (CharacterRef* other : {&enemy, &leader, &dialogue.partner})
        if (*other && !(*other)->isActive) *other = nullptr;
    // Somebody dead can still be active, so the loops above keep him. A dead enemy is left in
    // place here, because Act has to see him to send the character home.
    const auto isDead = [](Entity* other) { return other && other->IsActor() && !other->IsAlive(); };
    if (isDead(leader)) leader = nullptr;
    if (isDead(hunt.whom)) hunt.whom = nullptr;
    // The order counts: without somebody to hunt there is no taking cover, and without that no
    // staying in it.
    if (!hunt.whom) hunt.takesCover = false;
    if (!hunt.takesCover) hunt.staysInCover = false;
}

void Actor::TrackFall() {
    constexpr float newFall = 0.15f; // more than from one think to the next
    float now = Level().levelTime;
    if (standingOn) {
        lastGroundedTime = now;
        return;
    }
    // While the character rises, startZ rises too, so it holds the highest point of the fall. With
    // lastTime 10.0, a think at 10.1 goes on with the same fall, and one at 10.3 starts a new one.
    if (fall.lastTime < now - newFall || position.z > fall.startZ) fall.startZ = position.z;
    fall.lastTime = now;
}

// The player's friends wait while he watches a film, but for a quarrel of their own that he looks on at.
static bool WaitsForFilm(const Character& actor) {
    const bool hasOwnQuarrel = !actor.leader && actor.enemy && actor.enemy->side == Side::None;
    return WatchesFilm(actor) && !hasOwnQuarrel;
}

void Actor::Act() {
    constexpr float filmPause = 0.3f;
    constexpr float cooling = 0.55f;
    drawn.flags &= ~DrawFlag::Firing;
    if (WaitsForFilm(*this)) {
        thinkDueTime = Level().levelTime + filmPause;
        return;
    }
    // Noted before the references are cleaned, or a target that has just gone would look like none
    // at all and GoHome would not be called.
    const bool hunts = hunt.whom || enemy;
    ForgetWhoIsGone();
    if (enemy && IsAlive() && WatchesFilm(*enemy)) {
        enemy = nullptr;
        SetMove(roleMoves[MoveRole::Stand]);
    }
    const bool huntIsOver = hunts && !hunt.whom && !enemy;
    if (huntIsOver || (enemy && !enemy->IsAlive())) GoHome(*this);
    TrackFall();
    const Vector3 before = position;
    if (currentMove.id != 0) AdvanceFrame(*this);
    // The frame may have moved the character or removed it; only one that is still there, on the
    // ground and unmoved counts as stopped.
    const bool stops = isActive && standingOn && Identical(position, before) && velocity == ZeroVector;
    if (stops && moveKind == MoveKind::Step) KeepFooting(*this);
    if (isActive) LookAfterBody();
    if (!isActive) return;
    if (enemy && !enemy->IsAlive()) enemy = nullptr;
    attack.heat = std::max(attack.heat - cooling, 0.0f);
    ComplainToPlayer();
}

void Actor::LookAfterBody() {
    // The ground is looked for again only when the link count has changed since the last look.
    if (linkCount != seenLinkCount) {
        seenLinkCount = linkCount;
        CheckGround(*this);
        if (standingOn) velocity = {};
    }
    // The eyes sit 4 below the top of the box, so a lower box lowers them too.
    eyeHeight = ToInt32(boundsMax.z - 4);
    UpdateLiquidLevel(*this);
    ApplyLiquidEffects(*this);
}
