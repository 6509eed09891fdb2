#include "engine/Localization.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "foundation/RandomNumbers.h"
#include "world/CharacterRelations.h"
#include "world/speech/LastChapterVoices.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceCategories.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>
#include <fmt/format.h>

// What the player reads of what is said: who says it, and in which words.

using namespace Saying;

namespace {

// The chapter whose enemies are about in this level.
int32_t ChapterOfEnemies() {
    return Level().enemiesOf != 0 ? Level().enemiesOf : Level().chapter;
}

// Of a text that can also be put otherwise, "pain_9", "pain_9_or1" and so on, the wording that was read longest ago.
std::string ChooseWording(const std::string& text, const std::map<std::string, float>& readUntil) {
    std::vector<std::string> wordings{text};
    const auto next = [&] { return fmt::format("{}_or{}", text, wordings.size()); };
    while (engine::Localization::GetTable("VoiceLineTexts")->GetEntry(next()))
        wordings.push_back(next());
    if (wordings.size() == 1) return text;
    std::ranges::rotate(wordings, wordings.begin() + PictureRandom().RandomInt(static_cast<int>(wordings.size())));
    return *std::ranges::min_element(wordings, {}, [&](const std::string& wording) {
        const auto read = readUntil.find(wording);
        return read == readUntil.end() ? 0 : read->second;
    });
}

// Each chapter's enemies have some words of their own, and so have its people when they greet somebody.
std::string TextOf(const Character& speaker, const VoiceCategory& category, int32_t line) {
    const std::string text = category.TextKey(line);
    const bool isEnemy = speaker.side > Side::Player;
    if (!isEnemy && category.id != Greeting) return text;
    return VoiceLineBank::TextInChapter("VoiceLineTexts", text, isEnemy ? ChapterOfEnemies() : Level().chapter);
}

// What anybody shouts in any fight.
bool IsShout(const VoiceCategory& category, int32_t line) {
    constexpr int32_t shouts[] = {Attack,      Strike,      Pain,      CompanionFights,
                                  RoughAttack, RoughStrike, RoughPain, RoughLastWarning};
    const auto is = [&](int32_t usual) { return StandsFor(category.id, usual); };
    const Lines& help = Occasion::CallForHelp.plain;
    return std::ranges::any_of(shouts, is) || (is(help.category) && line == help.first);
}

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
    if (speaker.person != Person::Stranger || chapter < 1 || chapter > std::ssize(chapters)) return speaker.givenName;
    if (!speaker.CommonName().empty()) return speaker.CommonName();
    if (!isEnemy) return chapter == 1 && Level().isInn ? "Guest" : chapters[chapter - 1].other;
    return chapter == 1 && speaker.side == Side::Court ? "Tanner" : chapters[chapter - 1].enemy;
}

std::string VoiceLineBank::TextInChapter(const std::string& table, const std::string& line, int32_t chapter) {
    const std::string own = fmt::format("{}_chapter{}", line, chapter);
    return engine::Localization::GetTable(table)->GetEntry(own) ? own : line;
}

// Of men without a name who call all at once the player reads one, besides whom he talks with; of what they shout in a
// fight only something now and then, and nothing that he still remembers.
void VoiceLineBank::WriteOut(const Character& speaker, const Character* listener, const VoiceCategory& category,
                             int32_t line) {
    constexpr float atOnce = 1, remembered = 150, betweenShouts = 5;
    const float now = Level().levelTime;
    const std::string usual = TextOf(speaker, category, line), name(NameOf(speaker));
    const bool isAnswer = Player()->dialogue.partner == &speaker && !speaker.enemy;
    const bool isNameless = speaker.person == Person::Stranger && !speaker.isPlayer, isShout = IsShout(category, line);
    const bool isNews = !isShout && !unwrittenUntil.contains(usual); // what he has to say comes before its variations
    const std::string text = isNews ? usual : ChooseWording(usual, unwrittenUntil);
    if (now < unwrittenUntil[text] || (now < unwrittenUntil[name] && !isAnswer)) return;
    if (isShout && isNameless && now < shoutsUnwrittenUntil) return;
    unwrittenUntil[text] = isShout ? now + remembered : now; // of two wordings the other one comes next
    if (isShout && isNameless) shoutsUnwrittenUntil = now + betweenShouts;
    if (isNameless) unwrittenUntil[name] = now + atOnce;
    ShowInHud(News::Subtitle{
        .speaker = name, .table = "VoiceLineTexts", .text = text, .colour = ColourOf(speaker, listener)});
}
