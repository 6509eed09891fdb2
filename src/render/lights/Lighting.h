#pragma once

#include "foundation/Vector.h"

#include <cstdint>
#include <string_view>

class Entity;

// The lights and light styles of one level.
struct LightStyleTable {};

// The light of the current level.
class Lighting {
public:
    void SetStyleTable(LightStyleTable* table) { styleTable = table; }
    LightStyleTable* GetStyleTable() const { return styleTable; }
    static void ClearTableLights(LightStyleTable& table);

    // What a switched light puts into its style, a brightness in letters: a is dark, m is normal.
    static constexpr std::string_view OnPattern = "m";
    static constexpr std::string_view OffPattern = "a";
    // Styles 32 to 62 are the level's own.
    void SetStyleFromConfig(int32_t style, std::string_view pattern);
    // A light that the map placed.
    void RegisterLightEntity(Entity& entity);

    void Animate(float seconds);
    // Finds the lights that shine on the entity.
    void AssignEntityLights(Entity& entity);
    // Takes the entity off the lights that shine on it.
    void DetachEntityLights(Entity& entity);
    // A piece begins with the light of what it came off.
    void CopyState(const Entity& from, Entity& to, Vector3 position);

private:
    LightStyleTable* styleTable = nullptr;
};
