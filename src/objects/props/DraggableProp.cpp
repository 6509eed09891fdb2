/*
 * Moves heavy things when somebody leans on them and keeps a scraping loop going while they slide.
 * PushOrPull takes one step, and ScrapeAlong then notes the position and schedules
 * ScrapeSoundThink. That think silences the loop if the thing has not moved since, and otherwise
 * notes the new place and looks again.
 */
#include "objects/props/DraggableProp.h"

#include "assets/map/MapFormat.h"
#include "assets/sounds/SoundEventCatalogue.h"
#include "entities/GameState.h"
#include "foundation/GameMath.h"
#include "world/physics/EntityMovement.h"
#include "world/sound/LoopSound.h"

// Height is left out, so a thing that only sinks or rises counts as standing still.
static bool StandsAt(const Entity& entity, Vector3 place) {
    return entity.position.x == place.x && entity.position.y == place.y;
}

void DraggableProp::SettleThink() {
    DropToFloor(*this);
}

void DraggableProp::ScrapeSoundThink() {
    constexpr float stillMoving = 0.1f; // pushed by something else
    if (StandsAt(*this, lastScraped) || !standingOn) return SetLoopSound(*this, {});
    lastScraped = position;
    ScheduleThink<&DraggableProp::ScrapeSoundThink>(stillMoving);
}

void DraggableProp::MakeDraggable() {
    moveKind = MoveKind::Step;
    pushing.isPossible = true;
    contentMask = ContentMask::Walker;
    answersTouch = true;
    stateFlags |= StateFlag::StaysLevel;
}

bool DraggableProp::PushOrPull(const Entity& toucher, bool isPull, const Scrape& scrape) {
    constexpr float unitsPerSecond = 200; // of somebody as heavy as the thing
    if (!toucher.standingOn || toucher.standingOn == this) return false;
    pushing.isPull = false;
    // A puller who has not moved keeps his hold, but nothing moves and isPull stays false.
    if (isPull && StandsAt(toucher, toucher.previousPosition)) return true;

    // A toucher of mass 100 against a thing of 400 gives 0.25, so 50 units a second.
    const float ratio = static_cast<float>(toucher.mass) / static_cast<float>(mass);
    const float yaw = GameMath::VectorToYaw(position - toucher.position);
    pushing.isPull = isPull;
    WalkMove(*this, isPull ? 180 + yaw : yaw, unitsPerSecond * ratio * StepSeconds);
    if (isPull) ScrapeAlong(scrape, scrape.pullDelay);
    else if (!StandsAt(*this, previousPosition)) ScrapeAlong(scrape, scrape.pushDelay);
    return true;
}

void DraggableProp::ScrapeAlong(const Scrape& scrape, float delay) {
    if (!sounds.loopEvent.IsSet()) SetLoopSound(*this, SoundEventCatalogue::Entry(scrape.sound));
    lastScraped = position;
    ScheduleThink<&DraggableProp::ScrapeSoundThink>(delay);
}
