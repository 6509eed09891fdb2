#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

// Scenery that breaks and does nothing else.

// Furniture and sacks that fall into pieces a step after their death.
class ShatteringProp : public Entity {
public:
    ShatteringProp(int32_t kind, const MapKeys& keys);
    void Die(const Hit& hit) override;
    void Think();
};

// The same, but it also fires its targets. The spinning vane has a running animation.
class BurstingProp : public Entity {
public:
    BurstingProp(int32_t kind, const MapKeys& keys);
    void Die(const Hit& hit) override;
    void Think();
    void AnimationThink();

    void ListSaved(SavedFields& saved) override;
};

// Goes up in chunks and dust, and leaves the item that it holds.
class CrumblingProp : public Entity {
public:
    CrumblingProp(int32_t kind, const MapKeys& keys);
    void Die(const Hit& hit) override;
    void AnimationThink();

    void ListSaved(SavedFields& saved) override;
};

// Broken open with a tool in the hand it gives its item, shot to pieces it explodes and the item is lost.
class DisplayCase : public Entity {
public:
    static constexpr int32_t Kind = 69;

    DisplayCase(const MapKeys& keys);
    void Die(const Hit& hit) override;
    void SettleThink();
    void OpenedThink();
    void ExplodedThink();

    void ListSaved(SavedFields& saved) override;
    void Load(const SaveRecordGroup& group) override;

private:
    void ShowBroken();
    void LetGo();

    int32_t thinksLeft = 26; // once it is open
};

// Its animation never ends. Destroyed, it leaves its remains.
class Oven : public Entity {
public:
    static constexpr int32_t Kind = Kinds::Oven;

    Oven(const MapKeys& keys);
    void Die(const Hit& hit) override;
    void Think();

    void ListSaved(SavedFields& saved) override;
};
