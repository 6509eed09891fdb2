#pragma once

#include <array>
#include <memory>
#include <string_view>

class Character;
class Entity;
class PlayerEntity;
struct CompanionRecord;

// How the player and those who follow him leave one level and enter the next.

// Takes the player out of the level, and at most two companions if he has company.
std::array<Character*, 2> LeaveLevel(PlayerEntity& player, bool withCompanions);
// An empty label: the map's own start.
void EnterLevel(std::string_view spawnLabel, PlayerEntity& player, std::array<std::unique_ptr<Entity>, 2> companions);
// A character kind that can travel, made anew; none for others.
std::unique_ptr<Entity> MakeCompanion(const CompanionRecord& record);
