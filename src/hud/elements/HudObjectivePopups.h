#pragma once

#include "foundation/Vector.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Painter;
}

// What the player has to do, in a corner of the screen: the level's next step, and below it whatever else somebody asks
// of him. What is done or has failed is struck out and goes.
class HudObjectivePopups {
public:
    enum class Outcome { Open, Completed, Failed };

    void ShowStarted(uint64_t objectiveBit, std::string_view entryKey);
    void ShowCompleted(uint64_t objectiveBit, bool succeeded);
    void Hide() { popups.clear(); }
    void Update(bool isSeen, bool isInFight);
    // Of the level's tasks the latest is the next step.
    static bool IsTask(std::string_view hint);
    static bool IsNextStep(std::string_view hint);
    void PointOutNextStep();
    void EndStep(std::string_view hint);
    void BeginLevel();
    // Answers where the lowest line ends.
    float Draw(engine::Painter& painter) const;

    struct Line {
        std::string text;
        Colour colour;
        float struckOut = 0; // a part of its width
    };
    std::vector<Line> Lines() const;

    struct Popup {
        uint64_t objectiveBit;
        std::string text;
        float age = 0; // seconds in which it was seen, later those since the outcome
        Outcome outcome = Outcome::Open;

        bool HasEnded() const { return outcome != Outcome::Open; }
    };
    const std::vector<Popup>& Popups() const { return popups; }

private:
    std::string nextStep; // the hint that asks for it
    bool isStepDone = false;
    float nextStepAge = 0; // seconds
    bool hasTimeToRead = true;
    std::vector<Popup> popups;
};
