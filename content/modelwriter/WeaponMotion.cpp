#include "modelwriter/WeaponMotion.h"

#include "combat/weapons/WeaponTable.h"
#include "entities/ItemIndex.h"
#include "modelwriter/ModelShape.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>

using namespace ItemIndex;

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

bool IsPistol(const WeaponRow& row) {
    return row.item == Pistol || row.item == QuietPistol;
}

int LoadingStart(const WeaponRow& row) {
    return row.item == Shotgun ? 17 : row.reload.startFrame;
}

bool IsLoading(const WeaponRow& row, int frame) {
    const int start = LoadingStart(row);
    return start > row.activateLast && frame >= start && frame <= row.fireLast;
}

// How far the last shot has driven the weapon back. It is still nearly in its place while the fire at the muzzle shows.
float Kick(const WeaponRow& row, int frame) {
    constexpr float after[] = {0, 0.35f, 1, 0.6f, 0.25f}; // so many frames
    float kick = 0;
    for (const int shot : WeaponShotFrames(row.item))
        if (frame >= shot && frame < shot + static_cast<int>(std::size(after)))
            kick = std::max(kick, after[frame - shot]);
    return kick;
}

// How pipe and knife wait, and two blows in the frames from the first one that fires: drawn back, struck, followed
// through; and again.
constexpr Move PipeHeld{{0, 0.5f, 0.5f}, -38, 18, 0}, KnifeHeld{{1, 0.5f, 1}, -32, 28, -25};
constexpr int BlowFrames = 8;
constexpr Move PipeBlows[BlowFrames] = {
    {{-1, -1, 3}, -55, 0, 0}, {{-1, -2, 6}, -75, -10, 0}, {{5, 4, 4}, 5, 35, 0},   {{4, 6, -2}, 35, 50, 0},
    {{-1, 5, 5}, -65, 45, 0}, {{5, 2, 4}, 5, 10, 0},      {{4, -1, -2}, 35, 0, 0}, {{2, 0, 0}, -10, 10, 0},
};
constexpr Move KnifeBlows[BlowFrames] = {
    {{0, -1, 2}, -35, 0, -20}, {{0, -3, 4}, -40, -25, -20}, {{7, 4, 3.5f}, -5, 40, -50}, {{4, 6, 1}, 10, 60, -60},
    {{2, 5, 3}, -10, 60, 20},  {{7, 3, 3.5f}, -5, 25, 50},  {{4, -2, 2}, -5, -20, 40},   {{1, -1, 0}, -20, 10, 0},
};

Matrix4x4 MatrixOf(const Move& move) {
    return Matrix4x4::Translate(move.way) * TurnMatrix(move.yaw, move.pitch, move.roll);
}

// How the hand holds the weapon, before the arm moves.
Matrix4x4 Hold(const WeaponRow& row, int frame) {
    if (row.item != Pipe && row.item != Knife) return {};
    const bool isStriking = frame > row.activateLast && frame <= row.fireLast;
    if (!isStriking) return MatrixOf(row.item == Pipe ? PipeHeld : KnifeHeld);
    return MatrixOf((row.item == Pipe ? PipeBlows : KnifeBlows)[frame - row.activateLast - 1]);
}

// It leaves late and comes early, so that the screen is hardly ever empty between two weapons.
Move Lowered(float share) {
    share = share * share * share;
    return {{-3 * share, 0, -14 * share}, 35 * share, 0, 0};
}

// How far the weapon is turned to be loaded: wholly but for the first and last fifth of the time.
float Raised(const WeaponRow& row, int frame) {
    const int last = row.reload.state == WeaponState::AlternateReload ? 43 : row.fireLast;
    const float progress = Progress(frame, LoadingStart(row), last);
    return std::clamp(std::min(progress * 5, (1 - progress) * 5), 0.0f, 1.0f);
}

Move Loading(const WeaponRow& row, int frame) {
    const float share = Raised(row, frame);
    if (IsPistol(row)) return {{0, 3 * share, 4 * share}, -10 * share, 0, 60 * share};
    return {{0, 2 * share, 2.5f * share}, -15 * share, 0, 30 * share};
}

// After each three shots of the rifle, so that one sees why it doesn't fire.
float BoltDrawn(const WeaponRow& row, int frame) {
    return row.item == Rifle ? Swing(Progress(frame, 11, 19)) : 0;
}

