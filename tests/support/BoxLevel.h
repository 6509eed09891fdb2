#pragma once

#include "assets/map/MapData.h"
#include "mapcompiler/MapCompiler.h"
#include "support/TestGame.h"

#include <functional>
#include <memory>

class Character;
class Entity;

// The whole game on a level that is compiled from a few boxes. Without any there is a room from (-512, -512, 0) to
// (512, 512, 512) and nothing in it but the player, who isn't linked.
class BoxLevel : public TestGame {
public:
    explicit BoxLevel(const MapSource& source = Room(), MapShape shape = MapShape::Open);
    ~BoxLevel();

    static MapSource Room();

    // Takes the next free slot and is linked.
    Entity& Add(std::unique_ptr<Entity> entity);
    // A box of 32 by 32 by 56 units whose lower side lies 24 below the position, as characters have it.
    Entity& AddBox(Vector3 position);
    // Somebody in such a box.
    Character& AddCharacter(Vector3 position);
    // An entity made of brush model `number`: the brushes of the n-th entity of the source that has any.
    Entity& AddBrushModel(int number, Vector3 position, std::unique_ptr<Entity> entity = nullptr);

    // The next one of the kind behind another.
    static Entity* Find(int32_t kind, const Entity* behind = nullptr);
    static Character* FindCharacter(int32_t kind, const Entity* behind = nullptr);

    // At the beginning of his game, with this weapon in his hand. The characters take notice of him.
    PlayerEntity& PlacePlayer(Vector3 place, int32_t weapon = 0);

    static void RunSteps(int count);
    static void RunSeconds(float seconds);
    // The same with the player at play: after each of his commands the characters look round.
    static void Play(float seconds);
    // Not longer than that. Whether it has happened.
    static bool PlayUntil(float seconds, const std::function<bool()>& happened);

    MapData map;
};
