#pragma once

#include "engine/SoundEventId.h"
#include "entities/EntityRef.h"
#include "entities/LiquidLevel.h"
#include "entities/ModelSlot.h"
#include "entities/NearLights.h"
#include "foundation/Vector.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

struct Hit;
struct MapPlane;
struct MapTextureInfo;
struct ModelCacheEntry;
struct PlayerRecord;
class SavedFields;
struct SaveRecordGroup;
class MapKeys;
class SectorList;
class SoundInstance;

namespace WorldFlag {
inline constexpr int32_t Hidden = 1; // not drawn
inline constexpr int32_t Body = 2;   // traces meet it only when they ask for bodies
inline constexpr int32_t Actor = 4;
inline constexpr int32_t OwnSurface = 8; // shots take the surface from the entity; never touches triggers
} // namespace WorldFlag

namespace RenderFlag {
inline constexpr int32_t StyledAlpha = 0x8;
inline constexpr int32_t LetsShotsThrough = 0x200;
inline constexpr int32_t LitByLamps = 0x400; // of the level; where none is near, by what falls on the floor
inline constexpr int32_t Firing = 0x800;     // fired in this step
inline constexpr int32_t Translucent = 0x1000;
inline constexpr int32_t NoLightSampling = 0x2000;
inline constexpr int32_t OnlyLitByLamps = 0x4000; // dim where none is near
} // namespace RenderFlag

// What drawing shows of an entity.
namespace DrawKind {
inline constexpr int32_t Nothing = 0;
inline constexpr int32_t Model = 1;
inline constexpr int32_t AnimatedModel = 2;
inline constexpr int32_t Slots = 3; // all models in its slots
inline constexpr int32_t AnimatedSlots = 4;
inline constexpr int32_t Character = 5;
inline constexpr int32_t Brushes = 6;
} // namespace DrawKind

namespace DrawFlag {
inline constexpr int32_t NeverDark = 0x1;
inline constexpr int32_t FullBright = 0x8;
inline constexpr int32_t Pulses = 0x200; // gets brighter and darker, so that it is noticed
} // namespace DrawFlag

// What an entity leaves behind itself on its way, unless it is translucent.
enum class Trail { None, Blood, BurningShot, Rocket, BurningView };

namespace StateFlag {
inline constexpr int32_t Flying = 0x1;
inline constexpr int32_t Swimming = 0x2;
inline constexpr int32_t InLiquid = 0x8;
inline constexpr int32_t Invulnerable = 0x10;
inline constexpr int32_t Untargetable = 0x20;    // characters don't notice the player
inline constexpr int32_t PartlyOnGround = 0x100; // its next step may lead over an edge
inline constexpr int32_t TeamFollower = 0x400;
inline constexpr int32_t Killed = 0x800;
inline constexpr int32_t KeepsWalkers = 0x2000; // whose way leads here stays on it after he has arrived
inline constexpr int32_t DrawsRunners = 0x4000; // whose way leads here runs
inline constexpr int32_t StaysLevel = 0x8000;   // climbs no steps
inline constexpr int32_t IsUrgent = 0x10000;    // whoever is in a hurry runs faster toward it
// Its blood has run out. A load doesn't bring blood back, so it runs anew then.
inline constexpr int32_t LiesInBlood = 0x20000;
inline constexpr int32_t SmallAnimal = 0x40000; // the level holds it back where it holds back people
} // namespace StateFlag

// What the player's use button does to an entity.
namespace InteractFlag {
inline constexpr int32_t TakesUseButton = 1;
inline constexpr int32_t Used = 2; // passed on along a chain of uses
} // namespace InteractFlag

namespace DamageMode {
enum : int32_t { None, Takes, DrawsAim };
} // namespace DamageMode
namespace DeathState {
enum : int32_t { Alive, Dying, Dead };
} // namespace DeathState

enum class CollisionKind : int32_t { None = 0, Trigger = 1, Box = 2, Brush = 3 };

enum class MoveKind : int32_t {
    None = 0,
    NoClip = 1,
    Push = 2,
    Stop = 3,
    Walk = 4, // driven by player commands, not by the physics pass
    Step = 5,
    Fly = 6,
    Toss = 7,
    FlyMissile = 8,
    Bounce = 9,
    HeavyBounce = 10,
    SpecialBounce = 11,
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
    float spare = 0;
    int16_t nextNode = 0; // counted from 1; 0: none
};

// Where two entities touch. Only a trace knows it.
struct Contact {
    const MapPlane* plane = nullptr;
    const MapTextureInfo* surface = nullptr;
};

class Character;
class Entity;
using ThinkFunction = void (*)(Entity&);

