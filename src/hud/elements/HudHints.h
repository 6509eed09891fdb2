#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

enum class PlayerAction : int32_t;

namespace engine {
class Painter;
}

// What a level tells the player where it is of use: in a corner, where nobody aims, one text after the other. Each
// stays until it can have been read. A lesson teaches a control: whoever has used it never reads it again.
class HudHints {
public:
    void Show(std::string_view key, std::string_view lesson = {});
    // He reads it elsewhere.
    void Remember(std::string_view key);
    bool WasTold(std::string_view key) const;
    // It has come back, and also says what is told later.
    bool TellsAll(std::string_view key) const;
    // As soon as nobody fights.
    void RemindToSave();
    // To whoever may need it, until he has followed it once.
    void Teach(std::string_view key, std::string_view lesson);
    // All that speak of a control, by its word: nobody can follow them now.
    void Withdraw(std::string_view control);
    // Nobody needs it any longer.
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
        std::optional<PlayerAction> lesson;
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

    void EndSoon(Line& line);
    void NoteWhatIsLearned();

    std::vector<Line> lines;          // what is urgent, and then the oldest first
    std::vector<Lesson> lessons;      // told, and not followed yet
    std::vector<std::string> learned; // keys of lessons that were followed
    std::vector<std::string> told;    // keys of all that was ever shown, twice if it came back
    bool mustRemind = false;
};
