#include "characters/approach/ApproachStep.h"
#include "characters/decisions/NavigationGoals.h"
#include "characters/decisions/StepToward.h"
#include "characters/decisions/TakingCover.h"
#include "characters/markers/PlacesToGo.h"
#include "characters/places/FightingPlaces.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/Fighting.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "foundation/GameMath.h"
#include "foundation/Log.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>
#include <cmath>

// Whether a character still has an enemy worth going to, or goes where it keeps watch.

namespace {

constexpr float UsualStopDistance = 140;

} // namespace

// Each round either finds a target or gives up a reference, so there can't be many.
ApproachStep::Next ApproachStep::ChooseEnemy() {
    constexpr int mostRounds = 8;
    Next next = Next::Again;
    for (int round = 0; next == Next::Again && round < mostRounds; ++round)
        next = ConsiderEnemy();
    if (next == Next::Again) LogOnce(LogLevel::Warning, "a character can't decide whom to go to");
    if (next == Next::Done || !CanGoOn(character)) return Next::Done;
    KeepPost();
    return Next::GoOn;
}

ApproachStep::Next ApproachStep::ConsiderEnemy() {
    Entity* candidate = character.enemy;
    TargetCode itsCode = TargetCode::Enemy;
    if (candidate) {
        if (!MayEngage(character, *character.enemy)) {
            character.enemy = nullptr;
            return Next::Again;
        }
    } else if (character.hunt.place && character.hunt.whom) {
        candidate = character.hunt.whom;
        itsCode = TargetCode::Hunted;
    } else {
        bool isAtStart = character.frame == character.currentMove.firstFrame;
        if (IsOnRound(character)) HearPlayer(character);
        return isAtStart && ChooseEnemyFromRelations(character) ? Next::Again : Next::GoOn;
    }
    if (IsUpright(character)) StartRole(character, MoveRole::Run);
    if (!IsWorthGoingTo(*candidate)) {
        ForgetTarget(character, itsCode);
        return Next::Again;
    }
    const bool goesRound = character.hunt.place && character.hunt.place->kindId == Outlook::Kind;
    if (itsCode == TargetCode::Enemy && !goesRound && HasLostTrack(*character.enemy))
        return FollowTrail(*character.enemy);
    SetTarget(candidate, itsCode, UsualStopDistance);
    if (character.hunt.place && !character.hunt.place->isActive) character.hunt.place = nullptr;
    return character.hunt.place ? GoToNavGoal(*candidate) : Hunt(*candidate);
}

// Things can be hunted too; they are what they are.
bool ApproachStep::IsWorthGoingTo(const Entity& candidate) const {
    const Character* somebody = candidate.AsCharacter();
    return !somebody || (somebody->IsAlive() && Relations().FindRelation(character, *somebody));
}

// By its own eyes and ears, or from a comrade.
float ApproachStep::LastNoticed(const Relation& relation) const {
    return std::max(relation.stateTime, character.enemySeen.time);
}

// Neither seen nor heard for a while.
bool ApproachStep::HasLostTrack(const Character& candidate) const {
    constexpr float memory = 5;
    const Relation* relation = Relations().FindRelation(character, candidate);
    return relation && (relation->flags & RelationFlag::Chasing) && LastNoticed(*relation) < now - memory;
}

// To where it last noticed him. If he isn't there any more, he has got away.
ApproachStep::Next ApproachStep::FollowTrail(const Character& fugitive) {
    constexpr float arrived = 128;
    constexpr float patience = 25;
    Relation& relation = *Relations().FindRelation(character, fugitive);
    const bool wasSeenLast = character.enemySeen.time > relation.stateTime;
    EntityRef place = PointAt(wasSeenLast ? character.enemySeen.place : relation.position);
    const bool isThere = Distance(character.position, place->position) < arrived && CanSee(character, *place);
    if (!isThere && LastNoticed(relation) > now - patience) {
        SetTarget(place, TargetCode::LastSeen, 0);
        return Next::GoOn;
    }
    relation.flags &= ~RelationFlag::Chasing;
    character.hunt.GiveUpPlace();
    StartRole(character, MoveRole::Stand);
    GoHome(character);
    return Next::Done;
}

// To where it can deal with its enemy, or hide from him, as long as nothing happens on the way.
ApproachStep::Next ApproachStep::GoToNavGoal(Entity& candidate) {
    constexpr float goalDistance = 16;
    constexpr float coverPause = 10;
    EntityRef goal = character.hunt.place;
    SetTarget(goal, TargetCode::NavGoal, goalDistance);
    if (IsAmbushed()) {
        character.hunt.GiveUpPlace();
        return Next::Again;
    }
    const bool hasOtherPlans = character.attack.isClose || character.walk.isErrand || character.hunt.takesCover;
    if (!hasOtherPlans && HasClearShot(character, candidate)) {
        if (const Next next = ShootOnTheWay(*goal); next != Next::GoOn) return next;
    }
    const bool isCoverSeen = character.hunt.takesCover && CanSee(candidate, *goal);
    if (!isCoverSeen) return Next::GoOn;
    character.hunt.GiveUpPlace();
    character.hunt.holdsOutUntil = now + coverPause;
    LoseRoute(character);
    return Next::Again;
}