template <class Method> struct ClassOf;
template <class Class> struct ClassOf<void (Class::*)()> { using Type = Class; };

// The record of every object of a level: the world itself (slot 0), the player (slot 1), characters, items, movers,
// triggers, props, shots and helpers. Kind classes derive from it, add what only they need and override its operations.
class Entity {
public:
    Entity();
    explicit Entity(std::string_view kindName);
    // From a block of a map's entity text.
    Entity(const MapKeys& keys);
    virtual ~Entity();
    Entity(const Entity&) = delete;
    Entity& operator=(const Entity&) = delete;

    // --- Identity, slot and labels
    int32_t slotIndex = 0;
    bool isActive = true; // false once freed; the record may live on while references name it
    bool isPlayer = false;
    static constexpr int32_t NoKind = 1; // none yet, or freed
    int32_t kindId = NoKind;
    std::string kindName;
    std::string label;       // what others target
    std::string secondLabel; // whom a camera looks at; what a switch and its lift have in common
    std::string targetLabel; // whom this one uses when it fires
    std::string removeLabel; // whom it frees then
    std::string teamLabel;
    std::string pathLabel; // of a point that people and lifts go to: whom it uses when they arrive
    std::string givenName; // the level's word: who somebody is, what sounds there
    std::string message;   // to the player when it uses its targets
    std::string prompt;    // what the player reads before it, a text of the interface; empty: as before all of its kind
    std::string dropItemName;               // what it leaves when it breaks or dies
    std::shared_ptr<const MapKeys> mapKeys; // the map block it came from, kept for saves
    int32_t spawnOptions = 0;

    // --- Place, box and links into the collision world
    Vector3 position;
    Vector3 eulerAngles; // pitch, yaw, roll in degrees
    Vector3 previousPosition;
    Vector3 boundsMin, boundsMax; // relative to position
    Vector3 absBoundsMin, absBoundsMax;
    Vector3 size;
    CollisionKind collisionKind = CollisionKind::None;
    CollisionKind spawnCollisionKind = CollisionKind::None;
    int32_t contentMask = 0; // what its own moves stop at
    int32_t worldFlags = 0;
    int32_t solidCode = 0; // 31: brush model; else its box packed into 16 bits
    int32_t surfaceFlags = 0;
    int32_t linkCount = 0;
    int32_t sectorPlace = 0; // in one of the sector's two lists
    SectorList* sectorList = nullptr;

    // --- Model and picture
    std::string modelName;
    int32_t modelIndex = -1;
    std::shared_ptr<ModelCacheEntry> model;
    std::unique_ptr<ModelSlots> modelSlots;
    int32_t modelSlotCount = 0;
    Vector3 modelBoundsMin, modelBoundsMax;
    Vector3 drawBoundsMin, drawBoundsMax;
    int32_t frame = 0;
    int32_t drawKind = 0;
    int32_t drawFlags = 0;
    Trail trail = Trail::None;
    int32_t faded = 0; // of translucent ones, up to 255
    int32_t renderFlags = 0;
    EntityRenderSnapshot renderSnapshot;
    NearLights nearLights;
    static constexpr Vector3 NotSampled{-99999, -99999, -99999};
    Vector3 lightSamplePosition = NotSampled;
    int32_t lightStyle = 0; // of a lamp: how it flickers

    // --- Motion
    MoveKind moveKind = MoveKind::None;
    int32_t stateFlags = 0;
    Vector3 velocity;
    Vector3 angularVelocity;
    float gravityScale = 1;
    int32_t mass = 0;
    EntityRef standingOn;
    int32_t standingOnLinkCount = 0;
    int32_t liquidKind = 0;
    int32_t liquidLevel = LiquidLevel::Dry;
    float lastGroundedTime = 0;
    bool alignsToGround = false;
    bool tiltPending = false;
    bool draggable = false;
    bool beingPushed = false;
    RouteState routeState;

    // --- What it answers to, and clocks
    ThinkFunction think = nullptr; // what it does when that is due
    float thinkDueTime = 0;        // 0: never
    bool answersTouch = false;
    bool answersUse = false;
    float delay = 0;    // seconds before it uses its targets
    float waitTime = 0; // seconds before it does its work again, or until whoever came here goes on

    // --- Life and damage
    float health = 0; // from 1 on it lives
    float maxHealth = 0;
    int32_t deathState = DeathState::Alive;
    int32_t damageMode = DamageMode::None;
    int32_t damage = 0; // to whom it hits, crushes or burns; the strength of its explosion

    // --- Sound and speech
    SoundEventId loopSoundEvent;
    std::shared_ptr<SoundInstance> loopSoundInstance;
    std::shared_ptr<SoundInstance> voiceSoundInstance;
    SoundEventId messageSound;

