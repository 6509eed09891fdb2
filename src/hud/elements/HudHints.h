#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

enum class PlayerAction : int32_t;

namespace engine {
class Painter;
}

// What a level tells the player where it is of use: in a corner, where nobody aims, one text after the other. Each
// stays until it can have been read.
class HudHints {
public:
    void Show(std::string_view key);
    // He reads it elsewhere, but for its reminder to save the game, which comes once, as soon as nobody fights.
    void ShowElsewhere(std::string_view key);
    // It has come back, and also says what is told later.
    bool TellsAll(std::string_view key) const;
    // Once, to whoever may need it for the first time.
    void Teach(std::string_view key);
    // What it asked for has been done.
    void End(std::string_view key);
    void Clear() {
        lines.clear();
        mustRemind = false;
    }
    // Their time passes only while they can be seen. Nobody is reminded to save a game that is in danger.
    void Update(bool areSeen, bool isInFight, bool isInDanger = false);
    void Draw(engine::Painter& painter, float top) const;

    struct Line {
        std::string key;
        float age = 0, end = 0; // seconds
        bool tellsAll = true;   // also how to mend it
        bool isUrgent = false;  // of use at this moment
    };
    const std::vector<Line>& Lines() const { return lines; }

private:
    struct Lesson {
        std::string key;
        PlayerAction action; // whoever does this needs the text no longer
    };

    void Remember(std::string_view key);
    void EndSoon(Line& line);

    std::vector<Line> lines;          // what is urgent, and then the oldest first
    std::vector<Lesson> lessons;      // told, and not followed yet
    std::vector<std::string> learned; // keys of lessons that were followed
    std::vector<std::string> told;    // keys of all that was ever shown, twice if it came back
    bool mustRemind = false, hasTimeToSave = true;
};

// A hint's text with the controls of the device in use, with or without its reminder to save and what is told later.
std::string HintText(std::string_view key, bool reminds = true, bool tellsAll = true);
