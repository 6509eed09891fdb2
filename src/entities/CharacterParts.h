#pragma once

#include "engine/SoundEventId.h"
#include "entities/EntityRef.h"
#include "entities/RunProgress.h"
#include "foundation/AnimationMove.h"
#include "foundation/Vector.h"

#include <cstdint>
#include <string>

// What belongs together in a character. Each part stands in `Character` under its own name.

// How the player speaks to somebody, by the rows of the talk panel: friendly words also mean yes and "follow me", rude
// ones no and "wait". The third row sends companions somewhere.
enum class Tone : int32_t { None = 0, Order = 1, Rude = 2, Friendly = 3 };

// As yaw turns: to the left it grows.
enum class LeftOrRight : int32_t { Right = -1, Neither = 0, Left = 1 };

inline float YawAside(LeftOrRight side, float angle = 90) {
    return angle * static_cast<float>(side);
}

// What somebody of a kind has on; empty and 0: what is usual for his kind.
struct Outfit {
    std::string clothes;
    int32_t head = 0;
    int32_t worn = 0; // a bit for each hat and the like
};

// What its level has in store for it, by the labels of places and things.
struct LevelPlan {
    std::string leaderName; // whom it follows from the start
    std::string postLabel;
    std::string alarmLabel;  // where it runs when it meets an enemy
    std::string combatLabel; // where it goes when a fight begins
    std::string nextCombatLabel;
    std::string deathLabel;         // what is used when it dies,
    std::string healthTriggerLabel; // and once it has less health than this
    int32_t healthTriggerLevel = 0;
};

// What it walks to when it hunts nobody.
struct WalkPlan {
    EntityRef target;
    bool isErrand = false; // and comes before any enemy
};

// Whom it hunts or hides from.
struct Hunt {
    EntityRef whom;
    EntityRef place;           // from where it can deal with him
    bool takesCover = false;   // it runs there for cover, or is there
    bool staysInCover = false; // and doesn't lose patience
    float holdsOutUntil = 0;   // it takes no cover
    float coverSearchTime = 0;

    void GiveUpPlace() {
        place = nullptr;
        takesCover = false;
    }
};

// How it gets to where it goes.
struct Travel {
    EntityRef steerTarget;  // what its next step leads to
    EntityRef headingFor;   // whom or what it went to last
    EntityRef awaitedMover; // a lift or door
    int32_t noRouteCount = 0;
    float navQueryTime = 0;
    float pathWaitUntil = 0;
    float routeUntil = 0;       // then it looks for another way
    float stepUntil = 0;        // and then it climbs over what is in this one
    RunProgress progress;       // to its enemy
    bool ignoresWays = false;   // of the navigation graph
    bool leavesHeights = false; // when its enemy is far below
    bool climbsToNode = false;
};

struct CurrentMove : AnimationMove {
    int32_t id = 0; // 0: none yet
};

struct Stance {
    float uprightHeight = 0; // of the top of its box
    float crouchesUntil = 0;
    bool wantsToStand = false; // as soon as there is room
    bool tiltsToSlope = false;
};

struct SideStep {
    float time = 0;
    LeftOrRight side = LeftOrRight::Neither;
};

// How it steps and turns.
struct Gait {
    float desiredYaw = 0;
    float turnSpeed = 0;
    float pauseUntil = 0; // it stands there so long, unless it fights
    bool hurries = false;
    bool sprints = false;         // faster still
    bool isBlocked = false;       // the last step of a move that walks
    bool staysWhenFacing = false; // takes no step toward whom it faces, but may step aside
    bool standsStill = false;     // and makes no gestures
    SideStep lastSideStep;
};

// Whom it faces for a while, and since when.
struct Attention {
    EntityRef to;
    float since = 0;
};

struct Sighting {
    float time = 0;
    Vector3 place;
};

// How it takes notice of others.
struct Reaction {
    float range = 0;        // from how far
    float delay = 0;        // seconds before it fights the player,
    bool isPending = false; // which it needs just now
    float joinDelay = 0;    // seconds before it takes over a quarrel of its group
};

// What it attacks with.
struct Armament {
    float range = 0;
    bool isClose = false; // no gun
    int32_t bulletDamage = 0;
    int32_t blowDamage = 0; // 0: as strong as his kind and temperament make it
    int32_t spreadShift = 0;
    float heat = 0;         // of its gun, whose shots spread by it
    bool aimsAside = false; // it fires to the side and doesn't turn for it
};

struct PlayerOrder {
    Tone tone = Tone::None;
    float time = 0;
};

// What the player has told a companion. He keeps what he has told any of them: the last order, and those to go
// somewhere, since his next press of the use button points there.
struct Orders {
    PlayerOrder last;
    bool isToAttack = false;
    bool isForStory = false; // to go somewhere, as the story sees it
    bool isToWait = false;
    EntityRef waitMarker;      // where
    CharacterRef pointedEnemy; // whom he has pointed at

    bool IsSent() const { return isToAttack || isForStory; }
};

// What it can bear, and how it gets over it.
struct Vitals {
    static constexpr float AirSupply = 12; // seconds under water

    float airUntil = 0;
    float painUntil = 0;           // of the last hit, and no other one shows before; 0: none yet
    float liquidHurtsAgainAt = 0;  // lava and slime
    int32_t stepsSinceHealing = 0; // by a point of health
};

struct Burning {
    float time = 0; // that is left; 0: not on fire; below 0: about to catch it
    EntityRef by;
    float effectDelay = 0;
};

struct Fall {
    float startZ = 0;
    float lastTime = 0; // in the air
};

struct Footsteps {
    Vector3 lastPlace;
    float lastTime = 0;
    int32_t surfaceKind = 0; // underfoot
    int32_t event = 0;       // StepEvent of this step
};

enum class NoiseOf : int32_t { Movement, Shot, Impact };

// What others heard of somebody, and from where.
struct Noise {
    float until = 0;
    Vector3 place, angles;
    NoiseOf kind = NoiseOf::Movement;
};

// The last voice line a character said.
struct SpokenLine {
    int32_t category = 0;
    int32_t index = 0;
    int32_t replyCategory = 0;
    SoundEventId lastVoiceLineEvent;
};

struct Voice {
    int32_t set = 0;       // VoiceSet
    bool isSilent = false; // shocked by fire, or kept quiet by the story
    float spokeUntil = 0;
    bool keepsGesturing = false; // as if it spoke
    SpokenLine lastLine;
};

struct Dialogue {
    CharacterRef partner;
    bool isOpen = false; // to whoever looks for somebody to talk to
    bool isHeardThroughWalls = false;
    float searchTime = 0; // when it has last looked for somebody
    int32_t warnings = 0; // that it has given, or the player's insults
};

struct Death {
    CharacterRef killer;      // none if it was nobody
    int32_t cause = 0;        // DamageCause
    int32_t corpseThinks = 0; // since its body lies there
};

// Behind which border it is.
struct Territory {
    EntityRef border;
    int32_t side = 0; // whose ground lies behind the last one
    float crossedAt = 0;
};