    // --- Relations to other entities
    EntityRef ownerEntity; // who owns or launched it; their moves ignore each other
    EntityRef teamNext;
    EntityRef teamLeader;

    // --- What the player's hand finds
    int32_t interactFlags = 0;
    static constexpr int32_t LockedWithoutKey = -1; // a lockCode: only the story opens it
    int32_t lockCode = 0;

    // --- What characters read of others
    int32_t side = 0;
    int32_t eyeHeight = 0;
    float nearEnough = 0;   // how close to it somebody comes who goes there; 0: as usual
    int32_t postRadius = 0; // how far from it a guard leaves his post

    // What the game keeps of the player. Everybody has such a record, but only his is ever filled.
    PlayerRecord& Record();
    const PlayerRecord& Record() const;

    // Somebody who decides for himself: people and beasts, but not the player.
    bool IsActor() const { return (worldFlags & WorldFlag::Actor) != 0; }
    // None for everything that is no character.
    virtual Character* AsCharacter() { return nullptr; }
    const Character* AsCharacter() const { return const_cast<Entity*>(this)->AsCharacter(); }
    Character* AsPlayer() { return isPlayer ? AsCharacter() : nullptr; }
    // None for the player.
    Character* AsActor() { return IsActor() ? AsCharacter() : nullptr; }
    const Character* AsActor() const { return IsActor() ? AsCharacter() : nullptr; }
    bool IsAlive() const { return health >= 1; }
    Vector3 Middle() const { return (absBoundsMin + absBoundsMax) * 0.5f; }

    // Lets it run one of its methods in so many seconds: `ScheduleThink<&DoorMover::Close>(2)`.
    template <auto Method> void ScheduleThink(float delay) {
        SetThink<Method>();
        SetThinkDue(delay);
    }
    // The same, when something else says how soon.
    template <auto Method> void SetThink() { think = &RunMethod<Method>; }
    template <auto Method> bool WillRun() const { return think == &RunMethod<Method>; }
    // Out of a damaged save a method may come to an entity of another class, and does nothing then.
    template <auto Method> static void RunMethod(Entity& entity) {
        if (auto* object = dynamic_cast<typename ClassOf<decltype(Method)>::Type*>(&entity)) (object->*Method)();
    }
    void SetThinkDue(float delay);
    void FreeSelf(); // for thinks

    // How far the picture has blended from the last state to this one, 0 to 1 over a tenth of a second.
    float HeldBlendFraction() const;  // weapon in hand
    float FrameBlendFraction() const; // model frame
    // Of origin and angles, at a fraction of the last step.
    float PlaceBlendFraction(float stepFraction) const;

    void AllocModelSlots();
    void ResetModelSlots();

    // --- What kinds override: saves
    virtual void Save(SaveRecordGroup& group);
    virtual void Load(const SaveRecordGroup& group);
    // Runs after all entities of a loaded map exist: resolves references, relinks.
    virtual void RestoreLinks(const SaveRecordGroup& group);
    // What each of these goes through; most kinds need no more.
    virtual void ListSaved(SavedFields&) {}

    // --- What it does when others touch or use it. Those call the first two, which ask it only while it answers.
    void BeTouched(Entity* other, const Contact& contact = {}) {
        if (answersTouch) Touch(other, contact);
    }
    void BeUsed(Entity* other, Entity* activator) {
        if (answersUse) Use(other, activator);
    }
    virtual void Touch(Entity* /*other*/, const Contact&) {}
    virtual void Use(Entity* /*other*/, Entity* /*activator*/) {}
    // A mover has somebody in its way.
    virtual void Blocked(Entity* /*other*/) {}
    virtual void Pain(const Hit&) {}
    virtual void Die(const Hit&) {}

    // Each time the player enters the level: movers and sounds that were interrupted go on.
    virtual void ResumeAtLevelStart() {}
    // When the world frees it.
    virtual void OnFreed() {}
    virtual bool IsDoor() const { return false; }
    virtual bool OpensByHand() const { return false; } // a door, but no bridge
    // Movers
    virtual bool StopsAtLargeThings() const { return false; } // it doesn't try to shove them
    virtual bool IsAtFarEnd() const { return false; }
    virtual bool WasUsedBy(const Entity& /*user*/, float /*since*/) const { return false; }
    virtual void BringAlong() {} // after each step: what is fixed to it

    // What all references to this entity share; the record may go when its slot and the references have let go of it.
    EntityLink* Link() const { return link; }
    bool IsReferenced() const { return link->references > 0; }

private:
    EntityLink* link;
    std::unique_ptr<PlayerRecord> playerRecord; // made when it is first asked for
};
