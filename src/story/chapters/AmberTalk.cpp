/*
 * Chooses each speaker's line from story flags, a step counter kept in the relation between two
 * characters, and how long ago a line was last heard. Greet and FaceOffender let ChapterWithGuide
 * go first and then pass the pair to one function per person, whose true means that the meeting is
 * dealt with. A question takes a round trip: the talk function poses it, HearAnswer runs the
 * player's reply through a check that can turn a yes into a refusal, and a later talk acts on the
 * result. Flags must therefore be set in the order the talk functions test them.
 */
#include "characters/quarrels/CharacterQuarrels.h"
#include "combat/items/ItemTable.h"
#include "entities/Achievement.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "foundation/RandomNumbers.h"
#include "story/chapters/Chapters.h"
#include "story/DoorOrders.h"
#include "story/PlayerWords.h"
#include "story/StoryTalk.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>

using namespace Saying;

// Who says what to whom in the first chapter.

namespace {

// Tom wants his drawing back and opens his store for it.
void OpenStore() {
    // The lock is found by its map label, and a map without one simply opens nothing.
    if (Entity* door = World().FindByLabel("trade_lock")) OpenLock(*door);
}

// Tom asks in two different ways on the first two talks, and from the third on he acts on the
// answer. A drawing already promised skips the asking, so the exchange can finish even after a
// single question.
bool TalkOfTom(const StoryTalk& talk) {
    constexpr int32_t asked = AmberFlag::TomAskedForDrawing, askedAgain = AmberFlag::TomAskedTwice;
    // ReturnDrawing leaves this bit on Tom's own flags when the player agrees. The same bit in
    // talk.Has is set only further down, once the drawing has changed hands.
    bool isPromised = talk.speaker.storyFlags & AmberFlag::TomOpenedStore;
    if (talk.Has(AmberFlag::TomOpenedStore)) {
        talk.Say(TomIsGrateful);
    } else if (!isPromised && (!talk.Has(asked) || !talk.Has(askedAgain))) {
        talk.Say(talk.Has(asked) ? TomSendsForDrawing : TomAsksForDrawing);
        // The flag is set after the line is chosen, because the choice reads the same flag. Set
        // earlier, it would skip the first wording.
        talk.Set(talk.Has(asked) ? askedAgain : asked);
        talk.Ask(Question::Drawing);
    } else if (TalkAnswer answer = talk.TakeAnswer(); answer == TalkAnswer::Yes) {
        talk.Say(TomGetsDrawing);
        // The drawing leaves the inventory here and not in ReturnDrawing, which only checks that
        // it is there.
        talk.Carried(ItemIndex::Blueprint) = 0;
        ItemTable::Find(ItemIndex::Blueprint)->Announce(*Player());
        talk.Set(AmberFlag::TomOpenedStore);
        OpenStore();
    } else if (answer == TalkAnswer::No) {
        talk.Say(TomIsRefused);
    } else { // every other time he says where it is
        constexpr float lately = 15;
        // The two wordings alternate while the talks follow closely: if the first was heard 10
        // seconds ago the second comes now, and after more than 15 seconds the first returns.
        talk.Say(StoryTalk::WasSaidWithin(TomAsksForDrawing, lately) ? TomSendsForDrawing : TomAsksForDrawing);
        talk.Ask(Question::Drawing);
    }
    return true;
}

// Ivo goes through a fixed round: greeting, light, smugglers, way down, and then a denial that
// starts it over. MetIvo isn't among the forgotten flags, so the next round begins with the light
// and not with the greeting.
bool TalkOfIvo(const StoryTalk& talk) {
    constexpr int32_t first = AmberFlag::IvoTalkedOnce, second = AmberFlag::IvoTalkedTwice,
                      third = AmberFlag::IvoTalkedThrice;
    if (talk.SayOnce(AmberFlag::MetIvo, IvoGreets) || talk.SayOnce(first, IvoSawLight)) return true;
    if (!talk.Has(second) || !talk.Has(third)) {
        // Both this line and the next test the second flag before it changes. If it were set
        // first, the smugglers would be skipped.
        talk.Say(talk.Has(second) ? IvoTellsTheWayDown : IvoTellsOfSmugglers);
        talk.Set(talk.Has(second) ? third : second);
        return true;
    }
    talk.Say(IvoSaidNothing);
    talk.Forget(first | second | third); // and from the beginning
    return true;
}

// Reeve gives a key for his crank.
void TalkOfWork(const StoryTalk& talk) {
    // The steps share talkStep with the counter in TalkWithoutWork, which counts no higher than 5.
    // The value 199 lies outside that range, so plain small talk can't be mistaken for the moment
    // when he has asked for the crank.
    enum Step : uint8_t { KeyIsNew, ToldOnce, ToldTwice, Impatient, Busy, AskedForCrank = 199 };
    // Read before MetReeve is set below, so that the first meeting still gets its own words.
    bool knowsHim = talk.Has(AmberFlag::MetReeve);
    uint8_t& step = talk.relation->talkStep;
    if (!talk.Has(AmberFlag::ReeveMadeKey) && step != AskedForCrank) {
        talk.Say(knowsHim ? ReeveIsBroughtCrank : ReeveSeesCrank);
        talk.PaceSpeech(knowsHim ? -7.5f : -4.5f);
        talk.Set(AmberFlag::MetReeve); // whoever brings it unasked has an errand, too
        // The crank is only spoken of in this talk and taken in the next one, which leaves the
        // player time to refuse. TalkOfReeve catches a refusal before it gets here.
        step = AskedForCrank;
    } else if (!talk.Has(AmberFlag::ReeveMadeKey)) {
        // From now on the player has no crank, and it is ReeveMadeKey that keeps TalkOfReeve
        // coming to this function.
        talk.Carried(ItemIndex::Crank) = 0;
        talk.Set(AmberFlag::ReeveMadeKey);
        talk.Say(ReeveGivesKey);
        talk.Give(ItemIndex::RedKey, 1);
        step = KeyIsNew;
    } else if (!talk.HasItem(ItemIndex::RedKey)) { // it has opened its lock
        talk.Say(ReeveSpeaksOfHarbour);
    } else if (step == KeyIsNew) {
        talk.Say(ReeveSendsToLock);
        step = ToldOnce;
    } else if (step == ToldOnce) {
        talk.Say(ReeveExplainsKey);
        step = ToldTwice;
    } else if (step == ToldTwice) {
        talk.Say(ReeveHasListsToWrite);
        talk.speaker.voice.spokeUntil += 5;
        step = Impatient;
    } else {
        talk.Say(ReeveSpeaksOfHarbour);
        // After the impatient word the harbour comes twice, from Impatient to Busy and from Busy
        // to ToldOnce, and then he explains the key again. ReeveSendsToLock isn't repeated, since
        // nothing leads back to KeyIsNew.
        step = step == Impatient ? Busy : ToldOnce;
    }
}

// Three openings come first, and the third marks him as met and sets the counter back to 0. After
// that, turns 0 to 4 give crank, crank, harbour, crank, crank, and turn 5 sends the player off and
// starts again.
void TalkWithoutWork(const StoryTalk& talk) {
    constexpr float longSilence = 15;
    constexpr uint8_t patience = 4;
    uint8_t& turn = talk.relation->talkStep;
    if (!talk.Has(AmberFlag::MetReeve)) {
        struct Beginning {
            Lines words;
            float pace;
        };
        constexpr Beginning beginnings[] = {{ReeveMissesCrank, -4}, {ReeveWantsHelp, -7}, {ReeveOffersKey, -6}};
        // The counter is stored in the relation and may hold more than 2, so it is held to the
        // last of the three entries.
        const Beginning& beginning = beginnings[std::min<int32_t>(turn, 2)];
        talk.Say(beginning.words);
        talk.PaceSpeech(beginning.pace);
        if (turn >= 2) talk.Set(AmberFlag::MetReeve);
        turn = turn < 2 ? turn + 1 : 0;
    } else if (talk.speaker.voice.spokeUntil < Level().levelTime - longSilence) {
        talk.Say(ReeveAsksForCrank);
    } else if (turn > patience) {
        talk.Say(ReeveHasListsToWrite);
        talk.speaker.voice.spokeUntil += 3;
        turn = 0;
    } else {
        talk.Say(turn % 3 == 2 ? ReeveSpeaksOfHarbour : ReeveSpeaksOfCrank);
        ++turn;
    }
}

// Drops the pending answer and forgives, so that the next talk starts without the old refusal. Its
// false is passed on by Greet and FaceOffender as their own result.
bool ReeveTurnsAway(const StoryTalk& talk) {
    talk.Say(ReeveIsBusy);
    StoryTalk::ForgetAnswer();
    talk.Forgive();
    return false;
}

// Both branches below use the relation's counter without a check, so a missing relation has to end
// the talk here.
bool TalkOfReeve(const StoryTalk& talk) {
    if (!talk.relation) return false;
    talk.speaker.voice.keepsGesturing = true;
    const bool hasKey = talk.Has(AmberFlag::ReeveMadeKey);
    if (!hasKey && talk.WasRefused()) return ReeveTurnsAway(talk);
    if (hasKey || talk.HasItem(ItemIndex::Crank)) TalkOfWork(talk);
    else TalkWithoutWork(talk);
    // Must follow the talk, because it looks at what has just been said: with a window of 0
    // seconds, only a line of this very moment counts. The question is posed only after a line
    // that wants the crank, and cleared otherwise.
    const bool isAsked =
        std::ranges::any_of(ReeveWantsCrank, [](const Lines& lines) { return StoryTalk::WasSaidWithin(lines, 0); });
    talk.Ask(isAsked ? Question::Work : Question::None);
    return true;
}

// Thane looks after Kolb, and says nothing when nobody asks.
bool TalkOfThane(const StoryTalk& talk, bool isOffended) {
    const Character* ward = Story().FindCharacter(Person::Kolb);
    if (ward) talk.Set(AmberFlag::HeardOfOfficer);
    // He is kept silent between talks, so his voice has to be freed before any line, as HandIn
    // also does when the signet arrives.
    talk.speaker.voice.isSilent = false;
    if (isOffended) {
        const Lines& civil = talk.Has(AmberFlag::HandedInSignet) ? ThaneGetsSignet : ThaneSpeaksOfSignet;
        if (talk.AnswerOffence(civil, ThaneThreatens)) return true;
    } else if (talk.Has(AmberFlag::HandedInSignet)) {
        talk.Say(ThaneGetsSignet);
    } else if (!ward) {
        // Whoever has met Reeve hears about Kolb without fail. Before that a draw between 0 and 1
        // decides whether he complains of the robbery instead.
        const bool missesNothingElse = talk.Has(AmberFlag::MetReeve);
        if (missesNothingElse || Random().RandomInt(2) == 0) talk.Say(ThaneMissesKolb);
        else talk.Say(ThaneWasRobbed);
    } else if (!talk.Has(AmberFlag::WentUnarmed)) {
        talk.SayInTurn(ThaneSpeaksOfSignet);
    } else if (!talk.Has(AmberFlag::MetReeve)) {
        talk.Say(ThaneSendsToReeve);
    } else {
        talk.SayInTurn(ThaneWantsSignet);
    }
    talk.speaker.voice.isSilent = true;
    return true;
}

// Crake gives his knife for a coin.
bool TalkOfCrake(const StoryTalk& talk) {
    if (talk.Has(AmberFlag::CrakeGaveKnife)) {
        talk.Say(CrakeIsFriendly);
    } else if (!talk.Has(AmberFlag::CrakeAskedForCoin)) {
        talk.Say(CrakeBegs);
        talk.Set(AmberFlag::CrakeAskedForCoin);
        talk.Ask(Question::Coin);
    } else if (TalkAnswer answer = talk.TakeAnswer(); answer == TalkAnswer::Yes) {
        // GiveCoin has already taken the coin by now, since a yes that can't be paid arrives as a
        // refusal.
        talk.Say(CrakeGetsCoin);
        talk.Give(ItemIndex::Knife, 1);
        talk.Set(AmberFlag::CrakeGaveKnife);
    } else if (answer == TalkAnswer::No) {
        talk.Say(CrakeIsRefused);
    } else if (!StoryTalk::WasSaidWithin(CrakeBegs, 30) && !StoryTalk::WasSaidWithin(CrakeBegsAgain, 40)) {
        talk.Say(CrakeBegsAgain);
        talk.Ask(Question::Coin);
    } else {
        talk.Say(CrakeIsCivil);
    }
    return true;
}

// Corden has had enough of Varr after the third time.
bool Quarrel(const StoryTalk& talk) {
    if (!talk.relation) return false;
    // The old count picks the line and the stored one moves on, so the first call takes entry 0.
    // Once the count reaches the table's size there is no scolding left, and he attacks.
    size_t turn = talk.relation->talkStep++;
    if (turn >= std::size(CordenScolds)) {
        talk.Say(CordenAttacks);
        MakeHostile(talk.speaker, talk.listener);
    } else {
        talk.Say(CordenScolds[turn]);
        talk.listener.voice.spokeUntil = Level().levelTime + 2; // his silence is an answer
        talk.listener.dialogue.partner = &talk.speaker;
    }
    return true;
}

// In the lane every other word of his is about his lanterns, which are dark at first.
bool TalkOfHale(const StoryTalk& talk) {
    const bool isAtHisLanterns = talk.relation && World().FindByLabel("lantern_1");
    // The counter moves only where his lanterns stand. Even counts speak of them and odd ones fall
    // through to the warning or the theft, beginning with the lanterns at 0.
    if (isAtHisLanterns && talk.relation->talkStep++ % 2 == 0) {
        talk.Say(World().FindByLabel("lane_dark") ? HaleMissesHisLanterns : HaleSeesHisLanterns);
        return true;
    }
    if (talk.Has(AmberFlag::FoundLedger)) talk.Say(HaleGivesWarning);
    else if (isAtHisLanterns) talk.Say(HaleTellsOfTheft);
    else talk.SayInTurn(HaleTellsOfTheft);
    return true;
}

bool TalkOfWick(const StoryTalk& talk) {
    // The order is the priority: a missing Brill outweighs the pistol, and the pistol outweighs
    // the trader and the ledger.
    if (!Story().FindCharacter(Person::Brill)) talk.Say(WickMissesBrill);
    else if (talk.HasItem(ItemIndex::Pistol)) talk.Say(WickGivesWarning);
    else talk.SayInTurn(talk.Has(AmberFlag::MetTrader) ? WickSpeaksOfLedger : WickSpeaksOfTrader);
    return true;
}

// Old Birdie, the hostess, knows what the town talks of. She doesn't say it twice in a row, nor across the room again
// and again.
bool TalkOfBirdie(const StoryTalk& talk) {
    if (talk.SayOnce(AmberFlag::MetHostess, BirdieWelcomes)) return true;
    // The furthest event wins. HandIn sets FoundShip even when the signet is lacking, so she then
    // speaks of the signet until it is handed over.
    const Lines& news = talk.Has(AmberFlag::HandedInSignet)  ? BirdieSpeaksOfSteamer
                        : talk.Has(AmberFlag::FoundShip)     ? BirdieSpeaksOfSignet
                        : talk.Has(AmberFlag::FoundWallWalk) ? BirdieSpeaksOfOfficers
                                                             : BirdieSpeaksOfClock;
    // News told at second 0 is replaced by the bed when she is asked at 10, and told again when
    // she is asked at 20. Unasked, she keeps quiet about it for 180 seconds, and the meeting still
    // counts as dealt with.
    if (talk.IsAsked()) talk.Say(StoryTalk::WasSaidWithin(news, 15) ? BirdieSpeaksOfBed : news);
    else if (!StoryTalk::WasSaidWithin(news, 180)) talk.Say(news);
    return true;
}

// Pell and Sorrel mend their nets and don't want to be disturbed. Sorrel speaks for both.
bool DisturbNetmakers(const StoryTalk& talk) {
    // These marks rise with each disturbance: annoyed, warned, last word. The first talk sets a
    // pause of 3 seconds, the second 6 and the third 13, and after that she attacks if the player
    // is facing the one addressed. Otherwise the last stage repeats.
    constexpr int32_t annoyed = RelationFlag::Confronted, warned = RelationFlag::SecondMark,
                      lastWord = RelationFlag::FirstMark;
    Character* second = Story().FindCharacter(Person::Sorrel);
    if (!Story().FindCharacter(Person::Pell) || !second) return false;
    talk.speaker.voice.spokeUntil = Level().levelTime;
    // The marks are kept in Sorrel's relation to the player, whichever of the two was disturbed,
    // so turning from one to the other doesn't start the count afresh.
    StoryTalk words(*second, talk.listener);
    if (!words.relation) return false;
    int32_t& state = words.relation->flags;
    float pause = 3;
    if ((state & lastWord) && IsFacingTarget(talk.listener, talk.speaker)) {
        words.Say(SorrelAttacks);
        if (Character* partner = talk.speaker.dialogue.partner) MakeHostile(*second, *partner);
    } else if (state & warned) {
        state |= lastWord;
        // Has to be read before the line is spoken, as speaking it would give it a last time. The
        // threat is thus used once and then gives way to the plea for peace.
        bool isNew = VoiceLines().GetLastPlayed(SorrelThreatensPell) == 0;
        words.Say(isNew ? SorrelThreatensPell : NetmakersWantPeace);
        pause += 10;
    } else {
        words.Say(NetmakersWantPeace);
        if (state & annoyed) pause += 3;
        state |= state & annoyed ? warned : annoyed;
    }
    VoiceLines().exchangeTime = Level().levelTime + pause;
    // She turns only if the player isn't in front of her, and fidgets only out of plain standing,
    // so that another move isn't cut short.
    if (!IsInFront(*second, talk.listener)) second->TurnTo(&talk.listener);
    else if (PlaysRole(*second, MoveRole::Stand)) second->PickIdleMove();
    return true;
}

// --- What the player answers

TalkAnswer ReturnDrawing(const PlayerWords& words, TalkAnswer answer) {
    constexpr int32_t handedOver = AmberFlag::TomOpenedStore; // he remembers it himself, too
    if (answer == TalkAnswer::None) return answer;
    // A yes without the drawing becomes a refusal, and so does one after it was handed over. Tom
    // therefore never sees a yes that he can't act on.
    if (answer == TalkAnswer::No || words.Has(handedOver) || !words.HasItem(ItemIndex::Blueprint))
        return words.Refuse(PlayerHasNoDrawing);
    words.ShowYes();
    words.Say(PlayerGivesDrawing);
    words.listener.storyFlags |= handedOver;
    return answer;
}

// The answer goes back unchanged, even a yes without the crank. The player then merely promises to
// look for it.
TalkAnswer AnswerReeve(const PlayerWords& words, TalkAnswer answer) {
    if (answer == TalkAnswer::Yes) {
        words.Say(words.HasItem(ItemIndex::Crank) ? PlayerHandsOverCrank : PlayerLooksForCrank);
        words.ShowFriendlyWord();
    } else if (answer == TalkAnswer::No) {
        words.Say(Occasion::PlayerIsRude);
        words.ShowRudeWord();
    }
    return answer;
}

// A coin for Bosun Crake.
TalkAnswer GiveCoin(const PlayerWords& words, TalkAnswer answer) {
    constexpr int32_t hasCoin = 0x20; // of his own flags
    if (answer == TalkAnswer::No) return words.Refuse(PlayerGivesNothing);
    if (answer == TalkAnswer::None) return answer;
    words.ShowYes();
    // The mark is set only after payment, so a second yes before Crake has answered costs no
    // further coin.
    if (words.listener.storyFlags & hasCoin) return answer;
    if (!words.Pay(1)) return words.Refuse(PlayerGivesNothing);
    words.Say(PlayerGivesCoin);
    words.listener.storyFlags |= hasCoin;
    return answer;
}

} // namespace

