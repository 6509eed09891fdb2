#include "menus/GamepadLook.h"

#include "assets/map/MapFormat.h"
#include "assets/settings/ControlSettings.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "entities/Character.h"
#include "foundation/GameMath.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"
#include "player/Gaze.h"
#include "player/PlayerEntity.h"
#include "world/CharacterRelations.h"

#include <algorithm>
#include <cmath>

namespace {

// An enemy near the middle of the view: by how many degrees he stands to the right of it.
struct Target {
    const Character* enemy = nullptr;
    float angle = 0, distance = 0;
};

Target FindTarget(const PlayerEntity& player) {
    constexpr float reach = 1500, halfWidth = 40; // of an enemy with some room beside him
    const Gaze gaze(player);
    const Vector3 up{0, 0, 1}, ahead = ProjectOnPlane(gaze.forward, up);
    Target nearest;
    Relations().ForEachParticipant([&](const Character& enemy) {
        if (enemy.enemy != &player || !enemy.IsAlive() || IsHarmless(enemy)) return;
        const Vector3 way = enemy.position - gaze.eye;
        const float distance = Length(way);
        const float angle = -SignedAngle(ahead, ProjectOnPlane(way, up), up);
        const float width = GameMath::RadToDeg(std::atan2(halfWidth, distance));
        const bool isNearer = !nearest.enemy || distance < nearest.distance;
        if (distance > reach || std::abs(angle) > width || !isNearer) return;
        if (gaze.LookAt(enemy.position, ContentMask::Shot).entity == &enemy) nearest = {&enemy, angle, distance};
    });
    return nearest;
}

// Over an enemy the view turns more slowly, and goes after him unless the stick turns it away.
Vector2 HelpToAim(const PlayerEntity& player, Vector2 turn, float seconds) {
    constexpr float slower = 0.6f;
    constexpr float pull = 7500, strongestPull = 55; // degrees a second: at a distance of 1, and at most
    if (!ControlOptions().aimAssist || !IsArmedPlayer(player)) return turn;
    const bool moves = Input().Axis(PlayerAction::MoveX) != 0 || Input().Axis(PlayerAction::MoveY) != 0;
    if (!moves && turn.x == 0 && turn.y == 0) return turn;
    const Target target = FindTarget(player);
    if (!target.enemy) return turn;
    turn = turn * slower;
    if (turn.x * target.angle < 0) return turn;
    const float help = std::min(pull / target.distance, strongestPull) * seconds;
    const float missing = std::max(std::abs(target.angle) - std::abs(turn.x), 0.0f);
    turn.x += std::copysign(std::min(help, missing), target.angle);
    return turn;
}

} // namespace

Vector2 GamepadLook::Turn(const PlayerEntity& player, float seconds) {
    constexpr float speed = 40;       // degrees a second at the rim, for each step of the setting
    constexpr float upAndDown = 0.5f; // of that
    constexpr float finer = 0.8f;     // how much less a small push does
    // Whoever holds it at the rim for longer wants to turn round.
    constexpr float rim = 0.95f, hurryAfter = 0.2f, hurryWithin = 0.4f, hurry = 0.75f;
    const ControlSettings& settings = ControlOptions();
    const Vector2 stick = ClampLength({Input().Axis(PlayerAction::LookX), Input().Axis(PlayerAction::LookY)}, 1);
    const float push = Length(stick);
    rimTime = std::abs(stick.x) > rim ? rimTime + seconds : 0;
    const float hurried = 1 + hurry * Clamp01((rimTime - hurryAfter) / hurryWithin);
    const Vector2 turn = stick * (std::pow(push, finer) * speed * seconds);
    return HelpToAim(player, {turn.x * settings.stickSpeedX * hurried, turn.y * settings.stickSpeedY * upAndDown},
                     seconds);
}
