#include "modelwriter/WeaponMotion.h"

#include "combat/weapons/WeaponTable.h"
#include "modelwriter/ModelShape.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

struct Move {
    Vector3 way;
    float pitch = 0, yaw = 0, roll = 0; // degrees; positive pitch lowers the muzzle
};

float Progress(int frame, int first, int last) {
    return std::clamp(static_cast<float>(frame - first) / static_cast<float>(std::max(last - first, 1)), 0.0f, 1.0f);
}

// 0 at both ends, 1 in the middle.
float Swing(float progress) {
    return std::sin(progress * Pi);
}

bool Strikes(int weapon) {
    return weapon == 41 || weapon == 42;
}

// How fresh the last shot is: 1 in its frame, gone four frames later.
float Kick(const WeaponRow& row, int frame) {
    constexpr int KickFrames = 4;
    float kick = 0;
    for (int shot : row.fireFrames)
        if (shot != 0 && frame >= shot) kick = std::max(kick, 1 - static_cast<float>(frame - shot) / KickFrames);
    return kick;
}

Move Blow(const WeaponRow& row, int frame) {
    const int half = (row.activateLast + row.fireLast + 1) / 2;
    const bool isFirst = frame <= half;
    const float swing = Swing(isFirst ? Progress(frame, row.activateLast, half) : Progress(frame, half, row.fireLast));
    return {
        {6 * swing, (isFirst ? 7.0f : -3.0f) * swing, -2 * swing}, 55 * swing, (isFirst ? 35.0f : -20.0f) * swing, 0};
}

Move Lowered(float share) {
    return {{-3 * share, 0, -14 * share}, 35 * share, 0, 0};
}

Move Loading(const WeaponRow& row, int frame) {
    const int first = row.reload.startFrame;
    const int last = row.reload.state == WeaponState::AlternateReload ? 43 : row.fireLast;
    const float share = Swing(Progress(frame, first, last));
    return {{-2 * share, 2 * share, -2.5f * share}, -18 * share, 10 * share, -30 * share};
}

Move MoveOf(const WeaponRow& row, int frame) {
    if (frame <= row.activateLast) return Lowered(1 - Progress(frame, 0, row.activateLast));
    if (frame > row.idleLast) return Lowered(Progress(frame, row.idleLast, row.deactivateLast));
    if (frame > row.fireLast) {
        const float breath = Swing(Progress(frame, row.fireLast, row.idleLast + 1));
        return {{0, 0, -0.25f * breath}, 0.8f * breath, 0, 0};
    }
    if (Strikes(row.item)) return Blow(row, frame);
    if (row.reload.startFrame > row.activateLast && frame >= row.reload.startFrame) return Loading(row, frame);
    const float kick = Kick(row, frame);
    return {{-2.2f * kick, 0, 0.4f * kick}, -7 * kick, 0, 0};
}

} // namespace

int WeaponFrameCount(int weapon) {
    return WeaponRowOf(weapon).deactivateLast + 1;
}

int WeaponShotFrame(int weapon) {
    return WeaponRowOf(weapon).fireFrames.front();
}

Matrix4x4 WeaponPose(int weapon, int part, int frame) {
    constexpr Vector3 Grip{8, -6, -9};
    constexpr Vector3 Reach{6, 0.8f, 2.2f}; // the arm is stretched so far that the hand is seen
    const WeaponRow& row = WeaponRowOf(weapon);
    const Move move = MoveOf(row, frame);
    const Matrix4x4 whole = Matrix4x4::Translate(Grip + Reach + move.way) * TurnMatrix(move.yaw, move.pitch, move.roll) *
                            Matrix4x4::Translate(-Grip);
    const bool isLoading = row.reload.startFrame != 0 && frame >= row.reload.startFrame && frame <= row.fireLast;
    if (part == 1 && !isLoading) return whole * Matrix4x4::Translate({-2.5f * Kick(row, frame), 0, 0});
    if (part == 2 && isLoading)
        return whole * Matrix4x4::Translate({0, 0, -9 * Swing(Progress(frame, row.reload.startFrame, row.fireLast))});
    return whole;
}
