/*
 * Runs the talks of two keepers from one table, so both follow the same steps with their own words
 * and story flags. Greet and FaceOffender look the speaker up there and return false when he is no
 * keeper or the listener is not the player. AnswerPlayer stands apart and serves Person::Pim
 * alone.
 */
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/StoryFlags.h"
#include "story/chapters/Chapters.h"
#include "story/StoryTalk.h"

using namespace Saying;

// The mountain: two keepers tell what is broken.

namespace {

struct Keeper {
    int32_t person;
    KeeperWords words;
    int32_t met, toldMore; // story flags
};

const Keeper* FindKeeper(const Character& speaker, const Character& listener) {
    // Static because FindKeeper returns a pointer into the table, which has to outlive the call.
    static constexpr Keeper keepers[] = {{Person::Sabo, SaboSays, EmberFlag::MetSabo, EmberFlag::SaboToldMore},
                                         {Person::Riva, RivaSays, EmberFlag::MetRiva, EmberFlag::HeardOfValveHandle}};
    for (const Keeper& keeper : keepers)
        if (listener.isPlayer && speaker.person == keeper.person) return &keeper;
    return nullptr;
}

} // namespace

bool EmberChapter::Greet(Character& speaker, Character& listener) {
    const Keeper* keeper = FindKeeper(speaker, listener);
    if (!keeper) return false;
    StoryTalk talk(speaker);
    // The first talk tells the trouble, the second the cause, and later ones take turns with the
    // advice.
    if (talk.SayOnce(keeper->met, keeper->words.trouble)) talk.Set(EmberFlag::MetKeepers);
    else if (!talk.SayOnce(keeper->toldMore, keeper->words.cause)) talk.SayInTurn(keeper->words.advice);
    return true;
}

bool EmberChapter::FaceOffender(Character& speaker, Character& listener) {
    const Keeper* keeper = FindKeeper(speaker, listener);
    if (!keeper) return false;
    StoryTalk talk(speaker);
    talk.AnswerOffence(keeper->words.advice, keeper->words.anger);
    return true;
}

// The surveyor has more to tell than what he costs.
bool EmberChapter::AnswerPlayer(Character& character) {
    if (character.person != Person::Pim) return false;
    const StoryTalk talk(character);
    // The second line gets its chance only after the first has been used up.
    return talk.SayOnce(EmberFlag::FreedPim, PimIsFree) || talk.SayOnce(EmberFlag::PimToldOfCart, PimTellsOfCart);
}
