#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

// Small animals that wander about and bite the player. Those that a spawner sent out carry its label; it sends another
// one when they die.
class SmallCreature : public Entity {
public:
    // Comes out of a spawner's place.
    void PlaceAtSpot(const Entity& spawner, Vector3 place);
    void Die(const Hit& hit) override;

    void ListSaved(SavedFields& saved) override;

protected:
    SmallCreature() = default;
    SmallCreature(const MapKeys& keys) : Entity(keys) {}
    void SetUp(int32_t kind, MoveKind movement, std::string_view modelName);

    // Along its heading, by chance. True when it got somewhere, also by falling.
    bool Walk(float distance);
    void TurnBy(int32_t degrees);
    // Turns aside from what is in the way.
    bool WalkPast(float distance, int32_t turn);
    bool TryBite();
    bool TakeBiteTurn();
    void BiteToucher(Entity& player);

    int32_t heading = 0; // whole degrees
    bool turnsLeft = false;
    int32_t stepsRun = 0, runLength = 1;
    bool isBiting = false;
    float nextBiteTime = 0;

    virtual int32_t SpawnerKind() const = 0;
    virtual void ShowDeath(Vector3 place) = 0;
};

// Stays under water.
class Fish : public SmallCreature {
public:
    static constexpr int32_t Kind = Kinds::Fish, Spawned = 259;

    Fish();
    Fish(const MapKeys& keys);
    void Think();
    void Touch(Entity* other, const Contact& contact) override;

private:
    void Init();
    void Drift();
    int32_t SpawnerKind() const override { return Kinds::FishSchool; }
    void ShowDeath(Vector3 place) override;
};

// In a classic game it bites; else the player just treads on it.
class Rat : public SmallCreature {
public:
    static constexpr int32_t Kind = Kinds::Rat, Spawned = 260;

    Rat();
    Rat(const MapKeys& keys);
    void Think();
    void Touch(Entity* other, const Contact& contact) override;

private:
    void Init();
    void PlayAttack();
    int32_t SpawnerKind() const override { return Kinds::RatHole; }
    void ShowDeath(Vector3 place) override;
};

// Rat holes and fish schools send out creatures of the two kinds, one every five seconds, from points with the label
// that they target. Those that walk never appear before the player's eyes.
class CreatureSpawner : public Entity {
public:
    CreatureSpawner(int32_t kind, const MapKeys& keys);
    void Think();

    int32_t remaining = 0; // how many more it may send out; below 0 there is no end to them

    void ListSaved(SavedFields& saved) override;

private:
    bool SendsRats() const { return kindId == Kinds::RatHole; }
    Entity* ChoosePoint() const;
};
