/*
 * Picks which recorded line a character speaks, plays it and keeps the time at which each was last
 * used. A request by category first goes through the last chapter's substitutions, then either
 * names one line or leaves the choice to ChooseLine, which prefers a fitting answer to what the
 * listener said last, then the line unused for longest. Speak is where both ways meet: it plays
 * the sound and leaves the line in the speaker's voice state, from which the next speaker's answer
 * is found. The time stamps are level times, so they have to be reset whenever that clock starts
 * anew.
 */
#include "world/speech/VoiceLineBank.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "foundation/Log.h"
#include "foundation/RandomNumbers.h"
#include "world/CharacterRelations.h"
#include "world/sound/SoundInstance.h"
#include "world/sound/SoundSystem.h"
#include "world/speech/LastChapterVoices.h"
#include "world/speech/Occasions.h"
#include "world/speech/PersonalVoices.h"
#include "world/speech/VoiceCategories.h"

#include <algorithm>
#include <ranges>

using namespace Saying;

namespace {

// Compared with a time stamp, not with an age: a line stamped no later than this counts as never
// said.
constexpr float JustNow = 0.1f;

// A model without slots has no head to lose, so it counts as having one.
bool HasHead(const Character& speaker) {
    return !speaker.model.slots || speaker.model.slots->at(BodySlot::Head).IsWhole();
}

bool MaySpeak(const Character& speaker) {
    return !VoiceLineBank::IsSpeaking(speaker) && !speaker.voice.isSilent && HasHead(speaker);
}

bool IsStrangerToPlayer(const Character& speaker, const Character* listener) {
    return listener && listener->isPlayer && speaker.side > Side::Player;
}

} // namespace

bool VoiceLineBank::IsSpeaking(const Character& speaker) {
    const auto& voice = speaker.sounds.voice;
    return voice && voice->GetPlaybackState() != SoundPlaybackState::Stopped;
}

// Each category gets one stamp per recording, not per line of text. TimeOf doesn't check its
// indices, so callers must keep the line below the category's Count().
VoiceLineBank::VoiceLineBank() : lastPlayed(Count) {
    for (const VoiceCategory& category : VoiceCategories())
        lastPlayed[category.id].resize(category.sounds.size());
}

// With a time above JustNow, every line counts as said at that moment, and ChooseAnswer no longer
// takes one at once for being new.
void VoiceLineBank::ResetTimers(float time) {
    for (auto& times : lastPlayed)
        std::ranges::fill(times, time);
    lastRead.clear();
    weaponTime = 0;
    cuePlayer.Reset();
}

float& VoiceLineBank::TimeOf(const VoiceCategory& category, int32_t line) {
    return lastPlayed[category.id][line];
}

// The latest stamp in the range, or 0 if the range lies past the category's end. A count of 0
// means one exact line and is read as 1.
float VoiceLineBank::GetLastPlayed(const Lines& lines) const {
    float last = 0;
    for (float time :
         lastPlayed[lines.category] | std::views::drop(lines.first) | std::views::take(std::max(lines.count, 1)))
        last = std::max(last, time);
    return last;
}

void VoiceLineBank::Say(Character& speaker, Character* listener, const Lines& lines) {
    if (!speaker.IsAlive()) return;
    if (lines.count == 0) SayThis(speaker, listener, lines);
    else SayOneOf(speaker, listener, lines);
}

void VoiceLineBank::Say(Character& speaker, Character* listener, const VoicedLines& occasion) {
    Say(speaker, listener, LinesOf(speaker, occasion));
}

// Goes past the check in Say that keeps the dead silent. A head is still needed, and a line still
// being spoken isn't interrupted.
void VoiceLineBank::SayDeathLine(Character& speaker, Character* listener, const Lines& lines) {
    SayOneOf(speaker, listener, lines);
}

