/*
 * Speaks for the player when somebody has asked something, so the player is the speaker here and
 * the asker the listener. A second StoryTalk, asker, is made with the asking character as its
 * speaker. Signs, payment and the answer that counts all go through this class.
 */
#include "story/PlayerWords.h"

#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>

PlayerWords::PlayerWords(Character& asker) : StoryTalk(*Player(), asker), asker(asker) {}

void PlayerWords::ShowYes() const {
    VoiceLines().StampSpeech(speaker, TalkSign::Yes);
}

void PlayerWords::ShowNo() const {
    VoiceLines().StampSpeech(speaker, TalkSign::No);
}

void PlayerWords::ShowFriendlyWord() const {
    VoiceLines().StampSpeech(speaker, TalkSign::Friendly);
}

void PlayerWords::ShowRudeWord() const {
    VoiceLines().StampSpeech(speaker, TalkSign::Rude);
}

TalkAnswer PlayerWords::Refuse(const Lines& reason) const {
    Say(reason);
    ShowNo();
    return TalkAnswer::No;
}

bool PlayerWords::Pay(int32_t amount) const {
    int32_t& money = Player()->Record().carried.money;
    if (money < amount) return false;
    money -= amount;
    listener.money += amount;
    return true;
}

void PlayerWords::Answer(TalkAnswer answer) const {
    // At time 20 with the asker speaking until 22.5 the answer is heard at 22.5; when he is
    // silent, at once.
    const float heard = std::max(Level().levelTime, listener.voice.spokeUntil);
    Player()->Record().lastAnswer = {EntityRef(&listener), heard, answer};
}
