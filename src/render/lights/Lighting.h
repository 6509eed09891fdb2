#pragma once

class Entity;

// The lights and light styles of one level.
struct LightStyleTable {};

// The light of the current level.
class Lighting {
public:
    void SetStyleTable(LightStyleTable* table) { styleTable = table; }
    LightStyleTable* GetStyleTable() const { return styleTable; }
    static void ClearTableLights(LightStyleTable& table);

    void Animate(float seconds);
    // Finds the lights that shine on the entity.
    void AssignEntityLights(Entity& entity);
    // Takes the entity off the lights that shine on it.
    void DetachEntityLights(Entity& entity);

private:
    LightStyleTable* styleTable = nullptr;
};
