#include "story/PlayerWords.h"

#include "entities/Character.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>

PlayerWords::PlayerWords(Character& asker) : StoryTalk(*Player(), asker), asker(asker) {}

void PlayerWords::ShowYes() const {
    VoiceLines().StampSpeech(speaker, PlayerWord::Yes);
}

void PlayerWords::ShowNo() const {
    VoiceLines().StampSpeech(speaker, PlayerWord::No);
}

void PlayerWords::ShowFriendlyWord() const {
    VoiceLines().StampSpeech(speaker, PlayerWord::Kind);
}

void PlayerWords::ShowRudeWord() const {
    VoiceLines().StampSpeech(speaker, PlayerWord::Rude);
}

TalkAnswer PlayerWords::Refuse(int32_t category, int32_t line) const {
    Reply(category, line);
    ShowNo();
    return TalkAnswer::No;
}

bool PlayerWords::Pay(int32_t amount) const {
    int32_t& money = speaker.Client().persistent.money;
    if (money < amount) return false;
    money -= amount;
    listener.carriedAmount += amount;
    return true;
}

void PlayerWords::Answer(TalkAnswer answer) const {
    const float heard = std::max(Level().levelTime, listener.speechEndTime);
    speaker.Client().lastAnswer = {EntityRef(&listener), heard, answer};
}