void VoiceLineBank::SayOneOf(Character& speaker, Character* listener, const Lines& asked) {
    if (!MaySpeak(speaker)) return;
    const VoiceCategory* category = FindVoiceCategory(CategoryInLastChapter(speaker, asked.category));
    if (!category || asked.first >= category->Count()) return;
    Range range{*category, asked.first, std::clamp(asked.count, 1, category->Count() - asked.first), asked.category};
    int32_t line = ChooseLine(speaker, listener, range);
    Speak(speaker, listener, *category, line);
    // The category asked for is stamped too, so that GetLastPlayed notices the line under the
    // caller's own category. The substitute may have more lines, hence the check.
    if (category->id != asked.category && line < FindVoiceCategory(asked.category)->Count())
        TimeOf(*FindVoiceCategory(asked.category), line) = Level().levelTime;
    if (speaker.isPlayer || (listener && listener->isPlayer)) speaker.dialogue.partner = listener;
}

void VoiceLineBank::SayThis(Character& speaker, Character* listener, const Lines& asked) {
    if (!MaySpeak(speaker)) return;
    const VoiceCategory* category = FindVoiceCategory(CategoryInLastChapter(speaker, asked.category));
    if (!category) return;
    const int32_t line = asked.first;
    if (line >= category->Count()) return LogWarning("there is no voice line {} in category {}", line, category->id);
    Speak(speaker, listener, *category, line);
    TimeOf(*FindVoiceCategory(asked.category), line) = Level().levelTime;
}

static bool IsLastLineOf(const Character& speaker, const VoiceCategory& category, int32_t line) {
    return speaker.voice.lastLine.category == category.id && speaker.voice.lastLine.index == line;
}

// Starts at a random line and goes round the range once: first 4, count 3 and start 2 give 6, 4,
// 5. Only an older stamp replaces the best so far, so chance decides between equally old lines. If
// every line is ruled out, the one at the start is said anyway.
int32_t VoiceLineBank::ChooseLine(const Character& speaker, const Character* listener, const Range& range) {
    if (listener) {
        if (int32_t answer = ChooseAnswer(speaker, *listener, range); answer >= 0) return answer;
    }
    constexpr int32_t aboutBody = 4; // doesn't suit everybody
    bool suitsNot =
        speaker.isPlayer && listener && listener->voice.set == VoiceSet::Rough && range.category.id == PlayerIsKind;
    int32_t start = Random().RandomInt(range.count);
    int32_t best = -1;
    for (int32_t i = 0; i < range.count; ++i) {
        int32_t line = range.first + (start + i) % range.count;
        const bool wasJustSaid =
            IsLastLineOf(speaker, range.category, line) || (listener && IsLastLineOf(*listener, range.category, line));
        if (range.category.IsAnswerOnly(line) || wasJustSaid || (suitsNot && line == aboutBody)) continue;
        if (best < 0 || TimeOf(range.category, line) < TimeOf(range.category, best)) best = line;
    }
    return best < 0 ? range.first + start : best;
}

// The category that was asked for, and the one that has taken its place in the last chapter.
static std::span<const int32_t> AnswersTo(const SpokenLine& said, int32_t asked, int32_t answering) {
    const VoiceCategory* heard = FindVoiceCategory(said.category);
    if (!heard) return {};
    // A category names just one other as its answer, which may be the one asked for or its
    // substitute, so either will do.
    if (said.replyCategory == asked || said.replyCategory == answering) return heard->AnswersTo(said.index);
    return asked == RoughGreeting ? heard->RoughAnswersTo(said.index) : std::span<const int32_t>{};
}