// The guide's bargain is played by ChapterWithGuide, which learns here which flags, words and
// question belong to this chapter.
AmberChapter::AmberChapter()
    : ChapterWithGuide({.chapter = Number,
                        .met = AmberFlag::MetGuide,
                        .made = AmberFlag::GuideMadeOffer,
                        .paid = AmberFlag::PaidGuide,
                        .introduction = MerrowComesToAmber,
                        .question = Question::GuideInAmber}) {}

bool AmberChapter::Greet(Character& speaker, Character& listener) {
    if (ChapterWithGuide::Greet(speaker, listener)) return true;
    StoryTalk talk(speaker, listener);
    int32_t person = speaker.person;
    if (person == Person::Kolb) return true;
    // Talk between two characters of the town has to be settled above the isPlayer test, which
    // turns away every other listener who isn't the player.
    if (person == Person::Sorrel && listener.person == Person::Pell) {
        talk.Say(NetmakerGrumbles);
        return true;
    }
    if (person == Person::Corden && listener.person == Person::Varr) return Quarrel(talk);
    if (!listener.isPlayer) return false;
    if (Level().isInn) talk.Set(AmberFlag::WentUnarmed);
    switch (person) {
    case Person::Bode:
        // The crossing is spoken of only on request, but true is returned either way, so his
        // silence counts as handled.
        if (talk.IsAsked()) talk.SayInTurn(BodeSpeaksOfCrossing);
        return true;
    case Person::Ansel:
        if (talk.IsAsked()) talk.Say({CompanionIsHurt, 1});
        return true;
    case Person::Hale: return TalkOfHale(talk);
    case Person::Crake: return TalkOfCrake(talk);
    case Person::Wick: return TalkOfWick(talk);
    case Person::Thane: return TalkOfThane(talk, false);
    case Person::Reeve: return TalkOfReeve(talk);
    case Person::Tom: return TalkOfTom(talk);
    case Person::Ivo: return TalkOfIvo(talk);
    case Person::OldBirdie: return TalkOfBirdie(talk);
    case Person::Orr: talk.SayInTurn(OrrCountsCrates); return true;
    default: return false;
    }
}

