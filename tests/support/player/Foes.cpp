/*
 * Traces boxes through the collision world to tell what the scripted player can hit, and how much
 * health a shooter could cost him at a given spot. Marks and a foe's line of fire rest on the same
 * search for obstacles, with boxes of different widths: one goes from his eye to the target, the
 * other from his chest to the foe's gun. No state is kept, so an answer holds for where everybody
 * is at the moment of the call.
 */
#include "support/player/Foes.h"

#include "assets/map/MapFormat.h"
#include "characters/armed/ArmedCharacter.h"
#include "entities/ItemIndex.h"
#include "entities/Sides.h"
#include "player/PlayerEntity.h"
#include "support/player/PlayersBody.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>

namespace {

// People are no walls: they step aside. Nor are gratings and the like.
const Entity* FindObstacle(Vector3 from, Vector3 to, Vector3 halfWidth) {
    constexpr float thickness = 12;
    // After a thing that lets shots through, the trace goes on 12 units behind it, so `from` may
    // pass `to`; the product then turns negative and the loop ends without an obstacle.
    for (const Vector3 direction = Normalized(to - from); Dot(to - from, direction) > 0;) {
        const TraceResult line =
            Collision().Trace(from, -halfWidth, halfWidth, to, &PlayersBody(), ContentMask::LineOfFire);
        if (line.fraction == 1 || line.entity->IsActor()) break;
        if (!(line.contents & ContentFlag::Sheer) && !(line.entity->drawn.flags & DrawFlag::LetsShotsThrough))
            return line.entity;
        from = line.endPosition + direction * thickness;
    }
    return nullptr;
}

// Nobody begins to fire unless there is room for it below the eyes, so who looks closely past a corner has the first
// shot. Who has begun goes on past things that aren't walls.
bool HasLineOfFire(const Character& shooter, Vector3 shootersEye, Vector3 eye) {
    // With this room the box reaches from 5 to 11 below the eyes, and 7 to each side.
    constexpr Vector3 belowEyes{0, 0, 8}, room{7, 7, 3};
    const Vector3 gun = shootersEye - belowEyes, chest = eye - belowEyes;
    const Entity* obstacle = FindObstacle(chest, gun, room);
    if (!obstacle) return true;
    // The world itself blocks a shooter for good. Before another entity, one who is already
    // shooting needs no more than a bare line.
    return obstacle != World().GetWorldEntity() && WasHeardShooting(shooter, 0) && !FindObstacle(chest, gun, {});
}

// On the hardest skills, where nearly every shot hits.
float DangerOfGun(const ArmedCharacter& shooter, float distance) {
    constexpr float shotsOfPistol = 6, pelletsTogether = 170;
    switch (shooter.WeaponItem()) {
    case ItemIndex::Pistol: return shotsOfPistol * static_cast<float>(shooter.attack.bulletDamage);
    // The full 70 up to 170 units away, then less: 35 at 340.
    case ItemIndex::Shotgun: return 70 * std::min(pelletsTogether / distance, 1.0f);
    case ItemIndex::Flamethrower: return distance < FlameReach ? 40 : 0;
    default: return 55;
    }
}

// He may step before a companion's gun, who doesn't stop for that.
float DangerOfComrade(const Character& comrade, Vector3 eye) {
    constexpr float strayShots = 25, elbowRoom = 36;
    const Vector3 gun = EyesOf(comrade), line = EyesOf(*comrade.enemy) - gun;
    // How far down the comrade's line he is. Between gun and enemy, 30 aside of the line costs him
    // something and 40 aside nothing.
    const float along = Dot(eye - gun, Normalized(line));
    return along > 0 && along < Length(line) && Distance(eye, gun + Normalized(line) * along) < elbowRoom ? strayShots
                                                                                                          : 0;
}

} // namespace

std::optional<Vector3> FindOpenMark(Vector3 eye, const Entity& target) {
    constexpr Vector3 margin{1, 1, 1};
    constexpr float shoulderWidth = 6;
    const Vector3 way = target.position - eye;
    const Vector3 chest = target.position + Vector3{0, 0, target.boundsMax.z / 2 - 6};
    const Vector3 aside = Normalized(Vector3{-way.y, way.x, 0}) * shoulderWidth;
    // The first mark with a free way decides. If a friend stands before it he gets none, and the
    // others aren't tried.
    for (const Vector3 mark : {chest, chest + aside, chest - aside, EyesOf(target, 6)})
        if (!FindObstacle(eye, mark, margin))
            return IsFriendBefore(target, eye, mark) ? std::nullopt : std::optional(mark);
    return {};
}

bool IsFriendBefore(const Entity& target, Vector3 eye, Vector3 mark) {
    constexpr Vector3 elbowRoom{10, 10, 10};
    const PlayerEntity& body = PlayersBody();
    const TraceResult line = Collision().Trace(eye, -elbowRoom, elbowRoom, mark, &body, ContentFlag::Box);
    const Character* actor = line.entity->AsActor();
    return actor && actor != &target && actor->IsAlive() && actor->enemy != &body && actor->side <= Side::Player;
}

bool IsAfterHim(const Character& actor) {
    const PlayerEntity& body = PlayersBody();
    return actor.enemy && (actor.enemy == &body || Follows(*actor.enemy, body)) && !IsHarmless(actor);
}

bool IsFightingComrade(const Character& actor) {
    return actor.side == Side::Player && actor.enemy && !actor.enemy->isPlayer && !HasBlade(actor);
}

float Foe::DangerAt(Vector3 eye) const {
    constexpr float blows = 40, lunge = 220, unaware = 0.5f;
    if (IsFightingComrade(*who)) return DangerOfComrade(*who, eye);
    // `heading` is a place, not a direction, so the eye is shifted by its difference from
    // `position`.
    const Vector3 itsEye = EyesOf(*who), nextEye = itsEye + heading - who->position;
    const float distance = std::min(Distance(itsEye, eye), Distance(nextEye, eye));
    const auto* armed = dynamic_cast<const ArmedCharacter*>(who);
    // A blade costs 20 at 110 units, and nothing from 220 on.
    float danger = armed && !HasBlade(*who) ? DangerOfGun(*armed, distance) : blows * (1 - distance / lunge);
    if (danger <= 0) return 0;
    if (who->enemy != &PlayersBody()) danger *= unaware;
    if (HasLineOfFire(*who, itsEye, eye)) return danger;
    // Half when he can be hit only from its next place. A danger of 30 from one who is after
    // somebody else is 15 now, or 7.5 from there.
    return nextEye != itsEye && HasLineOfFire(*who, nextEye, eye) ? danger / 2 : 0;
}
