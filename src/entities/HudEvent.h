#pragma once

#include "foundation/Vector.h"

#include <cstdint>
#include <optional>
#include <string_view>

class Entity;

enum class HudEventKind {
    Hint,               // text: about the controls
    Lesson,             // text: the same, for whoever was never told
    HintObeyed,         // text: nobody needs this hint any longer
    Subtitle,           // speaker, table, text: the entry, colour: of the name
    SubtitlesCut,       // nothing said before is read any longer
    SpeechSign,         // number: how somebody answers the player, attacker: who speaks, if he fights him
    TalkSign,           // number: how the player speaks
    Hurt,               // attacker: who hurt the player, number: how much
    ItemTaken,          // number: the index of the item
    KeepsakeFound,      // text: what it is, number: how many there are now
    CompanionFell,      // speaker: his name
    ObjectiveStarted,   // objective, text: its entry
    ObjectiveCompleted, // objective
    ObjectiveFailed,    // objective
    ObjectivesHidden,
    StoryStep,
    Shown,           // number: whether the HUD is to be seen
    SkipPromptShown, // number: whether a film can be skipped
};

// Something that the HUD shows. Each kind reads only what matters to it.
struct HudEvent {
    HudEventKind kind = HudEventKind::Hint;
    std::string_view text = {}, table = {}, speaker = {};
    std::optional<Colour> colour = {};
    int32_t number = 0;
    uint64_t objective = 0;
    Entity* attacker = nullptr;
};

// The lesson for whoever is warned of, or fought over, the weapon in his hand.
inline constexpr std::string_view WeaponLesson = "HINT_PUT_AWAY";

// Names of those who speak.
namespace SpeakerColour {
inline constexpr Colour Player = Colour::Yellow;
inline constexpr Colour Friend = Lerp(Colour::Yellow, Colour::Red, 0.5f);
inline constexpr Colour Enemy{0.8f, 0, 0, 1};
} // namespace SpeakerColour
