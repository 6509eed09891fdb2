#pragma once

#include "foundation/Service.h"
#include "world/speech/CueScriptPlayer.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Character;
struct Lines;
class PlayerCharacter;
enum class TalkSign : int32_t;
struct VoiceCategory;
struct VoicedLines;

// Everything characters can say, and when they last said it: nobody likes to hear the same again soon.
class VoiceLineBank {
public:
    VoiceLineBank();

    CueScriptPlayer cuePlayer;
    float exchangeTime = 0; // of the last words with the player; in the future while others shall wait
    float weaponTime = 0;   // of the last words about the weapon in the player's hand; 0: none yet

    void ResetTimers(float time);
    // The one that hasn't been said for longest. Who was just spoken to answers what was said.
    void Say(Character& speaker, Character* listener, const Lines& lines);
    void Say(Character& speaker, Character* listener, const VoicedLines& occasion);
    // The same of somebody who is dead already.
    void SayDeathLine(Character& speaker, Character* listener, const Lines& lines);
    // For a talk whose words the story shows itself.
    void StampSpeech(Character& speaker, TalkSign word);
    // For two seconds.
    static void ShowTalkSign(PlayerCharacter& player, TalkSign word);
    // When one of them was said last.
    float GetLastPlayed(const Lines& lines) const;
    static bool IsSpeaking(const Character& speaker);
    // Who has no name is called by what people are in that chapter.
    static std::string_view NameOf(const Character& speaker);
    // The entry of a table that has the words: some lines have others in some chapters.
    static std::string TextInChapter(const std::string& table, const std::string& line, int32_t chapter);

private:
    struct Range {
        const VoiceCategory& category;
        int32_t first, count;
        int32_t asked; // the category before the last chapter's took its place
    };

    void SayOneOf(Character& speaker, Character* listener, const Lines& asked);
    void SayThis(Character& speaker, Character* listener, const Lines& asked);
    float& TimeOf(const VoiceCategory& category, int32_t line);
    int32_t ChooseLine(const Character& speaker, const Character* listener, const Range& range);
    int32_t ChooseAnswer(const Character& speaker, const Character& listener, const Range& range);
    void Speak(Character& speaker, Character* listener, const VoiceCategory& category, int32_t line);
    std::optional<float> PlaySound(Character& speaker, const Character* listener, const VoiceCategory& category,
                                   int32_t line);
    void WriteOut(const Character& speaker, const Character* listener, const VoiceCategory& category, int32_t line);

    std::vector<std::vector<float>> lastPlayed; // by category and line
    std::map<std::string, float> lastRead;      // by a line's text
};

inline VoiceLineBank& VoiceLines() {
    return The<VoiceLineBank>();
}
