#pragma once

#include "combat/items/ItemIndex.h"
#include "entities/EntityRef.h"
#include "entities/ModelSlot.h"
#include "foundation/Vector.h"
#include "player/PlayerMoveState.h"

#include <array>
#include <cstdint>
#include <memory>

struct ItemDef;
struct ModelCacheEntry;

// What the player sees of himself.
struct PlayerViewState {
    PlayerMoveState moveState;                 // the player's movement state
    Vector3 viewAngles;                        // view angles; a dead player's view is (-15, deathYaw, 40)
    Vector3 viewOffset;                        // eye offset from the origin (view, sounds, traces)
    Vector3 kickAngles;                        // kick angles applied to the view
    Vector3 gunAngles;                         // how far the weapon in hand points away from the view
    std::shared_ptr<ModelCacheEntry> gunModel; // model-cache entry of the weapon view model, none when the index is 0
    int32_t gunFrame = 0;                      // frame of the weapon view model
    Color blend = {0, 0, 0, 0};                // full-screen blend colour: red, green, blue, alpha
    float fov = 0;                             // field of view in degrees
    std::array<int32_t, 32> stats{};           // HUD status values by index
    ModelSlots gunParts;                       // extra models drawn with the weapon view model
    int32_t strikeCount = 0;                   // strike counter of the strike weapons 41 and 42

    void Reset();
};

// What the player carries from level to level.
struct PlayerPersistent {
    // weapon hand: 0 keeps the muzzle offsets, 1 mirrors their sideways part, 2 centres them; at 2 the HUD also
    // shows the weapon icon
    int32_t handedness = 0;
    float health = 0;                     // health carried across levels
    float maxHealth = 0;                  // maximum health carried across levels
    int32_t carriedValue = 0;             // a value carried across levels and saves; no rule reads it
    int32_t selectedItem = 0;             // item index of the selected usable item, -1 = none
    std::array<int32_t, 256> inventory{}; // count carried of each item, by item index
    int32_t ammoLimit1 = 0;               // largest inventory count of each of the ammunition items 2 and 3
    int32_t ammoLimit2 = 0;               // the same for ammunition item 7
    int32_t ammoLimit3 = 0;               // the same for ammunition item 6
    int32_t ammoLimit4 = 0;               // the same for ammunition item 5
    int32_t ammoLimit5 = 0;               // the same for ammunition item 4
    int32_t ammoLimit6 = 0;               // the same for ammunition item 1
    const ItemDef* weapon = nullptr;      // current weapon item, none = empty hands
    const ItemDef* lastWeapon = nullptr;  // the weapon held before the current one
    // weapon put away by the holster command; drawn again by the next attack
    const ItemDef* holsteredWeapon = nullptr;
    const ItemDef* newWeapon = nullptr; // weapon asked for; the weapon change moves it into weapon
    // the weapon held when the player left the last level; given back as the new weapon when the player is placed on
    // the next one
    const ItemDef* exitWeapon = nullptr;
    // the money shown on the HUD: money pickups add their amount, hiring a character costs its price, story scripts
    // add or take
    int32_t money = 0;
    int32_t panelKey = 0;               // the id the item panel was last built for
    int32_t panelChanged = 0;           // 1 when that id changed while the panel was open, 0 when the panel opens
    std::array<int32_t, 10> magazine{}; // rounds loaded, by ammunition type
    int32_t storyFlags = 0;             // story flag bits
    int32_t followerCount = 0;          // number of characters following the player

    // Largest count of ammunition of kind 1 to 6.
    int32_t& AmmoLimit(int32_t kind);

    void Reset();
};

