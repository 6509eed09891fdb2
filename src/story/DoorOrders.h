#pragma once

#include <cstdint>
#include <span>
#include <string_view>

class Character;
class Entity;

// Companions whom the player sends to a locked door.
struct DoorOpener {
    int32_t person;
    bool hidesWeapons;
};
void SendToDoor(const Entity& pointedAt, std::string_view label, std::span<const DoorOpener> openers);
// He stands where the door's target is.
bool HasArrived(const Character& character);
// One without a key; from then on the door opens by hand.
void OpenLock(Entity& door);
void UseByLabel(std::string_view label, Entity& user);