// Its enemy stands right before it.
bool ApproachStep::IsAmbushed() const {
    constexpr float searchPause = 3;
    const Entity* enemy = character.enemy;
    return enemy && !character.walk.isErrand && now - searchPause > character.travel.navQueryTime &&
           Distance(character.position, enemy->position) < Character::ArmsLength && IsInFront(character, *enemy) &&
           CanSee(*enemy, character);
}

// Who only went to see its enemy turns to him now, wherever he came into sight.
ApproachStep::Next ApproachStep::ShootOnTheWay(const Entity& goal) {
    const bool isOutlook = goal.kindId == Outlook::Kind;
    if (isOutlook) character.hunt.place = nullptr;
    if (!TryAttack(character)) return isOutlook ? Next::Again : Next::GoOn;
    if (character.hunt.place == &goal) character.hunt.place = nullptr;
    return Next::Done;
}

ApproachStep::Next ApproachStep::Hunt(Entity& candidate) {
    constexpr float attackTime = 5;
    constexpr float searchPause = 2;
    if (IsHarmless(character)) { // it only fears him
        character.enemy = nullptr;
        StartRole(character, MoveRole::Stand);
        return Next::Done;
    }
    if (TakeCover(character)) {
        character.travel.steerTarget = nullptr;
        character.travel.routeUntil = -1;
        return Next::Done;
    }
    if (HasClearShot(character, candidate)) {
        if (StrikeInPassing(candidate)) return Next::Done;
        if (!TryAttack(character)) return TurnToShoot(candidate) ? Next::Done : Next::GoOn;
        character.hunt.holdsOutUntil = now + attackTime;
        return Next::Done;
    }
    if (HasErrand(character)) return Next::GoOn;
    if (StepIntoView(character, candidate)) return Next::Done;
    if (now - searchPause <= character.travel.navQueryTime) return Next::GoOn;
    std::optional<Vector3> place = AvoidComrades(candidate);
    if (!place) place = FindOutlookNode(character, candidate);
    if (!place) return Next::GoOn;
    auto* marker = World().Create<Outlook>();
    if (!marker) return Next::GoOn;
    marker->Start(*place);
    character.walk.isErrand = character.hunt.takesCover = false;
    character.hunt.place = marker;
    LoseRoute(character);
    return Next::Again;
}

// Not one after another through the same door.
std::optional<Vector3> ApproachStep::AvoidComrades(Entity& enemy) {
    if (HasBlade(character) || character.leader || character.post) return {};
    const std::optional<Vector3> place = FindWayRound(character, enemy);
    if (place) character.travel.navQueryTime = now;
    return place;
}

// Whoever runs past his enemy on an errand has a shot or a blow for him.
bool ApproachStep::StrikeInPassing(const Entity& enemy) {
    constexpr float pause = 3;
    const bool passes = HasErrand(character) && character.enemy == &enemy &&
                        Distance(character.position, enemy.position) < Character::ArmsLength;
    if (!passes || character.lastActivityTime > now - pause) return false;
    character.lastActivityTime = now;
    return BeginAttack(character);
}

// Instead of running on past the place where its enemy came into sight. Who has an errand does run on.
bool ApproachStep::TurnToShoot(const Entity& enemy) {
    constexpr float attackPause = 1;
    constexpr float turnedEnough = 10;
    bool mayShoot = !character.attack.isClose && character.gait.pauseUntil <= now - attackPause &&
                    Distance(character.position, enemy.position) < character.attack.range;
    if (!mayShoot || character.enemy != &enemy || HasErrand(character)) return false;
    float turnLeft =
        GameMath::AngleDelta(character.eulerAngles.y, GameMath::YawToward(character.position, enemy.position));
    if (std::fabs(turnLeft) < turnedEnough) return false;
    TurnToward(character, enemy.position);
    return true;
}

// Who has a post goes no farther from it than it must.
void ApproachStep::KeepPost() {
    constexpr float ignoreTime = 3.2f; // so that the same enemy isn't chosen again at once
    Entity* post = character.post;
    if (!post) return;
    bool isInside = IsAtPost(character);
    if (!target) {
        if (isInside && CanSee(character, *post)) return;
    } else {
        if (isInside || Collision().Visibility().IsInVisibleSet(character.position, post->position)) return;
        if (Character* enemy = character.enemy) {
            if (CanSee(character, *enemy)) return;
            if (Relation* relation = Relations().FindRelation(character, *enemy))
                relation->ignoredUntil = now + ignoreTime;
            character.enemy = nullptr;
        }
    }
    SetTarget(post, TargetCode::Post, UsualStopDistance);
}
