/*
 * Lets two keepers speak to the player, each with his own voice and his own pair of story flags
 * from one table. Greet and FaceOffender both look the speaker up first and leave everyone else
 * alone.
 */
#include "entities/Entity.h"
#include "story/chapters/Chapters.h"
#include "story/StoryTalk.h"

// The mountain: two keepers tell what is broken.

namespace {

struct Keeper {
    int32_t number, voice;
    int32_t met, toldMore; // story flags
};

const Keeper* FindKeeper(const StoryTalk& talk) {
    // Static, so that the pointer returned stays valid after the call. It is null for other
    // speakers and also when the listener isn't the player.
    static constexpr Keeper keepers[] = {{68, 47, 0x1, 0x2}, {69, 48, 0x4, 0x8}};
    for (const Keeper& keeper : keepers)
        if (talk.listener.isPlayer && talk.speaker.characterId == keeper.number) return &keeper;
    return nullptr;
}

} // namespace

bool Chapter5::Greet(const StoryTalk& talk) {
    constexpr int32_t metKeeper = 0x20;
    const Keeper* keeper = FindKeeper(talk);
    if (!keeper) return false;
    if (talk.ReplyOnce(keeper->met, keeper->voice, 0)) talk.Set(metKeeper);
    else if (!talk.ReplyOnce(keeper->toldMore, keeper->voice, 1)) talk.Say(keeper->voice, 2, 4);
    return true;
}

bool Chapter5::FaceOffender(const StoryTalk& talk) {
    const Keeper* keeper = FindKeeper(talk);
    if (!keeper) return false;
    bool apologizes = talk.Apologizes();
    if (apologizes) talk.Forgive();
    talk.Say(keeper->voice, apologizes ? 2 : 6, apologizes ? 4 : 3);
    return true;
}
