#pragma once

#include "engine/SoundEventId.h"
#include "entities/EntityFlags.h"
#include "entities/EntityRef.h"
#include "entities/LiquidLevel.h"
#include "entities/ModelSlot.h"
#include "entities/NearLights.h"
#include "foundation/Vector.h"

#include <cstdint>
#include <memory>
#include <string>

struct ModelCacheEntry;
class SectorList;
class SoundInstance;

// What belongs together in an entity. Each part stands in `Entity` under its own name.

// By which labels it finds others.
struct NamedLabels {
    std::string target;  // whom it uses when it fires
    std::string removed; // whom it frees then
    std::string path;    // of a point that people and lifts go to: whom it uses when they arrive
    std::string second;  // whom a camera looks at; what a switch and its lift have in common
};

// Those with the same label move as one, led by the first.
struct Team {
    std::string label;
    EntityRef leader;
    EntityRef next;
};

// In which of the collision world's lists it stands, and where.
struct SectorPlace {
    SectorList* list = nullptr;
    int32_t place = 0;
};

// What it looks like: a single model or those in its slots, or brushes of the map.
struct EntityModel {
    std::string name;
    int32_t index = -1; // of brushes: which of the map's models they are
    std::shared_ptr<ModelCacheEntry> entry;
    std::unique_ptr<ModelSlots> slots;
    int32_t slotCount = 0;
    Vector3 boundsMin, boundsMax;

    void MakeSlots() {
        slots = std::make_unique<ModelSlots>();
        slotCount = 0;
    }
};

// How that is drawn.
struct ModelDrawing {
    int32_t kind = DrawKind::Nothing;
    int32_t flags = 0;         // DrawFlag
    bool pulses = false;       // gets brighter and darker, so that it is noticed
    bool isFullBright = false; // without any lamp
    Trail trail = Trail::None;
    int32_t faded = 0;            // of translucent ones, up to 255
    Vector3 boundsMin, boundsMax; // in the level
};

// The lamps of the level that shine on it, and where it was when they were found.
struct LampLight {
    NearLights lamps;
    static constexpr Vector3 NotSampled{-99999, -99999, -99999};
    Vector3 sampledAt = NotSampled;
    int32_t style = 0; // of a lamp: how it flickers
};

struct InLiquid {
    int32_t kind = 0;
    int32_t level = LiquidLevel::Dry;
};

// Crates, barrels and the like.
struct Pushing {
    bool isPossible = false;
    bool isPull = false;      // he who does it walks backwards
    bool fitsGround = false;  // it lies as the ground slopes
    bool tiltPending = false; // and will when it has landed
};

struct EntitySounds {
    SoundEventId loopEvent;
    std::shared_ptr<SoundInstance> loop;
    std::shared_ptr<SoundInstance> voice;
    SoundEventId message; // with its message
};

// What the player's hand finds.
struct Interaction {
    int32_t flags = 0;                              // InteractFlag
    static constexpr int32_t LockedWithoutKey = -1; // a lockCode: only the story opens it
    int32_t lockCode = 0;
    std::string prompt; // what the player reads before it, a text of the interface; empty: as before all of its kind
};

// What it is for somebody who goes there.
struct AsGoal {
    float nearEnough = 0;   // how close to it he comes; 0: as usual
    int32_t postRadius = 0; // how far from it a guard leaves his post
};

// The state of an entity at the start of a step and what the picture blends from; written by the step, read by drawing.
struct EntityRenderSnapshot {
    static constexpr float BlendSeconds = 0.1f; // in which the picture goes from one state to the next

    Vector3 origin, blendFromOrigin;
    Vector3 angles, blendFromAngles;
    float placeBlendStart = 0; // level time at which the blend of origin and angles began
    float placeBlendSeconds = BlendSeconds;
    int32_t frame = 0;
    int32_t blendFromFrame = 0;
    int32_t blendToFrame = -1;
    float frameBlendStart = 0;                  // the same for the model frame
    Vector3 kickAngles, viewOffset, heldAngles; // of the player
    int32_t heldFrame = 0;
    int32_t blendFromHeldFrame = 0;
    float heldBlendStart = 0; // the same for the weapon in the player's hand
};

// Where an entity stands in the navigation graph.
struct RouteState {
    int32_t flags = 0;
    int16_t node = 0; // nearest node found last; -1: none
    float nodeTime = 0;
    int16_t nextNode = 0; // counted from 1; 0: none
};