Move MoveOf(const WeaponRow& row, int frame) {
    if (frame <= row.activateLast) return Lowered(1 - Progress(frame, 0, row.activateLast));
    if (frame > row.idleLast) return Lowered(Progress(frame, row.idleLast, row.deactivateLast));
    if (frame > row.fireLast) {
        const float breath = Swing(Progress(frame, row.fireLast, row.idleLast + 1));
        return {{0, 0, -0.25f * breath}, 0.8f * breath, 0, 0};
    }
    if (IsLoading(row, frame)) return Loading(row, frame);
    const float kick = Kick(row, frame), drawn = BoltDrawn(row, frame);
    return {{-2.2f * kick, 0, 0.4f * kick + 1.5f * drawn}, -7 * kick - 6 * drawn, 0, 22 * drawn};
}

// Slides run back with the shot, a pump is pulled after it.
float SlideTravel(const WeaponRow& row, int frame) {
    if (IsLoading(row, frame)) return 0;
    if (row.item == Shotgun) return 4.5f * Swing(Progress(frame, 8, 14));
    return 2.5f * Kick(row, frame) + 4 * BoltDrawn(row, frame);
}

// When the left hand is seen at a pistol: it brings a magazine, and lets go of it.
struct HandFrames {
    int first = 0, isIn = 0, last = 0;
};

HandFrames HandAtPistol(const WeaponRow& row) {
    return row.item == Pistol ? HandFrames{21, 24, 26} : HandFrames{26, 38, 42};
}

// How far the magazine is out of the weapon.
float MagazineOut(const WeaponRow& row, int frame) {
    constexpr int rifleHandComes = 24, rifleHandGoes = 38;
    if (!IsLoading(row, frame)) return 0;
    if (IsPistol(row)) return 1 - Progress(frame, HandAtPistol(row).first, HandAtPistol(row).isIn);
    if (row.item == Rifle) return Swing(Progress(frame, rifleHandComes, rifleHandGoes));
    return Swing(Progress(frame, LoadingStart(row), row.fireLast));
}

// From below and the left, where the other hand doesn't hide it.
constexpr Vector3 WayOfPistolMagazine{-3, 4, -15};

// The left hand goes for the magazine, or puts in shell after shell.
Vector3 WayOfLeftHand(const WeaponRow& row, int frame) {
    if (!IsLoading(row, frame)) return {row.item == Shotgun ? -SlideTravel(row, frame) : 0, 0, 0};
    const float out = MagazineOut(row, frame);
    switch (row.item) {
    case Pistol:
    case QuietPistol:
        return WayOfPistolMagazine * (out + Progress(frame, HandAtPistol(row).isIn, HandAtPistol(row).last));
    case Shotgun: return Vector3{-11, 0, -1 - 4 * Swing(Progress(frame, 20, 29))} * Raised(row, frame);
    case Rifle: return Vector3{-9.5f, 0, -3.5f} * Raised(row, frame) + Vector3{0, 0, -9 * out};
    default: return Vector3{-6, 0, -10} * out;
    }
}

} // namespace

int WeaponFrameCount(int weapon) {
    return WeaponRowOf(weapon).deactivateLast + 1;
}

std::vector<int> WeaponShotFrames(int weapon) {
    constexpr int longestPause = 2; // what comes later ends the recoil or loads
    std::vector<int> shots;
    for (const int frame : WeaponRowOf(weapon).fireFrames)
        if (frame != 0 && (shots.empty() || frame - shots.back() <= longestPause)) shots.push_back(frame);
    return shots;
}

Matrix4x4 WeaponPose(int weapon, int part, int frame) {
    constexpr Vector3 grip{8, -6, -9};
    constexpr Vector3 reach{5, 1, 3}; // the arm is stretched so far that the hand is seen
    const WeaponRow& row = WeaponRowOf(weapon);
    const Move move = MoveOf(row, frame);
    const Matrix4x4 whole =
        Matrix4x4::Translate(grip + reach) * MatrixOf(move) * Hold(row, frame) * Matrix4x4::Translate(-grip);
    switch (part) {
    case WeaponPart::Slide: return whole * Matrix4x4::Translate({-SlideTravel(row, frame), 0, 0});
    case WeaponPart::Magazine:
        return whole * Matrix4x4::Translate((IsPistol(row) ? WayOfPistolMagazine : Vector3{0, 0, -9}) *
                                            MagazineOut(row, frame));
    case WeaponPart::LeftHand: return whole * Matrix4x4::Translate(WayOfLeftHand(row, frame));
    default: return whole;
    }
}
