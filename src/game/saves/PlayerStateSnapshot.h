/*
 * Carries the player between the running game and a save: it is built from a PlayerEntity, and
 * GiveTo hands the values to one. SaveFormat.cpp maps the fields to the keys of the file. The
 * initial values here matter when loading, since a key that the file lacks leaves its field as it
 * was built.
 */
#pragma once

#include "entities/Character.h"
#include "foundation/Vector.h"
#include "story/objectives/ObjectiveTracker.h"

#include <array>
#include <cstdint>

class PlayerEntity;

// The player as a save holds him, in the order of the file.
struct PlayerStateSnapshot {
    PlayerStateSnapshot() = default;
    explicit PlayerStateSnapshot(const PlayerEntity& player);
    void GiveTo(PlayerEntity& player) const;

    int32_t selectedItem = 0;
    std::array<int32_t, 256> inventory{};
    std::array<int32_t, 6> ammunitionLimits{};
    int32_t currentWeaponIndex = 0;
    int32_t previousWeaponIndex = 0;
    int32_t holsteredWeaponIndex = 0;
    int32_t pendingWeaponIndex = 0;
    int32_t money = 0;
    int32_t storyFlags = 0;
    std::array<int32_t, 10> magazine{};
    // What the file has places for, but nobody needs.
    int32_t reserved = 0, reservedChoice = -1;
    float reservedTime = 0;
    int32_t worldFlags = 0;
    int32_t stateFlags = 0;
    int32_t contentMask = 0;
    int32_t liquidKind = 0;
    int32_t drawFlags = 0;
    int32_t damageMode = 0;
    int32_t moveKind = 0;
    int32_t collisionKind = 0;
    float health = 0;
    float maxHealth = 0;
    float shotNoiseUntil = 0;
    int32_t deathState = 0;
    Vector3 position;
    Vector3 lookAngles;
    Vector3 velocity;
    Vector3 angularVelocity;
    Vector3 viewOffset;
    Vector3 kickAngles;
    Vector3 viewAngles;
    float messageTime = 0;
    float talkTime = 0;
    float nextWeaponThink = 0;
    int32_t liquidLevel = 0;
    int32_t territorySlot = -1;
    int32_t territorySide = 0;
    float borderCrossedAt = 0;
    ObjectiveMasks objectives;
    int32_t answer = 0; // the player's last one
    int32_t askedBySlot = -1;
    float answerTime = 0;
    int32_t strikeCount = 0;
    // The reader takes numbers up to 2^64 - 1 here and refuses negative ones.
    uint64_t keepsakes = 0;  // found so far
    int32_t journalFlag = 0; // of the current line
    // A save without AirLeft loads with this supply and not with zero.
    float airLeft = Vitals::AirSupply;
};
