/*
 * Passes the name of the launch method that was called to Unbuilt, for three kinds of pieces, and
 * uses none of the arguments.
 */
#include "objects/attached/BodyPieces.h"

#include "foundation/Unbuilt.h"

void BodyChunkEntity::Launch(Entity&, int32_t, int32_t, Vector3) {
    Unbuilt("BodyChunkEntity::Launch");
}

void BodyChunkEntity::LaunchFromEffect(Vector3, Vector3) {
    Unbuilt("BodyChunkEntity::LaunchFromEffect");
}

void BodyPieceEntity::Launch(float, Vector3, Vector3) {
    Unbuilt("BodyPieceEntity::Launch");
}

void DetachedPartEntity::Launch(std::string_view, Vector3, Vector3) {
    Unbuilt("DetachedPartEntity::Launch");
}
