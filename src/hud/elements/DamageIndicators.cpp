/*
 * Shows the player that he was hurt, and from where. `HurtGlow` keeps one strength that hits add
 * to and time wears down. `DamageIndicatorPool` keeps an arrow for each hit, follows its attacker
 * while he is active, and turns the arrow by the player's view when it is drawn. Both run on game
 * time, so they slow down with the game.
 */
#include "hud/elements/DamageIndicators.h"

#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "entities/Character.h"
#include "entities/EntityTable.h"
#include "entities/GameState.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

using engine::Time;

static constexpr float HoldTime = 1, FadeTime = 0.2f;

void HurtGlow::Flash(int32_t damage) {
    constexpr float perPoint = 0.03f, least = 0.1f, most = 0.5f;
    // One point of damage counts as 0.1, ten as 0.3 and twenty as 0.5; hits in quick succession
    // add up to 1 at most.
    strength = std::min(strength + std::clamp(static_cast<float>(damage) * perPoint, least, most), 1.0f);
}

void HurtGlow::Update() {
    constexpr float seconds = 0.7f;
    // Full strength is gone after 0.7 seconds, half of it after 0.35.
    strength = std::max(strength - Time::DeltaTime() / seconds, 0.0f);
}

void HurtGlow::Draw(engine::Painter& painter) const {
    if (strength <= 0) return;
    const Colour clear{0.7f, 0, 0, 0}, red{0.7f, 0, 0, 0.6f * strength};
    const engine::Rect canvas = painter.Canvas();
    painter.Fill(canvas.Part(0, 0, 0.2f, 1), red, clear);
    painter.Fill(canvas.Part(0.8f, 0, 1, 1), clear, red);
    painter.FillDown(canvas.Part(0, 0, 1, 0.2f), red, clear);
    painter.FillDown(canvas.Part(0, 0.8f, 1, 1), clear, red);
}

// A lift or door may have its origin anywhere.
static Vector3 PlaceOf(const Entity& attacker) {
    return attacker.collisionKind == CollisionKind::Brush ? attacker.Middle() : attacker.position;
}

void DamageIndicatorPool::Show(Entity* attacker) {
    if (!attacker || attacker->slotIndex == EntityTable::WorldSlot || attacker->isPlayer) return;
    if (attacker->collisionKind == CollisionKind::Trigger) return; // steam, say: he stands in it
    // The place is stored as well, so that the arrow still has a direction when the attacker is
    // gone.
    indicators.push_back({EntityRef(attacker), PlaceOf(*attacker), Time::Now()});
}

void DamageIndicatorPool::Update() {
    if (!Player()) return HideAll();
    std::erase_if(indicators, [](const Indicator& one) { return Time::Now() - one.startTime > HoldTime + FadeTime; });
    // Once he is inactive, `source` stays where it was last.
    for (Indicator& one : indicators)
        if (const Entity* attacker = one.attacker; attacker && attacker->isActive) one.source = PlaceOf(*attacker);
}

float DamageIndicatorPool::GetDirectionAngle(Vector3 viewer, Vector3 viewAngles, Vector3 source) {
    const Vector3 forward = GameMath::AnglesToAxes(viewAngles).forward;
    const Vector3 way = source - viewer;
    // Heights are dropped, so an attacker above or below turns the arrow only by his bearing.
    return SignedAngle({forward.x, forward.y, 0}, {way.x, way.y, 0}, {0, 0, 1});
}

void DamageIndicatorPool::Draw(engine::Painter& painter) const {
    constexpr float radius = 300, length = 34, halfWidth = 46;
    const PlayerCharacter* player = Player();
    if (!player) return;
    const Vector2 centre = painter.Canvas().Centre();
    for (const Indicator& one : indicators) {
        const float age = Time::Now() - one.startTime;
        // Half visible at 0.1 seconds, fully from 0.2 to 1, half again at 1.1 and gone at 1.2,
        // when `Update` drops it.
        const float alpha = Clamp01(std::min(age / FadeTime, 1 - (age - HoldTime) / FadeTime));
        const float angle = GetDirectionAngle(player->position, player->Record().viewState.viewAngles, one.source) *
                            std::numbers::pi_v<float> / 180;
        // The canvas has its y axis pointing down: 0 degrees gives (0, -1), up, and 90 gives (-1,
        // 0), left.
        const Vector2 ahead{-std::sin(angle), -std::cos(angle)}, side{-ahead.y, ahead.x};
        const Vector2 base = centre + ahead * radius, tip = base + ahead * length, notch = base + ahead * (length / 3);
        const Colour colour{0.85f, 0.1f, 0.05f, 0.85f * alpha};
        // The arrowhead has a notch in its base, so it is drawn as two triangles that meet between
        // notch and tip.
        painter.FillPolygon(std::array{base + side * halfWidth, tip, notch}, colour);
        painter.FillPolygon(std::array{base - side * halfWidth, notch, tip}, colour);
    }
}
