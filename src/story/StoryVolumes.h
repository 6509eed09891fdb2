#pragma once

#include "entities/Entity.h"

// Brushes that nobody sees, and that move the story on when the player walks into them. Most do it once.
class StoryVolume : public Entity {
public:
    void ListSaved(SavedFields& saved) override;

protected:
    StoryVolume(int32_t kind, const MapKeys& keys);
};

// Places that the story remembers, each with a flag of its own. A story place may name another one.
class StoryFlagVolume : public StoryVolume {
public:
    // Its kinds.
    static constexpr int32_t RaiderPlace = 8, StoryPlace = 11, CoilPlace = 16, ValvePlace = 17, VisitVolume = 27;

    StoryFlagVolume(int32_t kind, const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;

private:
    int32_t flag = 0;
};

// Two machines that need a coil, as the player finds out here.
class MissingItemVolume : public StoryVolume {
public:
    static constexpr int32_t First = 9, Second = 10; // its kinds

    MissingItemVolume(int32_t kind, const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;
};

// While the foreman is there, his helpers lie in wait for the player.
class AmbushVolume : public StoryVolume {
public:
    static constexpr int32_t Kind = 13;

    AmbushVolume(const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;
};

// Touches or uses something else as well: what has the label "story_relay".
class FusePlace : public StoryVolume {
public:
    static constexpr int32_t Kind = 14;

    FusePlace(const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;
};

// Tells on which side of it the player is; its angle points to the front.
class SilentSide : public StoryVolume {
public:
    static constexpr int32_t Kind = 159;

    SilentSide(const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;

private:
    Vector3 front; // the way there
};

// Leaves the touch to the story of the chapter.
class FarewellVolume : public StoryVolume {
public:
    static constexpr int32_t Kind = 59;

    FarewellVolume(const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;
};
