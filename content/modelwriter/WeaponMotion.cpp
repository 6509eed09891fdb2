#include "modelwriter/WeaponMotion.h"

#include "combat/items/ItemDef.h"
#include "combat/weapons/WeaponDef.h"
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

bool IsPistol(const ItemDef& weapon) {
    return weapon.index == Pistol || weapon.index == QuietPistol;
}

bool IsLoading(const ItemDef& weapon, int frame) {
    const int start = weapon.inHand->reload.first;
    return start != 0 && frame >= start && frame <= weapon.inHand->fireLast;
}

// How far the last shot has driven the weapon back. The picture throws it back at once; its frames bring it home.
float Kick(const ItemDef& weapon, int frame) {
    constexpr float after[] = {0, 0.7f, 0.55f, 0.3f, 0.1f}; // so many frames
    float kick = 0;
    for (const int shot : WeaponShotFrames(weapon))
        if (frame >= shot && frame < shot + static_cast<int>(std::size(after)))
            kick = std::max(kick, after[frame - shot]);
    return kick;
}

// How weapons that strike wait, and two blows in the frames from the first one that fires: drawn back, struck, followed
// through; and again. All but the knife are held like the pipe.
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
Matrix4x4 Hold(const ItemDef& weapon, int frame) {
    if (weapon.ammunition != 0) return {};
    const int blowFrame = frame - weapon.inHand->FirstFire();
    const bool isStriking = blowFrame >= 0 && blowFrame < BlowFrames;
    if (!isStriking) return MatrixOf(weapon.index == Knife ? KnifeHeld : PipeHeld);
    return MatrixOf((weapon.index == Knife ? KnifeBlows : PipeBlows)[blowFrame]);
}

// It leaves late and comes early, so that the screen is hardly ever empty between two weapons.
Move Lowered(float share) {
    share = share * share * share;
    return {{-3 * share, 0, -14 * share}, 35 * share, 0, 0};
}

// How far the weapon is turned to be loaded: wholly but for the first and last fifth of the time.
float Raised(const ItemDef& weapon, int frame) {
    const ReloadFrames& reload = weapon.inHand->reload;
    const float progress = Progress(frame, reload.first, reload.last != 0 ? reload.last : weapon.inHand->fireLast);
    return std::clamp(std::min(progress * 5, (1 - progress) * 5), 0.0f, 1.0f);
}

Move Loading(const ItemDef& weapon, int frame) {
    const float share = Raised(weapon, frame);
    if (IsPistol(weapon)) return {{0, 3 * share, 4 * share}, -10 * share, 0, 60 * share};
    return {{0, 2 * share, 0.5f * share}, 11 * share, 6 * share, 35 * share}; // below what one aims at
}

// After each three shots of the rifle, so that one sees why it doesn't fire.
float BoltDrawn(const ItemDef& weapon, int frame) {
    return weapon.index == Rifle ? Swing(Progress(frame, 11, 19)) : 0;
}

Move MoveOf(const ItemDef& weapon, int frame) {
    const WeaponDef& frames = *weapon.inHand;
    if (frame <= frames.activateLast) return Lowered(1 - Progress(frame, 0, frames.activateLast));
    if (frame > frames.idleLast) return Lowered(Progress(frame, frames.idleLast, frames.deactivateLast));
    if (frame > frames.fireLast) {
        const float breath = Swing(Progress(frame, frames.fireLast, frames.idleLast + 1));
        return {{0, 0, -0.25f * breath}, 0.8f * breath, 0, 0};
    }
    if (IsLoading(weapon, frame)) return Loading(weapon, frame);
    const float kick = Kick(weapon, frame), drawn = BoltDrawn(weapon, frame);
    return {{-2.2f * kick, 0, 0.4f * kick + 1.5f * drawn}, -7 * kick - 6 * drawn, 0, 22 * drawn};
}

// Slides run back with the shot, a pump is pulled after it.
float SlideTravel(const ItemDef& weapon, int frame) {
    if (IsLoading(weapon, frame)) return 0;
    if (weapon.index == Shotgun) return 4.5f * Swing(Progress(frame, 8, 14));
    return 2.5f * Kick(weapon, frame) + 4 * BoltDrawn(weapon, frame);
}

// When the left hand is seen at a pistol: it brings a magazine, and lets go of it.
struct HandFrames {
    int first = 0, isIn = 0, last = 0;
};

HandFrames HandAtPistol(const ItemDef& weapon) {
    return weapon.index == Pistol ? HandFrames{21, 24, 26} : HandFrames{26, 38, 42};
}

// How far the magazine is out of the weapon.
float MagazineOut(const ItemDef& weapon, int frame) {
    constexpr int rifleHandComes = 24, rifleHandGoes = 38;
    if (!IsLoading(weapon, frame)) return 0;
    if (IsPistol(weapon)) return 1 - Progress(frame, HandAtPistol(weapon).first, HandAtPistol(weapon).isIn);
    if (weapon.index == Rifle) return Swing(Progress(frame, rifleHandComes, rifleHandGoes));
    return Swing(Progress(frame, weapon.inHand->reload.first, weapon.inHand->fireLast));
}

// From below and the left, where the other hand doesn't hide it.
constexpr Vector3 WayOfPistolMagazine{-3, 4, -15};

// The left hand goes for the magazine, or puts in shell after shell.
Vector3 WayOfLeftHand(const ItemDef& weapon, int frame) {
    if (!IsLoading(weapon, frame)) return {weapon.index == Shotgun ? -SlideTravel(weapon, frame) : 0, 0, 0};
    const float out = MagazineOut(weapon, frame);
    switch (weapon.index) {
    case Pistol:
    case QuietPistol:
        return WayOfPistolMagazine * (out + Progress(frame, HandAtPistol(weapon).isIn, HandAtPistol(weapon).last));
    case Shotgun: return Vector3{-11, 0, -1 - 4 * Swing(Progress(frame, 20, 29))} * Raised(weapon, frame);
    case Rifle: return Vector3{-9.5f, 0, -3.5f} * Raised(weapon, frame) + Vector3{0, 0, -9 * out};
    default: return Vector3{-6, 0, -10} * out;
    }
}

} // namespace

std::vector<int> WeaponShotFrames(const ItemDef& weapon) {
    constexpr int longestPause = 2; // what comes later ends the recoil or loads
    std::vector<int> shots;
    for (const int frame : weapon.inHand->fireFrames)
        if (frame != 0 && (shots.empty() || frame - shots.back() <= longestPause)) shots.push_back(frame);
    return shots;
}

Matrix4x4 WeaponPose(const ItemDef& weapon, int part, int frame) {
    constexpr Vector3 grip{8, -6, -9};
    constexpr Vector3 reach{5, 1, 3}; // the arm is stretched so far that the hand is seen
    const Move move = MoveOf(weapon, frame);
    const Matrix4x4 whole =
        Matrix4x4::Translate(grip + reach) * MatrixOf(move) * Hold(weapon, frame) * Matrix4x4::Translate(-grip);
    switch (part) {
    case WeaponPart::Slide: return whole * Matrix4x4::Translate({-SlideTravel(weapon, frame), 0, 0});
    case WeaponPart::Magazine:
        return whole * Matrix4x4::Translate((IsPistol(weapon) ? WayOfPistolMagazine : Vector3{0, 0, -9}) *
                                            MagazineOut(weapon, frame));
    case WeaponPart::LeftHand: return whole * Matrix4x4::Translate(WayOfLeftHand(weapon, frame));
    default: return whole;
    }
}
