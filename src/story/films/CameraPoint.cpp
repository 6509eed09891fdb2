/*
 * Moves a film's camera one step at a time and publishes its view in the level record, from which
 * Film copies it to the player. Enter must come before Advance, since it notes the times and
 * resets the pace, and PutBack afterwards restores the place and angles that Enter saved.
 */
#include "story/films/CameraPoint.h"

#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"

#include <algorithm>

CameraPoint::CameraPoint(const MapKeys& keys) : Entity(keys) {
    constexpr int32_t usualFieldOfView = 90;
    kindId = Kind;
    worldFlags |= WorldFlag::Hidden;
    eulerAngles = {};
    const Vector3 place = keys.Vector("camera_place");
    // The eye height is taken off because the view is drawn 40 above the position: a camera_place
    // at height 100 is stored as 60. A zero vector counts as no place given.
    position = place == ZeroVector ? position + Vector3{8, 8, 8} : place - Eye;
    angleOffset = keys.Vector("camera_angles");
    drift = keys.Vector("drift");
    driftAlongView = keys.Vector("drift_along_view");
    turn = keys.Vector("rotation");
    startDelay = keys.Float("delay");
    acceleration = keys.Float("acceleration");
    deceleration = keys.Float("deceleration");
    travelSeconds = keys.Float("interval");
    fadeSeconds = keys.Float("duration");
    fieldOfView = keys.Int("view", usualFieldOfView);
    storyStep = keys.Text("story_step");
}

void CameraPoint::Enter() {
    // Saved before the options below change them, or PutBack would return to a place already
    // altered.
    anglesBefore = eulerAngles;
    positionBefore = position;
    enterTime = Level().levelTime;
    endTime = enterTime + travelSeconds;
    pace = 0;
    if (spawnOptions & CameraOption::AtEyes) {
        position = ViewpointOf(*Player()) - Eye;
        eulerAngles = Player()->Record().viewState.viewAngles;
    }
    if (Entity* found = World().FindByLabel(labels.second)) lookTarget = found;
    // Added after AtEyes has set the angles, so it also turns the player's own view. A look target
    // overrides both.
    eulerAngles += angleOffset;
    FaceLookTarget();
    ShowView();
}

float CameraPoint::SecondsShown(float usual) const {
    constexpr float untilSkipped = 1e6f;
    // Zero leaves the choice to the film, and a negative time stands until something else ends the
    // point.
    if (waitTime == 0) return usual;
    return waitTime < 0 ? untilSkipped : waitTime;
}

void CameraPoint::PutBack() {
    eulerAngles = anglesBefore;
    position = positionBefore;
}

void CameraPoint::Advance() {
    LevelRecord& level = Level();
    ChangeSpeed();
    float way = pace * StepSeconds;
    eulerAngles += turn * way;
    Axes axes = GameMath::AnglesToAxes(eulerAngles);
    position += drift * way;
    // This drift follows the angles just turned, with x forward, y to the right and z up, while
    // the one above keeps to the axes of the level.
    position += (axes.forward * driftAlongView.x + axes.right * driftAlongView.y + axes.up * driftAlongView.z) * way;
    FaceLookTarget();
    ShowView();
    // With an endTime of 10 and a fade of 2, it starts at the first step after 8. Clearing
    // fadeSeconds below keeps it from starting anew at each step.
    if (fadeSeconds == 0 || level.levelTime + fadeSeconds <= endTime) return;
    level.fadeDuration = fadeSeconds;
    level.fadeEndTime = level.levelTime + fadeSeconds;
    level.fadesToBlack = true;
    fadeSeconds = 0;
}

void CameraPoint::ChangeSpeed() {
    float shown = Level().levelTime - enterTime;
    if (acceleration == 0 || shown <= startDelay) return;
    // With a delay of 1 and a travel time of 4, it gains speed after 1 second and loses it after
    // 5. The clamp keeps it from running backwards.
    float change = shown > startDelay + travelSeconds ? -deceleration : acceleration;
    pace = std::clamp(pace + change * StepSeconds, 0.0f, 1.0f);
}

void CameraPoint::FaceLookTarget() {
    if (lookTarget) eulerAngles = GameMath::VectorToAngles(lookTarget->position - position);
}

void CameraPoint::ShowView() const {
    LevelRecord& level = Level();
    level.filmViewAngles = eulerAngles;
    level.filmViewPosition = position;
}
