#pragma once

#include "foundation/Vector.h"

#include <cstdint>
#include <optional>
#include <string_view>
#include <variant>

class Entity;
enum class SpeakerFace : int32_t;
enum class TalkSign : int32_t;

// What the player reads and sees of what happens, a type for each: `ShowInHud(News::ItemTaken{item})`.
namespace News {

struct Hint {
    std::string_view text;
    std::string_view lesson{};   // the control that it teaches, by its word in the text
    bool isBeforeDanger = false; // a good moment to save the game
};
struct Lesson {
    std::string_view text, lesson; // the same, at once, for whoever has never done it
};
struct HintOver {
    std::string_view text; // nobody needs it any longer
    bool isDone = false;   // what it asked for
};

struct Subtitle {
    std::string_view speaker;
    std::string_view table, text; // and its entry
    std::optional<Colour> colour; // of the name; none: he means somebody else
};
struct SubtitlesCut {}; // nothing said before is read any longer
// How somebody answers the player.
struct SpeakersFace {
    SpeakerFace face{};
    Entity* attacker = nullptr; // he, if he fights the player
};
struct PlayersWord {
    TalkSign sign{};
};

struct Hurt {
    int32_t points = 0;
    Entity* attacker = nullptr;
};
struct ItemTaken {
    int32_t item = 0;
};
struct KeepsakeFound {
    std::string_view name;
    int32_t count = 0; // of all that he has now
};
struct CompanionFell {
    std::string_view name;
};

struct ObjectiveStarted {
    uint64_t objective = 0;
    std::string_view text;
};
struct ObjectiveEnded {
    uint64_t objective = 0;
    bool isCompleted = false;
};
struct ObjectivesHidden {};
struct StoryStep {};

struct HudShown {
    bool isShown = false;
};
struct FilmBegun {
    bool canBeSkipped = false;
};
struct FilmEnded {};

} // namespace News

struct HudEvent
    : std::variant<News::Hint, News::Lesson, News::HintOver, News::Subtitle, News::SubtitlesCut, News::SpeakersFace,
                   News::PlayersWord, News::Hurt, News::ItemTaken, News::KeepsakeFound, News::CompanionFell,
                   News::ObjectiveStarted, News::ObjectiveEnded, News::ObjectivesHidden, News::StoryStep,
                   News::HudShown, News::FilmBegun, News::FilmEnded> {
    using variant::variant;
};

// The lesson for whoever is warned of, or fought over, the weapon in his hand.
inline constexpr News::Lesson WeaponLesson{"HINT_PUT_AWAY", "holster"};

// Names of those who speak.
namespace SpeakerColour {
inline constexpr Colour Player = Colour::Yellow;
inline constexpr Colour Friend = Lerp(Colour::Yellow, Colour::Red, 0.5f);
inline constexpr Colour Enemy{0.8f, 0, 0, 1};
} // namespace SpeakerColour
