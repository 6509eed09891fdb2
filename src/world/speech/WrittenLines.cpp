/*
 * Turns a spoken line into the subtitle the player reads. WriteOut takes the line's text key,
 * swaps it for the chapter's own entry where there is one, and on a repeat picks among alternative
 * wordings. It then sends the key, not the words themselves, to the HUD along with a name and a
 * colour. lastRead, which remembers by key when a text was shown, ties the calls together.
 */
#include "engine/Localization.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "foundation/RandomNumbers.h"
#include "world/CharacterRelations.h"
#include "world/speech/VoiceCategories.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>
#include <fmt/format.h>

// What the player reads of what is said: who says it, and in which words.

using namespace Saying;

namespace {

// The chapter whose enemies are about in this level.
int32_t ChapterOfEnemies() {
    // Zero means that the level names no other chapter, so its own counts.
    return Level().enemiesOf != 0 ? Level().enemiesOf : Level().chapter;
}

// Of a text that can also be put otherwise, "pain_9", "pain_9_or1" and so on, the wording that was read longest ago.
std::string ChooseWording(const std::string& text, const std::map<std::string, float>& lastRead) {
    // The plain key comes first, so the list's size is also the number of the next wording: size 1
    // asks for "pain_9_or1", size 2 for "pain_9_or2". The search ends at the first number without
    // an entry, so the numbers must have no gaps.
    std::vector<std::string> wordings{text};
    const auto next = [&] { return fmt::format("{}_or{}", text, wordings.size()); };
    while (engine::Localization::GetTable("VoiceLineTexts")->GetEntry(next()))
        wordings.push_back(next());
    if (wordings.size() == 1) return text;
    // Wordings never read count as read at 0, and min_element takes the first of equals. Without
    // the random turn, ties would go to the lowest number.
    std::ranges::rotate(wordings, wordings.begin() + PictureRandom().RandomInt(static_cast<int>(wordings.size())));
    return *std::ranges::min_element(wordings, {}, [&](const std::string& wording) {
        const auto read = lastRead.find(wording);
        return read == lastRead.end() ? 0 : read->second;
    });
}

// Each chapter's enemies have some words of their own, and so have its people when they greet somebody.
std::string TextOf(const Character& speaker, const VoiceCategory& category, int32_t line) {
    const std::string text = category.TextKey(line);
    const bool isEnemy = speaker.side > Side::Player;
    if (!isEnemy && category.id != Greeting) return text;
    return VoiceLineBank::TextInChapter("VoiceLineTexts", text, isEnemy ? ChapterOfEnemies() : Level().chapter);
}

// The first rule that fits wins, so an enemy who speaks to the player still gets the enemy's
// colour. The dead are judged by their killer instead of their enemy. Without a match the colour
// stays unset.
std::optional<Colour> ColourOf(const Character& speaker, const Character* listener) {
    if (speaker.isPlayer) return SpeakerColour::Player;
    const Character* enemy = speaker.IsAlive() ? speaker.enemy : speaker.death.killer;
    if (enemy && enemy->isPlayer && !IsHarmless(speaker)) return SpeakerColour::Enemy;
    if ((listener && listener->isPlayer) || Follows(speaker, *Player())) return SpeakerColour::Friend;
    return std::nullopt;
}

} // namespace

std::string_view VoiceLineBank::NameOf(const Character& speaker) {
    struct Nameless {
        std::string_view enemy, other;
    };
    constexpr Nameless chapters[] = {{"Watchman", "Local"},  {"Robber", "Monk"},          {"Guard", "Worker"},
                                     {"Raider", "Villager"}, {"Soldier", "Templekeeper"}, {"Soldier", "Prisoner"}};
    if (speaker.isPlayer) return CharacterNames::DisplayName(Person::Traveller);
    if (speaker.voice.set == VoiceSet::None) return "Beast";
    const bool isEnemy = speaker.side > Side::Player;
    const int32_t chapter = isEnemy ? ChapterOfEnemies() : Level().chapter;
    // The table has six entries for chapters 1 to 6. Outside that range the given name has to do,
    // which also keeps the index below within bounds.
    if (speaker.person != Person::Stranger || chapter < 1 || chapter > std::ssize(chapters)) return speaker.givenName;
    if (!isEnemy) return chapter == 1 && Level().isInn ? "Guest" : chapters[chapter - 1].other;
    return chapter == 1 && speaker.side == Side::Court ? "Tanner" : chapters[chapter - 1].enemy;
}

std::string VoiceLineBank::TextInChapter(const std::string& table, const std::string& line, int32_t chapter) {
    const std::string own = fmt::format("{}_chapter{}", line, chapter);
    return engine::Localization::GetTable(table)->GetEntry(own) ? own : line;
}

void VoiceLineBank::WriteOut(const Character& speaker, const Character* listener, const VoiceCategory& category,
                             int32_t line) {
    const std::string usual = TextOf(speaker, category, line);
    // A text's first showing uses the usual wording; alternatives come into play once that has
    // been read.
    const std::string text = lastRead.contains(usual) ? ChooseWording(usual, lastRead) : usual;
    lastRead[text] = Level().levelTime;
    ShowInHud(News::Subtitle{.speaker = std::string(NameOf(speaker)),
                             .table = "VoiceLineTexts",
                             .text = text,
                             .colour = ColourOf(speaker, listener)});
}
