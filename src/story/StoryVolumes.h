#pragma once

#include "entities/Kinds.h"

// Brushes that nobody sees, and that move the story on when the player walks into them. Most do it once.
class StoryVolume : public Entity {
public:
    void ListSaved(SavedFields& saved) override;

protected:
    StoryVolume(int32_t kind, TouchId touch, const PairListMap& keys, SpawnKeyScratch& scratch);
};

// Kinds 8, 11, 16 and 17: each sets a flag of its own. Kind 11 another one when its count says so.
class StoryFlagVolume : public StoryVolume {
public:
    StoryFlagVolume(int32_t kind, const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);

private:
    int32_t flag = 0;
};

// Kinds 9 and 10: machines that need a coil, as the player finds out here.
class MissingItemVolume : public StoryVolume {
public:
    MissingItemVolume(int32_t kind, const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);
};

// While the foreman is there, his helpers lie in wait for the player.
class AmbushVolume : public StoryVolume {
public:
    static constexpr int32_t Kind = Kinds::AmbushVolume;

    AmbushVolume(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);
};

// Touches or uses something else as well: what has the label "story_relay".
class TouchRelay : public StoryVolume {
public:
    static constexpr int32_t Kind = Kinds::TouchRelay;

    TouchRelay(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other, const MapPlane* plane, const MapTexInfo* surface);
};

// Tells on which side of it the player is; its angle points to the front.
class SilentSide : public StoryVolume {
public:
    static constexpr int32_t Kind = Kinds::SilentSide;

    SilentSide(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);
};

// Kind 59: leaves the touch to the story of the chapter.
class StoryTouchVolume : public StoryVolume {
public:
    static constexpr int32_t Kind = Kinds::StoryTouchVolume;

    StoryTouchVolume(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);
};