bool AmberChapter::FaceOffender(Character& speaker, Character& listener) {
    if (ChapterWithGuide::FaceOffender(speaker, listener)) return true;
    StoryTalk talk(speaker, listener);
    if (speaker.person == Person::Kolb) return true;
    if (!listener.isPlayer) return false;
    switch (speaker.person) {
    case Person::Hale:
        // Hale returns to his usual talk only after an apology, and the offence is forgiven first.
        if (!talk.Apologizes()) {
            talk.Say(AnswersSharply);
            return true;
        }
        talk.Forgive();
        return TalkOfHale(talk);
    case Person::Crake:
        if (talk.Apologizes()) {
            talk.Forgive();
            talk.Say(talk.Has(AmberFlag::CrakeGaveKnife) ? CrakeIsFriendly : CrakeIsCivil);
        } else if (Random().RandomInt(10) < 4) {
            talk.Say(CrakeSendsAway);
        } else {
            talk.Say(CrakeTurnsAway);
        }
        return true;
    case Person::Lodd:
    case Person::Dace:
        // Without an apology the false leaves the offence unanswered here.
        if (!talk.Apologizes()) return false;
        talk.Say(SmugglersAreCivil);
        return true;
    case Person::Pell:
    case Person::Sorrel: return DisturbNetmakers(talk);
    case Person::Thane: return TalkOfThane(talk, true);
    case Person::Reeve: return ReeveTurnsAway(talk);
    case Person::Tom:
    case Person::Ivo:
        if (talk.Apologizes()) talk.Forgive();
        if (speaker.person == Person::Tom) talk.Say(TomSendsForDrawing);
        else if (!talk.SayOnce(AmberFlag::MetIvo, IvoGreets)) talk.Say(IvoWantsNoTrouble);
        return true;
    case Person::Orr: talk.Say(OrrWantsNoTrouble); return true;
    default: return false;
    }
}

