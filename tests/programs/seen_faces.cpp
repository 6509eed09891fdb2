/*
 * Compares the head that is drawn with the head that a bullet meets. For each map it gathers the
 * living people who have a head model, then puts each of them into each posture, turns the view
 * until the head is in the middle of the picture, and fires one bullet along that line. The head
 * is found by drawing the same view with and without it. Totals are kept in the postures and run
 * on over all maps until they are printed at the end.
 */
#include "assets/map/MapFormat.h"
#include "combat/shots/ShotSystem.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "foundation/GameMath.h"
#include "game/saves/SettingsManager.h"
#include "player/PlayerEntity.h"
#include "render/WorldRenderer.h"
#include "support/BuiltLevel.h"
#include "support/DrawnLevel.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/speech/VoiceLineBank.h"

#include <array>
#include <cmath>
#include <cstdio>
#include <string>
#include <vector>

// Whether one hits what one sees: shoots at the middle of the seen head of everybody who stands in the levels, from
// before him, in four postures, and says who was hit elsewhere. From the project's folder: seen_faces MAP...

namespace {

constexpr int Size = 192;
constexpr float Away = 220, View = 16; // degrees
constexpr int32_t Damage = 17, HeadShot = 51;

// The first four fields say what to set up; `seen` counts the shots fired, and `hit` those that
// cost exactly `HeadShot`.
struct Posture {
    const char* name;
    MoveRole::Index role;
    int32_t frame; // of the move
    bool isBesideShot = false;
    int seen = 0, hit = 0;
};

bool HasHead(const Character& person) {
    return person.model.slots && person.drawn.kind == DrawKind::Character && person.IsAlive() && !person.isImmune &&
           !(person.worldFlags & WorldFlag::Hidden) && (*person.model.slots)[BodySlot::Head].model;
}

// The middle of what the picture loses without the head, from -0.5 to 0.5; false if nobody sees it.
bool FindHead(DrawnLevel& level, Character& person, Vector3 eye, Vector3 angles, Vector3& middle) {
    ModelSlot& head = (*person.model.slots)[BodySlot::Head];
    level.Draw(eye, angles);
    const engine::Picture with = level.TakePicture();
    const auto shown = head.hiddenMeshMask;
    // Only the head may differ between the two pictures, so its mask is put back before any
    // return.
    head.Hide();
    level.Draw(eye, angles);
    const engine::Picture without = level.TakePicture();
    head.hiddenMeshMask = shown;
    // The bounds start inside out: if no pixel differs, right - left is -1 - 192, and the size
    // check below refuses it.
    int left = Size, right = -1, top = Size, bottom = -1;
    for (int y = 0; y < Size; ++y)
        for (int x = 0; x < Size; ++x) {
            int difference = 0;
            for (int i = 0; i < 3; ++i)
                difference += std::abs(with.texels[(y * Size + x) * 4 + i] - without.texels[(y * Size + x) * 4 + i]);
            if (difference < 12) continue;
            left = std::min(left, x), right = std::max(right, x), top = std::min(top, y), bottom = std::max(bottom, y);
        }
    if (right - left < 3 || bottom - top < 3) return false;
    // The 1 counts the last pixel whole: columns 86 to 105 give 192 / 2 / 192 - 0.5 = 0, the exact
    // middle.
    middle = {(left + right + 1) / 2.0f / Size - 0.5f, (top + bottom + 1) / 2.0f / Size - 0.5f, 0};
    return true;
}

// Before him if there is room, else farther round.
bool FindPlace(const Character& person, Vector3 face, Vector3& eye) {
    for (const float turn : {0.0f, 30.0f, -30.0f, 60.0f, -60.0f, 90.0f, -90.0f, 135.0f, -135.0f}) {
        eye = face + GameMath::AnglesToAxes({0, person.eulerAngles.y + turn, 0}).forward * Away;
        // A trace without length tells whether the eye itself would be inside something.
        const bool isFree = Collision().Trace(eye, eye, &person, ContentMask::Shot).fraction == 1;
        if (isFree && Collision().Trace(face, eye, &person, ContentMask::Shot).fraction == 1) return true;
    }
    return false;
}

// Whoever can't take the posture, be seen or be shot at freely is left out of both counts.
void Try(DrawnLevel& level, Character& person, Posture& posture, const std::string& map) {
    const Vector3 face = person.position + Vector3{0, 0, posture.role == MoveRole::CrouchStand ? 4.0f : 26.0f};
    Vector3 eye, off;
    if (!HasRole(person, posture.role) || !FindPlace(person, face, eye)) return;
    person.standingOn = World().GetWorldEntity();
    SetCrouched(person, posture.role == MoveRole::CrouchStand);
    StartRole(person, posture.role);
    // Both frames of the snapshot get the same value, so blending can't show a pose between two
    // moves.
    person.frame = person.renderSnapshot.frame = person.renderSnapshot.blendFromFrame =
        std::min(person.currentMove.firstFrame + posture.frame, person.currentMove.lastFrame);
    Level().levelTime += 3; // he has taken his stand
    level.game.Player().position = eye;
    if (posture.isBesideShot) MakeNoise(level.game.Player(), NoiseOf::Shot);
    Vector3 angles = GameMath::VectorToAngles(face - eye);
    for (int i = 0; i < 3; ++i) { // until he looks straight at it
        if (!FindHead(level, person, eye, angles, off)) return;
        // The width of the picture at distance 1: an offset of 0.5 gives atan(0.5 * 0.281), which
        // is 8 degrees, half of `View`.
        const float scale = 2 * std::tan(View / 2 * 3.14159265f / 180);
        angles.y -= std::atan(off.x * scale) * 180 / 3.14159265f;
        angles.x += std::atan(off.y * scale) * 180 / 3.14159265f;
    }
    // This is the offset before the last correction; 0.02 of 192 pixels is just under 4.
    if (std::abs(off.x) > 0.02f || std::abs(off.y) > 0.02f) return; // something moves behind him
    const Vector3 ahead = GameMath::AnglesToAxes(angles).forward;
    if (Collision().Trace(eye, eye + ahead * Away, &person, ContentMask::Shot).fraction < 1) return;
    const float health = person.health;
    // Enough to outlive the shot, so that the whole loss can be read; his own health comes back
    // afterwards.
    person.health = 1000;
    Shots().FireBullet(level.game.Player(), eye, ahead, {.damage = Damage});
    const float lost = 1000 - person.health;
    person.health = health;
    person.enemy = nullptr;
    ++posture.seen;
    posture.hit += lost == HeadShot;
    if (lost != HeadShot)
        std::printf("%s %s at %.0f %.0f %.0f, %s: %.0f\n", map.c_str(), VoiceLineBank::NameOf(person).data(),
                    person.position.x, person.position.y, person.position.z, posture.name, lost);
}

} // namespace

