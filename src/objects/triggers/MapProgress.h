#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

// Used by the living player, it takes him to the map that it names.
class MapExit : public Entity {
public:
    static constexpr int32_t Kind = Kinds::MapExit;

    MapExit(const MapKeys& keys);
    void Use(Entity* other, Entity* activator) override;
    const std::string& Destination() const { return destination; }

private:
    std::string destination; // a map
};

// Sets flags that later maps can wait for, until the player leaves the chapter.
class FlagSetter : public Entity {
public:
    static constexpr int32_t Kind = 166;

    FlagSetter(const MapKeys& keys);
    void Use(Entity* other, Entity* activator) override;
};

// Fires its targets once its flags have all been set.
class FlagWatcher : public Entity {
public:
    static constexpr int32_t Kind = 167;

    FlagWatcher(const MapKeys& keys);
    void Think();

    void ListSaved(SavedFields& saved) override;
};
