#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Painter;
}

// What the player has to do, in a corner of the screen. What is done or has failed is struck out and goes.
class HudObjectivePopups {
public:
    enum class Outcome { Open, Completed, Failed };

    void ShowStarted(uint64_t objectiveBit, std::string_view entryKey);
    void ShowCompleted(uint64_t objectiveBit, bool succeeded);
    void Hide() { popups.clear(); }
    // What is new stays so until it has been seen for a while.
    void Update(bool isSeen);
    // The latest of the level's tasks stands above them, in place of what the chapter is about.
    static bool IsNextStep(std::string_view hint);
    void PointOutNextStep();
    // The latest ones; the journal has them all. Answers where the lowest line ends.
    float Draw(engine::Painter& painter) const;

    struct Popup {
        uint64_t objectiveBit;
        std::string text;
        float startTime; // game time, later that of the outcome
        Outcome outcome = Outcome::Open;
    };
    const std::vector<Popup>& Popups() const { return popups; }

private:
    std::string nextStep;  // the hint that asks for it
    float nextStepAge = 0; // seconds
    std::vector<Popup> popups;
};
