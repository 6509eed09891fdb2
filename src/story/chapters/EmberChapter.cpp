#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/StoryFlags.h"
#include "story/chapters/Chapters.h"
#include "story/StoryTalk.h"

// The mountain: two keepers tell what is broken.

namespace {

struct Keeper {
    int32_t person, voice;
    int32_t met, toldMore; // story flags
};

const Keeper* FindKeeper(const Character& speaker, const Character& listener) {
    static constexpr Keeper keepers[] = {
        {Person::Sabo, Saying::OfSabo, EmberFlag::MetSabo, EmberFlag::SaboToldMore},
        {Person::Riva, Saying::OfRiva, EmberFlag::MetRiva, EmberFlag::HeardOfValveHandle}};
    for (const Keeper& keeper : keepers)
        if (listener.isPlayer && speaker.person == keeper.person) return &keeper;
    return nullptr;
}

} // namespace

bool EmberChapter::Greet(Character& speaker, Character& listener) {
    const Keeper* keeper = FindKeeper(speaker, listener);
    if (!keeper) return false;
    StoryTalk talk(speaker);
    if (talk.ReplyOnce(keeper->met, keeper->voice, 0)) talk.Set(EmberFlag::MetKeepers);
    else if (!talk.ReplyOnce(keeper->toldMore, keeper->voice, 1)) talk.Say(keeper->voice, 2, 4);
    return true;
}

bool EmberChapter::FaceOffender(Character& speaker, Character& listener) {
    const Keeper* keeper = FindKeeper(speaker, listener);
    if (!keeper) return false;
    StoryTalk talk(speaker);
    talk.AnswerOffence(keeper->voice, {2, 4}, {6, 3});
    return true;
}
