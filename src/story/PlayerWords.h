#pragma once

#include "story/StoryTalk.h"

// What the player says when somebody has asked him something. What counts in the end may be another answer than he
// gave: a yes without money is a no.
class PlayerWords : public StoryTalk {
public:
    explicit PlayerWords(Character& asker);

    // Shown on the HUD while he speaks.
    void ShowYes() const;
    void ShowNo() const;
    void ShowFriendlyWord() const;
    void ShowRudeWord() const;
    // A no, and why.
    TalkAnswer Refuse(const Lines& reason) const;
    // False when he hasn't got it.
    bool Pay(int32_t amount) const;

    // Gives the answer that counts. The asker hears it when he has finished his own line.
    void Answer(TalkAnswer answer) const;

    const StoryTalk asker;
};
