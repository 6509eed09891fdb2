#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "entities/StoryFlags.h"
#include "story/chapters/Chapters.h"
#include "story/StoryTalk.h"
#include "world/ActorRelationTable.h"
#include "world/EntitySearch.h"
#include "world/speech/VoiceLineBank.h"

#include <fmt/format.h>

// Guide Merrow introduces himself, offers to open a door, names his price and takes it. Who has insulted
// him pays more.

namespace {

constexpr int32_t Voice = Saying::OfMerrow;
constexpr int32_t Reproached = 0x20, TurnedAway = 0x10; // relation flags

struct GuideRow {
    int32_t met, offered, paid; // story flags
    int32_t introduction;
    int32_t question;
};

const GuideRow* RowOf(int32_t chapter) {
    static constexpr GuideRow rows[] = {
        {Chapter1Flag::MetGuide, Chapter1Flag::GuideMadeOffer, Chapter1Flag::PaidGuide, 0, Question::GuideInAmber},
        {Chapter2Flag::MetGuide, Chapter2Flag::GuideMadeOffer, Chapter2Flag::PaidGuide, 17, Question::GuideInBirch},
        {Chapter3Flag::MetGuide, Chapter3Flag::GuideMadeOffer, Chapter3Flag::PaidGuide, 19, Question::GuideInCopper},
        {Chapter4Flag::MetGuide, Chapter4Flag::GuideMadeOffer, Chapter4Flag::PaidGuide, 18, Question::GuideInDune},
        {},
        {Chapter6Flag::MetGuide, Chapter6Flag::GuideMadeOffer, Chapter6Flag::PaidGuide, 20, Question::GuideInFjord},
    };
    bool isThere = chapter >= 1 && chapter <= 6 && chapter != 5;
    return isThere ? &rows[chapter - 1] : nullptr;
}

void OpenHisDoor(int32_t chapter) {
    std::string label = fmt::format("guide_lock_{}", chapter);
    for (Entity* door : EntitiesWithLabel(label)) {
        if (door->lockCode != Entity::LockedWithoutKey) continue;
        door->lockCode = 0;
        door->label.clear();
    }
}

void MakeOffer(const StoryTalk& talk, const GuideRow& row) {
    uint8_t& insults = talk.relation->tag;
    if (insults != 0) talk.Reply(Voice, 9);
    else if (talk.IsAtFault()) talk.Reply(Voice, 5);
    else talk.Say(Voice, 1, 3);
    if (insults == 0) insults = talk.IsAtFault() ? 2 : 1;
    talk.Set(row.offered);
    talk.Ask(row.question);
}

void TakeMoney(const StoryTalk& talk, const GuideRow& row, int32_t chapter) {
    constexpr int32_t price = 10, manyInsults = 3;
    int32_t asked = !talk.IsAtFault() ? price : talk.relation->tag < manyInsults ? 2 * price : 3 * price;
    int32_t& money = Player()->Client().persistent.money;
    if (money < asked) return talk.Say(Voice, 7, 2);
    money -= asked;
    talk.speaker.carriedAmount += asked;
    talk.Set(row.paid);
    talk.Reply(Voice, 10);
    OpenHisDoor(chapter);
}

// One of these lines is the question itself.
void SmallTalk(const StoryTalk& talk, const GuideRow& row) {
    constexpr int32_t offer = 12;
    if (talk.IsAtFault() && !talk.HasRelationFlag(Reproached)) {
        talk.relation->flags |= Reproached;
        return talk.Reply(Voice, talk.relation->tag < 3 ? 5 : 6);
    }
    talk.Say(Voice, offer, talk.IsAtFault() ? 4 : 5);
    if (VoiceLines().GetLastPlayed(Voice, offer) == Level().levelTime) talk.Ask(row.question);
}

} // namespace

bool TalkOfGuide(const StoryTalk& talk, int32_t chapter) {
    const GuideRow* row = RowOf(chapter);
    if (!row || !talk.relation) return false;
    if (talk.HasRelationFlag(TurnedAway)) {
        talk.Say(Voice, 13, 2);
    } else if (talk.Has(row->paid)) {
        talk.Say(Voice, talk.IsAtFault() && chapter != 2 ? 13 : 12, 2);
    } else if (talk.ReplyOnce(row->met, Voice, row->introduction)) {
        return true;
    } else if (!talk.Has(row->offered)) {
        MakeOffer(talk, *row);
    } else {
        TalkAnswer answer = talk.TakeAnswer();
        if (answer == TalkAnswer::Yes) TakeMoney(talk, *row, chapter);
        else if (answer == TalkAnswer::No) talk.Say(Voice, 13, chapter == 2 ? 2 : 3);
        else SmallTalk(talk, *row);
    }
    return true;
}

void OffendGuide(const Entity& player, ActorRelation& relation, int32_t chapter) {
    const GuideRow* row = RowOf(chapter);
    if (row && (player.storyFlags & row->offered)) ++relation.tag;
}
