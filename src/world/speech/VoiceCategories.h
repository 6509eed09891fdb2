#pragma once

#include <cstdint>
#include <span>
#include <utility>
#include <vector>

// Lines that answer one line, counted from the first one that the answering character may say.
struct VoiceAnswers {
    int32_t line;
    std::vector<int32_t> lines;
};

// What characters can say on one occasion. A line has its sound in the catalogue and a text by its numbers.
struct VoiceCategory {
    int32_t id = 0;
    int32_t icon = 0; // the speaker's picture
    std::vector<int32_t> sounds = {};
    std::vector<std::pair<int32_t, int32_t>> otherIcons = {}; // of single lines
    float range = 0;                                          // 0: the usual one
    int32_t answeredBy = 0;                                   // another category, or 0
    int32_t answersLike = 0;                                  // what follows is as in that category
    std::vector<VoiceAnswers> answers = {};
    std::vector<int32_t> answersOnly = {}; // lines that nobody says without being asked

    int32_t Count() const { return static_cast<int32_t>(sounds.size()); }
    int32_t IconOf(int32_t line) const;
    std::span<const int32_t> AnswersTo(int32_t line) const;
    bool IsAnswerOnly(int32_t line) const;
};

inline constexpr int32_t LastVoiceCategory = 116; // the first is 1
// None for a number without a category.
const VoiceCategory* FindVoiceCategory(int32_t id);
