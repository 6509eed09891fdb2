#include "entities/ItemIndex.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "entities/StoryFlags.h"
#include "story/StandingFigures.h"
#include "story/StoryScripts.h"
#include "story/StoryTalk.h"
#include "world/ActorRelationTable.h"
#include "world/EntityWorld.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>

// What the player says to the questions of the story. A piece returns the answer that counts: a yes without money is a
// no. Other words than yes and no are none, and count as a no where the asker wants to hear something.

namespace {

constexpr int32_t Yes = 1, No = 2;
constexpr int32_t AgreeingIcon = 8, RefusingIcon = 7;

struct Piece {
    Entity& player;
    Entity& character;
    StoryTalk words{player, character}; // of the player
    StoryTalk asker{character, player};

    void Show(int32_t icon) const { VoiceLines().StampSpeech(player, icon); }
    int32_t Refuse(int32_t category, int32_t line) const {
        words.Reply(category, line);
        Show(RefusingIcon);
        return No;
    }
    int32_t& Money() const { return player.Client().persistent.money; }
    bool Pay(int32_t amount) const {
        if (Money() < amount) return false;
        Money() -= amount;
        character.carriedAmount += amount;
        return true;
    }
};

int32_t AnswerGuide(const Piece& piece, int32_t answer) {
    if (answer != Yes && answer != No) return answer;
    piece.Show(answer == Yes ? AgreeingIcon : RefusingIcon);
    piece.words.Say(answer == Yes ? Saying::PlayerAgrees : Saying::PlayerDeclines, 0, 2);
    return answer;
}

int32_t AnswerReeve(const Piece& piece, int32_t answer) {
    if (answer == Yes) piece.words.Reply(Saying::ToReeve, 1);
    else piece.words.Say(Saying::ToStranger, 0, 11);
    piece.Show(answer == Yes ? 1 : 3);
    return answer;
}

// A coin for Bosun Crake.
int32_t GiveCoin(const Piece& piece, int32_t answer) {
    constexpr int32_t hasCoin = 0x20; // of his own flags
    if (answer == No) return piece.Refuse(Saying::Challenge, 6);
    if (answer != Yes) return answer;
    piece.Show(AgreeingIcon);
    if (piece.character.storyFlags & hasCoin) return answer;
    if (!piece.Pay(1)) return piece.Refuse(Saying::Challenge, 6);
    piece.words.Reply(Saying::Challenge, 5);
    piece.character.storyFlags |= hasCoin;
    return answer;
}

int32_t ReturnDrawing(const Piece& piece, int32_t answer) {
    constexpr int32_t handedOver = Chapter1Flag::TomOpenedStore; // he remembers it himself, too
    if (answer != Yes && answer != No) return answer;
    if (answer == No || piece.asker.Has(handedOver) || !piece.asker.HasItem(ItemIndex::Blueprint))
        return piece.Refuse(Saying::ToTom, 1);
    piece.Show(AgreeingIcon);
    piece.words.Reply(Saying::ToTom, 0);
    piece.character.storyFlags |= handedOver;
    return answer;
}

// The money changes hands when the other one answers.
int32_t BuyBrassKey(const Piece& piece, int32_t answer) {
    constexpr int32_t price = 50;
    if (answer != Yes && answer != No) return answer;
    if (answer == No || piece.asker.Has(Chapter6Flag::BoughtBrassKey) || piece.Money() < price)
        return piece.Refuse(Saying::ToSten, 1);
    piece.Show(AgreeingIcon);
    piece.words.Reply(Saying::ToSten, 0);
    return answer;
}

int32_t PromisePassport(const Piece& piece, int32_t answer) {
    piece.Show(answer == Yes ? AgreeingIcon : RefusingIcon);
    if (answer == Yes) piece.asker.Ask(Question::None);
    else piece.asker.Forget(Chapter2Flag::AbbotAskedForPassport | Chapter2Flag::HeardOfBellringers);
    return answer;
}

// The novice takes the money across, and a scene begins there.
int32_t PayDebt(const Piece& piece, int32_t answer) {
    constexpr int32_t price = 10;
    if (answer == No) return piece.Refuse(Saying::Challenge, 6);
    if (answer != Yes) return answer;
    if (!piece.Pay(price)) {
        piece.words.Say(Saying::PlayerDeclines, 0, 2);
        return piece.Refuse(Saying::Challenge, 6);
    }
    piece.Show(AgreeingIcon);
    piece.words.Say(Saying::PlayerAgrees, 0, 2);
    piece.asker.Set(Chapter2Flag::PaidNovice);
    if (auto* place = static_cast<BellSpot*>(World().FindNextByKind(0, BellSpot::Kind))) {
        piece.character.walkTarget = place;
        piece.character.actorState.flags &= ~ActorFlag::Talks;
        place->ScriptedStart();
        piece.asker.Ask(Question::None);
    }
    return answer;
}

} // namespace

void StoryScripts::PlayerTalk(int32_t question, Entity& player, Entity& character, int32_t answer) {
    struct Row {
        int32_t (*say)(const Piece&, int32_t); // by Question
        int32_t settled;                       // story flag: there is nothing to answer any more
    };
    static constexpr Row rows[] = {
        {ReturnDrawing, 0},
        {AnswerReeve, 0},
        {GiveCoin, 0},
        {AnswerGuide, Chapter1Flag::PaidGuide},
        {PromisePassport, 0},
        {PayDebt, Chapter2Flag::PaidNovice},
        {AnswerGuide, Chapter2Flag::PaidGuide},
        {AnswerGuide, Chapter3Flag::PaidGuide},
        {AnswerGuide, Chapter4Flag::PaidGuide},
        {BuyBrassKey, 0},
        {AnswerGuide, Chapter6Flag::PaidGuide},
    };
    if (question < 1 || question > static_cast<int32_t>(std::size(rows))) return;
    const Row& row = rows[question - 1];
    if (player.storyFlags & row.settled) return;
    player.storyExchangeKind = row.say({player, character}, answer);
    player.storyPartner = &character;
    player.storyPartnerTime = std::max(Level().levelTime, character.speechEndTime); // he hears it when he is done
}