// -1 when the listener has said nothing that these lines answer. One never said before is taken at once.
int32_t VoiceLineBank::ChooseAnswer(const Character& speaker, const Character& listener, const Range& range) {
    constexpr float attention = 5, attentionOfPlayer = 20; // he reads, and presses a key
    const float since = Level().levelTime - (speaker.isPlayer ? attentionOfPlayer : attention);
    // Counted from the end of the listener's line: if that was at 100, others can answer until
    // just before 105, the player until just before 120.
    if (listener.voice.spokeUntil <= since) return -1;
    const auto answers = AnswersTo(listener.voice.lastLine, range.asked, range.category.id);
    if (answers.empty()) return -1;
    auto start = static_cast<size_t>(Random().RandomInt(static_cast<int>(answers.size())));
    int32_t best = -1;
    for (size_t i = 0; i < answers.size(); ++i) {
        int32_t line = range.first + answers[(start + i) % answers.size()];
        if (line >= range.category.Count() || IsLastLineOf(listener, range.category, line)) continue;
        if (TimeOf(range.category, line) <= JustNow) return line;
        if (best < 0 || TimeOf(range.category, line) < TimeOf(range.category, best)) best = line;
    }
    return best;
}

void VoiceLineBank::Speak(Character& speaker, Character* listener, const VoiceCategory& category, int32_t line) {
    float now = Level().levelTime;
    const std::optional<float> heardFor = PlaySound(speaker, listener, category, line);
    // A line the player doesn't hear ends at once and keeps nobody waiting, yet it is still
    // remembered below and can be answered.
    speaker.voice.spokeUntil = now + heardFor.value_or(0);
    speaker.voice.lastLine = {category.id, line, category.answeredBy,
                              SoundEventCatalogue::Entry(category.sounds[line])};
    TimeOf(category, line) = now;

    bool isToPlayer = listener && listener->isPlayer;
    if (speaker.isPlayer || isToPlayer) exchangeTime = now;
    if (!isToPlayer) return;
    listener->dialogue.partner = &speaker;
    // A sign of somebody out of earshot would be a riddle, and one of the dead a false alarm.
    if (!heardFor || !speaker.IsAlive()) return;
    const bool isEnemy = speaker.enemy == listener && !IsHarmless(speaker);
    const bool isAngry = isEnemy && IsStrangerToPlayer(speaker, listener);
    ShowInHud(News::SpeakersFace{.face = isAngry ? SpeakerFace::Angry : category.FaceOf(line),
                                 .attacker = isEnemy ? &speaker : nullptr});
}

// Answers how long others have to wait; nothing when the player doesn't hear it.
std::optional<float> VoiceLineBank::PlaySound(Character& speaker, const Character* listener,
                                              const VoiceCategory& category, int32_t line) {
    constexpr float earshot = 1024;
    constexpr float overlap = 2; // the next one may speak before this line is quite over
    // Measured from the player, whoever is being spoken to.
    float distance = Distance(Player()->position, speaker.position);
    if (distance >= earshot) return std::nullopt;
    const float range = category.range != 0 ? category.range : SoundReach::Usual;
    auto sound = Sound().Play(category.sounds[line], &speaker, {.distance = range});
    if (sound) sound->SetPitch(VoiceSpeed(speaker, category.pitch));
    // With a range of 60, a line counts as heard only below a distance of 500. Beyond that the
    // sound may play, but it isn't kept as the speaker's voice, so IsSpeaking doesn't see it.
    if (!sound || range - 10 <= distance / 10) return std::nullopt;
    speaker.sounds.voice = sound;
    WriteOut(speaker, listener, category, line);
    // A recording of 5 seconds keeps others waiting for 3, one of 1.5 seconds not at all.
    return std::max(sound->lengthSeconds - overlap, 0.0f);
}

// Counts as speech without a recording: the times move on, but lastLine stays, so an answer would
// still be to the line before.
void VoiceLineBank::StampSpeech(Character& speaker, TalkSign word) {
    if (!speaker.IsAlive()) return;
    exchangeTime = speaker.voice.spokeUntil = Level().levelTime;
    if (PlayerCharacter* player = speaker.AsPlayer()) ShowTalkSign(*player, word);
}

void VoiceLineBank::ShowTalkSign(PlayerCharacter& player, TalkSign word) {
    constexpr float shown = 2;
    ShowInHud(News::PlayersWord{word});
    player.Record().said = {word, Level().levelTime + shown};
}
