/*
 * Changes the move, the height of the box and the facing of a character. Moves are looked up by
 * role, and 0 stands for one that its kind lacks. Crouching here means a lower top of the box,
 * which has to be linked anew to count for collision. Changes of move or height are skipped for a
 * character that is dead or no longer active.
 */
#include "world/physics/Pose.h"

#include "assets/map/MapFormat.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/physics/EntityMovement.h"
#include "world/Senses.h"

void StartRole(Character& character, MoveRole::Index role) {
    if (CanGoOn(character) && HasRole(character, role)) character.SetMove(MoveOfRole(character, role));
}

void RestartRole(Character& character, MoveRole::Index role) {
    if (!CanGoOn(character) || !HasRole(character, role)) return;
    character.SetMove(MoveOfRole(character, role));
    // Read only after SetMove, so that the frame comes from the move just set.
    character.frame = character.currentMove.firstFrame;
}

void SetCrouched(Character& character, bool crouched) {
    if (!CanGoOn(character)) return;
    character.boundsMax.z = crouched ? CrouchedHeight : character.stance.uprightHeight;
    Collision().LinkEntity(character);
}

bool HasRoomToStand(const Character& character) {
    // The box is tried at its upright height, whatever height it has now, and the character itself
    // is left out of the test.
    Vector3 top{character.boundsMax.x, character.boundsMax.y, character.stance.uprightHeight};
    return IsBoxFree(character.position, character.boundsMin, top, &character, ContentMask::Player);
}

// Room is tested before anything changes, so a character without it stays crouched in its present
// move. The box grows before the move begins.
bool RiseToFeet(Character& character) {
    if (!HasRoomToStand(character)) return false;
    SetCrouched(character, false);
    RestartRole(character, MoveRole::StandUp);
    return true;
}

int32_t UprightEyes(const Character& character) {
    constexpr int32_t belowCrown = 4;
    // An upright height of 56, for example, puts the eyes at 52.
    return ToInt32(character.stance.uprightHeight) - belowCrown;
}

bool HasRoomAt(const Character& character, Vector3 place, float head) {
    constexpr Vector3 stair{0, 0, 24};
    const Vector3 top{character.boundsMax.x, character.boundsMax.y, head};
    const auto fits = [&](Vector3 there) {
        return IsBoxFree(there, character.boundsMin, top, &character, ContentMask::Player);
    };
    return fits(place) || fits(place + stair);
}

Vector3 ViewpointOf(const PlayerCharacter& player) {
    return player.position + player.Record().viewState.viewOffset;
}

void WantToFace(Character& character, Vector3 point) {
    character.gait.desiredYaw = GameMath::YawToward(character.position, point);
}

// WantToFace only sets the yaw that is wanted; here the turn toward it is made as well.
void TurnToward(Character& character, Vector3 point) {
    WantToFace(character, point);
    TurnToDesiredYaw(character);
}

void KeepFacing(Character& character, Entity& other) {
    character.attention = {EntityRef(&other), Level().levelTime};
}

void ShowWeapons(Character& character, bool areShown) {
    if (!character.model.slots) return;
    for (int32_t slot : {BodySlot::Weapon, BodySlot::OtherWeapon})
        (*character.model.slots)[slot].Show(areShown);
}