// The part of the entity record that only the player fills; see Entity::Client.
struct PlayerClient {
    PlayerViewState viewState;   // the view state
    PlayerPersistent persistent; // the part kept across levels
    // copy of the move state taken just before the last command was run; the world renderer reads its origin
    PlayerMoveState prevMoveState;
    bool showStatusPanel = false; // status panel open; toggled by a player command
    bool showItemPanel = false;   // item panel open
    int32_t ammoIndex = 0;        // item index of the current weapon's ammunition item, 0 = none
    int32_t buttons = 0;          // buttons of the command being run: 0x1 attack, 0x4 use
    int32_t oldButtons = 0;       // buttons of the previous command
    // buttons pressed since they were last handled (new presses are added in, handlers clear bits)
    int32_t latchedButtons = 0;
    // the weapon think already ran in this frame because an attack press ran it early; the player's next begin-frame
    // work clears the flag instead of running the think
    bool weaponThinkDone = false;
    float nextWeaponThink = 0;    // level time of the next weapon think
    int32_t damageProtected = 0;  // damage stopped by invulnerability in this frame
    int32_t damageBlood = 0;      // health damage taken in this frame
    int32_t damageAffliction = 0; // four times the affliction damage taken in this frame
    int32_t damageKnockback = 0;  // knockback received in this frame
    Vector3 damageFrom;           // point the damage of this frame came from
    float deathYaw = 0;           // yaw the dead player's view faces (toward the attacker)
    int32_t weaponState = 0;      // state of the weapon frame machine
    Vector3 kickAngles;           // view kick angles from the weapon
    Vector3 kickOrigin;           // view kick offset from the weapon
    float weaponKickTime = 0;     // level time until which the weapon kick shows
    float damageRoll = 0;         // view roll kick from damage
    float damagePitch = 0;        // view pitch kick from damage
    float damageKickTime = 0;     // level time the damage kick ends
    float fallTime = 0;           // level time the landing dip of the view ends
    float fallValue = 0;          // depth of the landing dip
    float damageAlpha = 0;        // alpha of the damage flash
    float bonusAlpha = 0;         // alpha of the pickup flash
    Vector3 damageBlend;          // colour of the damage flash
    // look angles kept by the input step (pitch held within -89..89); the aim of the weapons and of thrown objects
    Vector3 lookAngles;
    float bobTime = 0;         // time of the view-bob cycle
    Vector3 oldVelocity;       // velocity of the previous frame
    float nextDrownTime = 0;   // level time of the next drowning damage
    int32_t oldWaterLevel = 0; // water level of the previous frame (0..3)
    int32_t animEnd = 0;       // model frame the current body animation runs to
    // priority of the current body animation: the animation choice sets 0 to 3, death sets 6; at 5 the frames run
    // downward
    int32_t animPriority = 0;
    bool animDucked = false; // animation was chosen while crouched
    // forward/backward move class the animation was chosen for (-1, 0, 1; doubled above 200 units per second)
    int32_t animForward = 0;
    bool animReverse = false;   // the animation's frames run downward
    int32_t animSideways = 0;   // sideways move class the animation was chosen for
    float animStepHeight = 0;   // height used by the stair-climbing animation
    int32_t animWeaponPose = 0; // weapon pose the animation was chosen for (1, 2, or 3 while firing)
    float messageTime = 0;      // level time until which a notice stays on the HUD
    float speechTime = 0;       // level time until which a spoken line stays on the HUD
    // level time until which a second timed HUD display stays; set when the player talks to characters and by story
    // lines
    float talkTime = 0;
    float respawnTime = 0; // level time after which a dead player may restart
    // the player's spotlight is switched on; a player command toggles it, switching it on only while inventory item
    // 20 is carried; the entity effects draw the spotlight while the player is alive
    bool spotlightOn = false;
    bool lastShotNoisy = false;   // fired a gun that alerts characters in this step
    float lastNoisyShotTime = 0;  // level time of the end of the last such step; characters look less often
    bool reloadRequested = false; // a magazine reload was requested
    // when non-zero, the HUD status update blanks the weapon-icon status value on alternate stretches of frames
    int32_t helpBlink = 0;
    float legArmourA = 0;     // durability of armour item 12
    float legArmourB = 0;     // durability of armour item 13
    float torsoArmourA = 0;   // durability of armour item 10
    float torsoArmourB = 0;   // durability of armour item 11
    float headArmourA = 0;    // durability of armour item 8
    float headArmourB = 0;    // durability of armour item 9
    bool inSequence = false;  // the player is held by a scripted sequence (input and HUD off)
    EntityRef sequenceEntity; // the scripted sequence entity that holds the player

    void ResetForLevel();

    // Durability of a piece of armour. The inventory's count of the item is always that, rounded up.
    float GetArmour(int32_t item) const { return this->*ArmourFields[item - FirstArmourItem]; }
    void SetArmour(int32_t item, float value);
    void RemoveArmour();
    int32_t HeadArmourTotal() const {
        return persistent.inventory[ItemIndex::LeatherCap] + persistent.inventory[ItemIndex::SteelHelmet];
    }
    int32_t TorsoArmourTotal() const {
        return persistent.inventory[ItemIndex::PaddedVest] + persistent.inventory[ItemIndex::SteelVest];
    }
    int32_t LegArmourTotal() const {
        return persistent.inventory[ItemIndex::PaddedGreaves] + persistent.inventory[ItemIndex::SteelGreaves];
    }

private:
    static constexpr int32_t FirstArmourItem = ItemIndex::LeatherCap;
    static float PlayerClient::*const ArmourFields[6];
};
