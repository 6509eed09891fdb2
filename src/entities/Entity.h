#pragma once

#include "entities/EntityFlags.h"
#include "entities/EntityParts.h"
#include "entities/EntityRef.h"
#include "foundation/Vector.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

struct Hit;
struct MapPlane;
struct MapTextureInfo;
class SavedFields;
struct SaveRecordGroup;
class MapKeys;

// How two entities touch.
struct Contact {
    const MapPlane* plane = nullptr; // only a trace knows it, and the surface
    const MapTextureInfo* surface = nullptr;
    bool isPull = false; // the player takes hold of it, to pull it along
};

class Character;
class Entity;
class PlayerCharacter;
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

    // --- Who it is
    int32_t slotIndex = 0;
    bool isActive = true; // false once freed; the record may live on while references name it
    bool isPlayer = false;
    static constexpr int32_t NoKind = 1; // none yet, or freed
    int32_t kindId = NoKind;
    std::string kindName;
    int32_t spawnOptions = 0;
    std::shared_ptr<const MapKeys> mapKeys; // the map block it came from, kept for saves
    std::string label;                      // by which others find it
    NamedLabels labels;
    std::string givenName;    // the level's word: who somebody is, what sounds there
    std::string message;      // to the player when it uses its targets
    std::string dropItemName; // what it leaves when it breaks or dies

    // --- Where it is
    Vector3 position;
    Vector3 eulerAngles; // pitch, yaw, roll in degrees
    Vector3 previousPosition;
    Vector3 boundsMin, boundsMax; // relative to position
    Vector3 absBoundsMin, absBoundsMax;
    Vector3 size;
    CollisionKind collisionKind = CollisionKind::None;
    CollisionKind spawnCollisionKind = CollisionKind::None;
    int32_t contentMask = 0; // what its own moves stop at
    int32_t worldFlags = 0;  // WorldFlag
    int32_t solidCode = 0;   // 31: brush model; else its box packed into 16 bits
    int32_t surfaceFlags = 0;
    int32_t linkCount = 0; // how often it has come to another place
    SectorPlace sector;

    // --- What one sees and hears of it
    EntityModel model;
    int32_t frame = 0;
    ModelDrawing drawn;
    EntityRenderSnapshot renderSnapshot;
    LampLight lighting;
    EntitySounds sounds;

    // --- How it moves
    MoveKind moveKind = MoveKind::None;
    int32_t stateFlags = 0; // StateFlag
    Vector3 velocity;
    Vector3 angularVelocity;
    float gravityScale = 1;
    int32_t mass = 0;
    EntityRef standingOn;
    int32_t standingOnLinkCount = 0; // the linkCount of that, which has moved since if it has another
    float lastGroundedTime = 0;
    InLiquid liquid;
    Pushing pushing;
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

    // --- What it is for others
    EntityRef ownerEntity; // who owns or launched it; their moves ignore each other
    Team team;
    int32_t side = 0;
    int32_t eyeHeight = 0;
    Interaction interaction;
    AsGoal asGoal;

    // Somebody who decides for himself: people and beasts, but not the player.
    bool IsActor() const { return (worldFlags & WorldFlag::Actor) != 0; }
    // None for everything that is no character.
    virtual Character* AsCharacter() { return nullptr; }
    const Character* AsCharacter() const { return const_cast<Entity*>(this)->AsCharacter(); }
    virtual PlayerCharacter* AsPlayer() { return nullptr; }
    const PlayerCharacter* AsPlayer() const { return const_cast<Entity*>(this)->AsPlayer(); }
    // None for the player.
    Character* AsActor() { return IsActor() ? AsCharacter() : nullptr; }
    const Character* AsActor() const { return IsActor() ? AsCharacter() : nullptr; }
    bool IsAlive() const { return health >= 1; }
    // Until that moves.
    void StandOn(Entity& ground) {
        standingOn = &ground;
        standingOnLinkCount = ground.linkCount;
    }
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
};