int main(int count, char** arguments) {
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    std::array postures{Posture{"standing", MoveRole::Stand, 0}, Posture{"walking", MoveRole::Walk, 3},
                        Posture{"kneeling", MoveRole::CrouchStand, 0},
                        Posture{"after a shot", MoveRole::Stand, 0, true}};
    for (int i = 1; i < count; ++i) {
        DrawnLevel level(Size, Size, arguments[i], BuiltLevel::Folder);
        if (!level.CanDraw()) return std::fputs("no OpenGL 4.5 here\n", stderr), 2;
        level.LoadBuilt();
        // Shadows and glow would change along with the head and widen the box around it.
        Settings().applied.display.shadows = Settings().applied.display.glow = false;
        // Must be the same angle from which `Try` reckons its corrections.
        Renderer().mainView.SetFieldOfView(View);
        Game().SetSkill(2);
        std::vector<Character*> people;
        for (Entity* entity : ActiveEntities())
            if (Character* person = entity->AsActor(); person && HasHead(*person)) people.push_back(person);
        for (Character* person : people)
            for (Posture& posture : postures)
                if (person->isActive) Try(level, *person, posture, arguments[i]);
    }
    // Misses don't change the exit code, which is 0 here.
    for (const Posture& posture : postures)
        std::printf("%s: %d of %d hit in the head\n", posture.name, posture.hit, posture.seen);
}
