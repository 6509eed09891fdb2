#include "world/physics/Pose.h"

#include "assets/map/MapFormat.h"
#include "entities/Character.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"
#include "world/physics/EntityMovement.h"
#include "world/Senses.h"

void StartRole(Character& character, MoveRole::Index role) {
    if (CanGoOn(character) && HasRole(character, role)) character.SetMove(MoveOfRole(character, role));
}

void RestartRole(Character& character, MoveRole::Index role) {
    if (!CanGoOn(character) || !HasRole(character, role)) return;
    character.SetMove(MoveOfRole(character, role));
    character.frame = character.currentMove.firstFrame;
}

void SetStance(Character& character, bool crouched) {
    if (!CanGoOn(character)) return;
    character.boundsMax.z = crouched ? CrouchedHeight : character.standHeight;
    Collision().LinkEntity(character);
}

bool HasRoomToStand(const Character& character) {
    Vector3 top{character.boundsMax.x, character.boundsMax.y, character.standHeight};
    return IsBoxSweepFree(character.position, character.boundsMin, top, &character, ContentMask::Player);
}

void WantToFace(Character& character, Vector3 point) {
    character.desiredYaw = GameMath::YawToward(character.position, point);
}

void TurnToward(Character& character, Vector3 point) {
    WantToFace(character, point);
    Movement().TurnToDesiredYaw(character);
}

void HideWeapons(Character& character, bool isHidden) {
    if (!character.modelSlots) return;
    constexpr int32_t hands[] = {3, 4};
    for (int32_t slot : hands)
        (*character.modelSlots)[slot].hiddenMeshMask = isHidden ? 3 : 0;
}
