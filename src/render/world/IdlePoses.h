#pragma once

#include "entities/IdlePose.h"
#include "foundation/Vector.h"

#include <cstdint>
#include <span>
#include <vector>

class Character;
class Entity;

// How a model's vertices move from one frame to another.
struct FrameBlend {
    int32_t from = 0, to = 0;
    float share = 0; // 1: all the way
};

// Has people stand about in their own ways: with folded arms, thumbs in the belt, the gun on the shoulder. Whoever
// warns the player raises a hand or his gun, who fights keeps his hands up when he takes a step, too. Only the picture
// shows it, in place of the frames that they play; from those it comes and into those it goes.
class IdlePoses {
public:
    // Who is busy shows the frames that he plays.
    enum class Manner : uint8_t { Busy, AtEase, Warning, Fighting };

    // Once for each frame, with those whom it shows.
    void Update(std::span<Entity* const> people, float now);
    // Before another map.
    void Forget() { standing.clear(); }

    // How much of his idle pose is seen, up to 1. His legs may walk meanwhile.
    struct Shares {
        float body = 0, legs = 0;
    };
    Shares SharesOf(const Character& person) const;
    FrameBlend FramesOf(const Character& person) const;

private:
    // By the slot of the entity.
    struct Standing {
        int32_t pose = -1;            // IdlePose::Index; -1: none yet
        Manner manner = Manner::Busy; // that it belongs to
        float keptUntil = 0;
        Shares shares;
        IdlePose::Frame frame = IdlePose::Still; // that he moves to
        float moved = 0;                         // and how far, up to 1
        float seenAt = -1000;
        Vector3 place;
    };

    void Update(const Character& person);
    int32_t ChoosePose(const Character& person, Manner manner) const;
    bool IsShownNear(int32_t pose, const Character& person) const;

    std::vector<Standing> standing;
    float lastUpdate = 0;
};
