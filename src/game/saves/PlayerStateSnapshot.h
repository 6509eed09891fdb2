#pragma once

#include "foundation/Vector.h"
#include "story/objectives/ObjectiveTracker.h"

#include <array>
#include <cstdint>

class PlayerEntity;

// The player as a save holds him, in the order of the file.
struct PlayerStateSnapshot {
    PlayerStateSnapshot() = default;
    explicit PlayerStateSnapshot(const PlayerEntity& player);

    float carriedHealth = 0;              // health
    float carriedMaxHealth = 0;           // maxHealth
    int32_t carriedValue = 0;             // carriedValue
    int32_t selectedItem = 0;             // selectedItem
    std::array<int32_t, 256> inventory{}; // inventory
    int32_t persistentValue1 = 0;         // ammoLimit1
    int32_t persistentValue2 = 0;         // ammoLimit2
    int32_t persistentValue3 = 0;         // ammoLimit3
    int32_t persistentValue4 = 0;         // ammoLimit4
    int32_t persistentValue5 = 0;         // ammoLimit5
    int32_t persistentValue6 = 0;         // ammoLimit6
    int32_t currentWeaponIndex = 0;
    int32_t previousWeaponIndex = 0;
    int32_t holsteredWeaponIndex = 0;
    int32_t pendingWeaponIndex = 0;
    int32_t money = 0;        // money
    int32_t panelKey = 0;     // panelKey
    int32_t panelChanged = 0; // panelChanged
    int32_t storyFlags = 0;
    std::array<int32_t, 10> magazine{}; // magazine
    int32_t reservedA = 0;              // always 0
    int32_t carriedStoryFlags = 0;      // storyFlags
    int32_t worldFlags = 0;
    int32_t stateFlags = 0;
    int32_t contentMask = 0;
    int32_t liquidKind = 0;
    int32_t renderFlags = 0;
    int32_t reservedB = 0;     // always 0
    int32_t followerCount = 0; // followerCount
    int32_t reservedC = 0;     // always 0
    int32_t damageMode = 0;
    int32_t moveKind = 0;
    int32_t collisionKind = 0;
    float health = 0;
    float maxHealth = 0;
    float shotNoiseUntil = 0;
    int32_t deathState = 0;
    Vector3 position;
    Vector3 lookAngles; // lookAngles
    Vector3 velocity;
    Vector3 angularVelocity;
    Vector3 viewOffset;
    Vector3 kickAngles;        // kickAngles
    Vector3 viewAngles;        // viewAngles
    float messageTime = 0;     // messageTime
    float speechTime = 0;      // speechTime
    float talkTime = 0;        // talkTime
    float nextWeaponThink = 0; // nextWeaponThink
    int32_t helpBlink = 0;     // helpBlink
    int32_t liquidLevel = 0;
    uint8_t inSequence = 0; // inSequence
    int32_t zoneSlot = -1;
    int32_t zoneTeam = 0;
    float zoneTime = 0;
    ObjectiveMasks objectives;
    int32_t storyExchangeKind = 0; // storyExchangeKind
    int32_t storyPartnerSlot = -1; // storyPartner
    float storyPartnerTime = 0;    // storyPartnerTime
    int32_t strikeCount = 0;       // strikeCount
};
