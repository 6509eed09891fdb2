/*
 * Decides which characters get to notice which, and hands every pair that passes its tests to
 * EvaluatePair. LookRound first lets the living of sides above Player look for the player, outside
 * the budget, then spends the budget on other pairs, resuming where the last call stopped. Hearing
 * goes its own way: HearPlayer makes the listener hostile at once, without EvaluatePair.
 */
#include "characters/decisions/DecisionMemory.h"
#include "characters/quarrels/Blame.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <cmath>

// Who becomes aware of whom: by turns, since not everybody can look round in each step.

bool IsRunning(const Entity& other) {
    constexpr float runningSpeed = 210;
    return Length(other.velocity) > runningSpeed;
}

// Cheap tests first; whom one has been aware of lately, one needn't look at again.
static void LookFor(Character& from, Character& to) {
    constexpr float closeBy = 65535; // square of the distance
    if (!to.IsAlive() || to.collisionKind == CollisionKind::None || (to.stateFlags & StateFlag::Untargetable)) return;
    float now = Level().levelTime;
    MapVisibility& visibility = Collision().Visibility();
    // A noise needs neither range, facing nor a clear view, only its place in the listener's
    // visible set before noise.until. The distance passed on is that to the character himself.
    if (now < to.noise.until && visibility.IsInVisibleSet(from.position, to.noise.place))
        return EvaluatePair(from, to, Distance(from.position, to.position));

    float square = SqrLength(to.position - from.position);
    float range = from.reaction.range;
    const Relation* relation = Relations().FindRelation(from, to);
    if (square > range * range || (relation && now < relation->ignoredUntil)) return;

    // The root of 65535 is about 256 units. At 200 a running player passes from behind; a walking
    // one, or anybody at 300, must be in front unless stateTime is at most 10 seconds old.
    bool mayBeOverlooked = square > closeBy || (to.isPlayer && !IsRunning(to));
    bool isKnown = relation && relation->stateTime >= now - 10;
    if (mayBeOverlooked && !isKnown && !IsInFront(from, to)) return;
    if (!visibility.IsInVisibleSet(EyesOf(from), EyesOf(to))) return;
    bool isInView = relation && relation->stateTime >= now - 5;
    if (isInView || CanSee(from, to)) EvaluatePair(from, to, std::sqrt(square));
}

// Everybody else by turns; those of other sides have just looked for the player.
static void LookRoundByTurns(int32_t budget) {
    const RelationTable& table = *Relations().GetTable();
    // Both are references, so the early return leaves them on the pair not yet looked at, and the
    // next call begins there. A budget of 4 allows five looks; the sixth pair waits.
    auto& [looker, other] = The<DecisionMemory>().nextLook;
    if (looker >= table.participantCount) looker = 0;
    if (other >= table.participantCount) other = 0;
    int32_t evaluated = 0;
    for (; looker < table.participantCount; ++looker, other = 0) {
        CharacterRef from = table.participants[looker];
        if (!from || from->isPlayer) continue;
        for (; other < table.participantCount && from->IsAlive(); ++other) {
            Character* to = table.participants[other];
            if (!to || to == from || (to->isPlayer && from->side > Side::Player)) continue;
            if (evaluated++ > budget) return;
            LookFor(*from, *to);
        }
    }
    looker = 0;
}

void LookRound(int32_t budget) {
    if (IsFilmRunning()) return;
    Character* player = Relations().GetTable()->participants[0];
    if (player && !(player->stateFlags & StateFlag::Untargetable))
        Relations().ForEachParticipant([&](Character& entity) {
            if (entity.IsAlive() && entity.side > Side::Player) LookFor(entity, *player);
        });
    LookRoundByTurns(budget);
}

bool HearPlayer(Character& entity) {
    constexpr float hearing = 1538;
    constexpr float thinkInterval = 0.1f; // a shot lasts one step, a character listens every sixth
    if (entity.isImmune || entity.reaction.isPending || entity.side <= Side::Player) return false;
    PlayerCharacter* player = Player();
    if (!player) return false;
    float silence = Level().levelTime - player->Record().lastNoisyShotTime;
    // While lastShotNoisy is set, time doesn't matter. Otherwise a shot at 20.0 is still heard at
    // 20.05 but not at 20.2, and one dated ahead of the level's clock is ignored.
    if (!player->Record().lastShotNoisy && (silence < 0 || silence > thinkInterval)) return false;
    if (!Collision().Visibility().IsInVisibleSet(player->position, entity.position)) return false;
    if (Distance(player->position, entity.position) >= hearing || PlayerDefendsHimself(entity)) return false;

    MakeHostile(entity, *player);
    return true;
}
