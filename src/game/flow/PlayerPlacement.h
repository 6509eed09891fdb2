#pragma once

#include "entities/CompanionRecord.h"

#include <memory>
#include <string_view>

class Character;
class Entity;
class PlayerEntity;

// How the player and those who follow him leave one level and enter the next.

// Takes the player out of the level, and at most two companions if he has company. The caller frees those.
Party<Character*> LeaveLevel(PlayerEntity& player, bool withCompanions);
// An empty label: the map's own start.
void EnterLevel(std::string_view spawnLabel, PlayerEntity& player, Party<std::unique_ptr<Entity>> companions);
// A character kind that can travel, made anew; none for others.
std::unique_ptr<Entity> MakeCompanion(const CompanionRecord& record);
