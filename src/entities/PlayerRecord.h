#pragma once

#include "entities/EntityRef.h"
#include "entities/ModelSlot.h"
#include "entities/PlayerMoveState.h"
#include "foundation/Vector.h"

#include <array>
#include <cstdint>
#include <memory>

enum class TalkAnswer : int32_t;
enum class WeaponState : int32_t;
struct ItemDef;
struct ModelCacheEntry;

// How the player speaks, as the HUD shows it.
enum class TalkSign : int32_t { None, Friendly, Rude, Yes, No, Other };

// What the player sees, and from where.
struct PlayerViewState {
    PlayerMoveState moveState;
    Vector3 viewAngles;
    Vector3 viewOffset; // of the eye from the player's origin
    Vector3 kickAngles; // added to the view
    Vector3 heldAngles; // how far the weapon in hand points away from the view
    std::shared_ptr<ModelCacheEntry> heldModel;
    int32_t heldFrame = 0;
    Colour blend = {0, 0, 0, 0}; // over the whole screen
    Colour hurtBlend = blend;    // at its rim
    float fieldOfView = 90;      // degrees
    ModelSlots heldParts;        // further models of the weapon in hand
    int32_t strikeCount = 0;     // blows that struck a body
};

// What the player carries from level to level. Items stand by their index.
struct PlayerBelongings {
    int32_t selectedItem = 0;             // -1: none
    std::array<int32_t, 256> inventory{}; // how many of each item
    bool hasAmmunitionBelt = false;       // and room for more rounds
    const ItemDef* weapon = nullptr;      // none: empty hands
    const ItemDef* lastWeapon = nullptr;
    const ItemDef* holsteredWeapon = nullptr; // the next attack draws it again
    const ItemDef* requestedWeapon = nullptr; // asked for; comes up when the one in hand is down
    const ItemDef* exitWeapon = nullptr;      // in hand when he left the last level; the next one gives it back
    int32_t money = 0;
    std::array<int32_t, 10> magazine{}; // rounds loaded, by ItemDef::magazineSlot

    bool Has(int32_t item) const { return inventory[item] != 0; }
    // Whoever has put his weapon away keeps his hands empty, but the new one comes up first.
    const ItemDef*& NextWeapon() { return holsteredWeapon ? holsteredWeapon : requestedWeapon; }
};

// What the player has last answered, and to whom.
struct PlayerAnswer {
    EntityRef askedBy;
    float time = 0; // when he was heard
    TalkAnswer answer{};
};

// How the weapon in his hand shoves the view.
struct WeaponKick {
    Vector3 angles, origin;
    float until = 0;
};

// What has hit him in this step.
struct HitsTaken {
    int32_t stopped = 0; // by armour and invulnerability
    int32_t blood = 0;
    int32_t fire = 0; // four times what it took
    int32_t knockback = 0;
    Vector3 from;
};

// What he has taken last.
struct TakenItem {
    int32_t index = 0;
    float shownUntil = 0;
};

// What he has said last.
struct SaidWord {
    TalkSign sign = TalkSign::None;
    float shownUntil = 0;
};

// What other rooms ask of the player alone. Times are those of the level.
struct PlayerRecord {
    PlayerViewState viewState;
    PlayerBelongings carried;
    PlayerMoveState prevMoveState; // before the last command: the picture slides from there

    // --- Buttons: UserButton
    int32_t buttons = 0;
    int32_t latchedButtons = 0; // pressed since somebody last asked
    float triggerMemory = 0;    // how much longer a press of the trigger waits for the weapon

    // --- The weapon in hand
    WeaponState weaponState{};
    bool weaponThinkDone = false; // a press of the trigger ran the think early, and the next step leaves it out
    float nextWeaponThink = 0;
    bool reloadRequested = false;
    bool lastShotNoisy = false;   // fired a gun that alerts characters in this step
    float lastNoisyShotTime = -1; // end of the last such step, -1: never; characters look less often

    HitsTaken hits;

    Vector3 lookAngles; // where the player's input looks, and weapons aim
    WeaponKick weaponKick;
    float bonusAlpha = 0; // of the flash after a pickup
    Vector3 oldVelocity;  // in the step before

    TakenItem taken;
    SaidWord said;

    float respawnTime = 0; // from when on a dead player may restart
    bool lampIsOn = false; // his lamp

    std::array<float, 6> armour{}; // how long each piece lasts, in the order of their items

    PlayerAnswer lastAnswer;
    EntityRef film; // that he sees

    // What he has just said, TalkSign::None when it was some time ago.
    TalkSign WordAt(float now) const { return now <= said.shownUntil ? said.sign : TalkSign::None; }

    // Durability of a piece of armour. The inventory's count of the item is always that, rounded up.
    float GetArmour(int32_t item) const;
    void SetArmour(int32_t item, float value);
    void RemoveArmour();
    int32_t HeadArmourTotal() const;
    int32_t TorsoArmourTotal() const;
    int32_t LegArmourTotal() const;
};

// The player sees a film of the level: no input, no HUD.
bool IsFilmRunning();