void AmberChapter::HearAnswer(Character& character, Question question, TalkAnswer answer) {
    ChapterWithGuide::HearAnswer(character, question, answer);
    PlayerWords words(character);
    // What is passed on is the checked answer, which may differ from the one given: a yes to Tom
    // with no drawing at hand arrives as a refusal.
    if (question == Question::Drawing) words.Answer(ReturnDrawing(words, answer));
    if (question == Question::Work) words.Answer(AnswerReeve(words, answer));
    if (question == Question::Coin) words.Answer(GiveCoin(words, answer));
}

// The ledger moves two talks forward: Hale begins to give his warning, and Wick changes from the
// trader to the ledger.
void AmberChapter::NoteItem(int32_t item) {
    if (item != ItemIndex::Ledger) return;
    Story().SetStoryFlag(AmberFlag::FoundLedger);
    Story().SetStoryFlag(AmberFlag::MetTrader); // its first page names him
}

// Sets the same flag as a greeting in an inn, and so moves Thane past his first lines about the
// signet.
void AmberChapter::NoteUnarmed() {
    Story().SetStoryFlag(AmberFlag::WentUnarmed);
}

// Either of the pair counts, although DisturbNetmakers itself turns only Sorrel hostile.
void AmberChapter::NoteKiller(const Character& killer) {
    bool isNetmaker = killer.person == Person::Pell || killer.person == Person::Sorrel;
    if (isNetmaker) Story().Unlock(Achievement::KilledByNetmakers);
}
