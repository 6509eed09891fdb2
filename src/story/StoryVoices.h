/*
 * Names stretches of spoken lines, so that a scene asks for an occasion instead of numbers: a
 * constant joins a voice with a first line and, where several will do, a count. Stretches may
 * overlap, so one text can be heard under several names, and some voices are shared by several
 * people. TalkPieces.cpp gives some of the player's answers by the same numbers directly, so both
 * have to change together. The lines about objectives work differently: StoryLine numbers them,
 * and StoryLineVoices has the speaker and the sound for each number.
 */
#pragma once

#include "entities/CharacterNames.h"
#include "world/speech/Occasions.h"

// What only the story's people say, besides the words that everybody uses: a name for a line, or for several of which
// one is said. ReeveIsBusy are three of his, from line 17 on: the texts "reeve_17" to "reeve_19".
namespace Saying {

// --- Several chapters

inline constexpr Lines LeaveMeAlone{Challenge, 23};
// HirePrices holds more than prices: this line is also the first that OpenerWaitsForAbbot may
// pick, and 11 to 18 go to the people of the abbey below.
inline constexpr Lines IsNeededHere{HirePrices, 10};
inline constexpr Lines CallsForHelp{Challenge, 25};
inline constexpr Lines AnswersSharply{ToStranger, 0, 11};
inline constexpr Lines LosesPatience{ToPest, 0, 17};
// GiveCoin and PayDebt refuse with this line by its number, both for a plain no and for a yes that
// the purse can't cover.
inline constexpr Lines PlayerGivesNothing{Challenge, 6};

inline constexpr Lines PlayerAgrees{Agreement, 0, 2};
// AnswerGuide has these for a no. PayDebt says one as well when the answer was yes but the money
// is short, before the refusal itself.
inline constexpr Lines PlayerDeclines{Refusal, 0, 2};

inline constexpr Lines NetmakerGrumbles{Grumbling, 0, 11};
inline constexpr Lines BellringerGrumbles{Grumbling, 0, 10};
inline constexpr Lines MaudGetsMoney{OfMaud, 0};

inline constexpr Lines MerrowComesToAmber{OfMerrow, 0};
inline constexpr Lines MerrowComesToAbbey{OfMerrow, 17};
inline constexpr Lines MerrowComesToDesert{OfMerrow, 18};
inline constexpr Lines MerrowComesToWorks{OfMerrow, 19};
inline constexpr Lines MerrowComesToFjord{OfMerrow, 20};
inline constexpr Lines MerrowOffersHelp{OfMerrow, 1, 3};
inline constexpr Lines MerrowWantsTwenty{OfMerrow, 5};
inline constexpr Lines MerrowWantsThirty{OfMerrow, 6};
inline constexpr Lines MerrowSeesEmptyPurse{OfMerrow, 7, 2};
inline constexpr Lines MerrowAsksAgain{OfMerrow, 9};
inline constexpr Lines MerrowOpensDoors{OfMerrow, 10};
inline constexpr Lines MerrowSpeaksOfHisTrade{OfMerrow, 12};
inline constexpr Lines MerrowSpeaksOfDoors{OfMerrow, 23, 2};
// The same line as MerrowSpeaksOfHisTrade, so a new text for 12 is heard on both occasions.
inline constexpr Lines MerrowWaits{OfMerrow, 12};
inline constexpr Lines MerrowIsReserved{OfMerrow, 13, 2};
inline constexpr Lines MerrowIsShotAt{OfMerrow, 21, 2};
inline constexpr Lines MerrowIsRefused{OfMerrow, 13, 3};

// --- Amber

inline constexpr Lines CrakeBegs{Challenge, 4};
inline constexpr Lines CrakeBegsAgain{Challenge, 9};
// GiveCoin says it by number, and only after the coin has left the purse.
inline constexpr Lines PlayerGivesCoin{Challenge, 5};
inline constexpr Lines CrakeGetsCoin{Challenge, 7};
inline constexpr Lines CrakeIsRefused{Challenge, 8};
inline constexpr Lines CrakeSeesWeapon{Challenge, 0, 3};
inline constexpr Lines CrakeTurnsAway{Challenge, 23, 2};
inline constexpr Lines CrakeDespisesPlayer{Challenge, 24};
inline constexpr Lines CrakeSendsAway{Challenge, 29};
inline constexpr Lines CrakeIsFriendly{OfCrake, 0, 4};
inline constexpr Lines CrakeIsCivil{OfCrake, 1, 3};

inline constexpr Lines NetmakersWantPeace{Challenge, 12, 3};
inline constexpr Lines SorrelThreatensPell{Challenge, 15};
inline constexpr Lines SorrelAttacks{Challenge, 16, 2};

// An array, because 7, 16 and 11 don't adjoin and a single Lines can only hold an unbroken run.
inline constexpr Lines CordenScolds[] = {{ToPest, 7}, {ToPest, 16}, {ToPest, 11}};
inline constexpr Lines CordenAttacks{ToPest, 14};

inline constexpr Lines SmugglersAreCivil{Greeting, 9, 5};

inline constexpr Lines KolbMutters{OfKolb, 0, 6};
inline constexpr Lines KolbMuttersAtPlayer{OfKolb, 0, 9};
inline constexpr Lines KolbIsAnnoyed{OfKolb, 6, 7};
// Chosen by the number of the approach and not by chance. Wanderer::Mutter asks for 1 to 3 here;
// the fourth approach brings the attack.
inline constexpr Lines KolbWarns{OfKolb, 10, 5}; // once for each approach

inline constexpr Lines ReeveSeesCrank{OfReeve, 0};
inline constexpr Lines ReeveIsBroughtCrank{OfReeve, 1};
inline constexpr Lines ReeveGivesKey{OfReeve, 2};
inline constexpr Lines ReeveMissesCrank{OfReeve, 3};
inline constexpr Lines ReeveOffersKey{OfReeve, 4};
inline constexpr Lines ReeveSpeaksOfCrank{OfReeve, 4, 6};
inline constexpr Lines ReeveSpeaksOfHarbour{OfReeve, 10, 3};
inline constexpr Lines ReeveHasListsToWrite{OfReeve, 13};
inline constexpr Lines ReeveSendsToLock{OfReeve, 14};
inline constexpr Lines ReeveExplainsKey{OfReeve, 14, 2};
inline constexpr Lines ReeveWantsHelp{OfReeve, 17};
inline constexpr Lines ReeveIsBusy{OfReeve, 17, 3};
inline constexpr Lines ReeveAsksForCrank{OfReeve, 22, 3};
inline constexpr Lines ReeveWantsCrank[] = {{OfReeve, 0, 2}, {OfReeve, 3, 7}, ReeveAsksForCrank};
inline constexpr Lines PlayerHandsOverCrank{ToReeve, 0};
inline constexpr Lines PlayerLooksForCrank{ToReeve, 1, 2};

inline constexpr Lines IvoSawLight{OfIvo, 0};
inline constexpr Lines IvoTellsOfSmugglers{OfIvo, 1, 2};
inline constexpr Lines IvoTellsTheWayDown{OfIvo, 3, 2};
inline constexpr Lines IvoSaidNothing{OfIvo, 5};
inline constexpr Lines IvoGreets{OfIvo, 6};
inline constexpr Lines IvoWantsNoTrouble{OfBystanders, 1, 2};
inline constexpr Lines OrrWantsNoTrouble{OfBystanders, 1, 3};
inline constexpr Lines OrrCountsCrates{OfOrr, 0, 3};
inline constexpr Lines BirdieWelcomes{OfBirdie, 0};
inline constexpr Lines BirdieSpeaksOfClock{OfBirdie, 1};
inline constexpr Lines BirdieSpeaksOfOfficers{OfBirdie, 2};
inline constexpr Lines BirdieSpeaksOfSignet{OfBirdie, 3};
inline constexpr Lines BirdieSpeaksOfSteamer{OfBirdie, 4};
inline constexpr Lines BirdieSpeaksOfBed{OfBirdie, 5};

inline constexpr Lines TomGetsDrawing{OfBystanders, 4, 2};
inline constexpr Lines TomAsksForDrawing{OfBystanders, 8, 2};
inline constexpr Lines TomIsRefused{OfBystanders, 10, 2};
inline constexpr Lines TomSendsForDrawing{OfBystanders, 12, 2};
inline constexpr Lines TomIsGrateful{OfBystanders, 14, 2};
inline constexpr Lines PlayerGivesDrawing{ToTom, 0};
// ReturnDrawing says it by number in three cases: the answer is no, the drawing isn't carried, or
// it has been handed over already.
inline constexpr Lines PlayerHasNoDrawing{ToTom, 1};

inline constexpr Lines BodeSpeaksOfCrossing{OfBode, 0, 4};
inline constexpr Lines HaleTellsOfTheft{OfHale, 0, 6};
inline constexpr Lines HaleGivesWarning{OfHale, 4, 3};
inline constexpr Lines HaleSeesWeapon{OfHale, 7, 2};
inline constexpr Lines HaleMissesHisLanterns{OfHale, 9};
inline constexpr Lines HaleSeesHisLanterns{OfHale, 10};
inline constexpr Lines WatchSeesPrisoner{OfPrisonWatch, 0};

inline constexpr Lines ThaneWasRobbed{OfThane, 0, 4};
inline constexpr Lines ThaneSpeaksOfSignet{OfThane, 0, 8};
inline constexpr Lines ThaneWantsSignet{OfThane, 4, 6};
inline constexpr Lines ThaneSendsToReeve{OfThane, 10, 3};
inline constexpr Lines ThaneGetsSignet{OfThane, 20};
inline constexpr Lines ThaneMissesKolb{OfThane, 13, 2};
inline constexpr Lines ThaneThreatens{OfThane, 15, 5};

inline constexpr Lines WickSpeaksOfTrader{OfWick, 0, 8};
inline constexpr Lines WickSpeaksOfLedger{OfWick, 2, 6};
inline constexpr Lines WickGivesWarning{OfWick, 5, 3};
inline constexpr Lines WickMissesBrill{OfThane, 13};

inline constexpr Lines KrellSeesSignet{OfKrell, 16};

// --- Birch

inline constexpr Lines MirrenGreets{OfMirren, 0};
inline constexpr Lines MirrenTellsOfBellHouse{OfMirren, 1};
inline constexpr Lines MirrenTellsOfPilgrim{OfMirren, 3};
inline constexpr Lines MirrenSendsForPassport{OfMirren, 4};
inline constexpr Lines MirrenIsIndignant{OfMirren, 6, 3};
inline constexpr Lines MirrenSpeaksOfAbbey{OfMirren, 9, 3};
inline constexpr Lines MirrenGivesAdvice{OfMirren, 9, 5};
inline constexpr Lines MirrenSaysFarewell{OfMirren, 12};
inline constexpr Lines MirrenTellsOfBellringers{OfMirren, 13};
inline constexpr Lines MirrenTellsOfCell{OfMirren, 14};
inline constexpr Lines MirrenGetsPassport{OfMirren, 15};
inline constexpr Lines MirrenGivesKey{OfMirren, 16};
inline constexpr Lines MirrenWantsProof{OfMirren, 18};
inline constexpr Lines MirrenAsksForPassport{OfMirren, 19};

inline constexpr Lines AldousTellsOfSwitches{OfAldous, 0, 2};
inline constexpr Lines AldousTellsSecret{OfAldous, 0, 3};
inline constexpr Lines AldousWhispers{OfAldous, 0, 5};
inline constexpr Lines AldousNeedsMoney{OfAldous, 6};
inline constexpr Lines AldousBegs{OfAldous, 8, 2};
inline constexpr Lines AldousThanks{OfAldous, 11};
inline constexpr Lines AldousObeys{OfAldous, 12, 5};
inline constexpr Lines AldousIsShocked{OfAldous, 17, 8};

// The stretches of this voice adjoin without a gap: 0 to 9 here, Ulm's at 10, Odo's from 11, and
// so on to Asa's at 26. A longer one would run into the words of the next person.
inline constexpr Lines AbbeyIsSilent{OfAbbeyPeople, 0, 10};
inline constexpr Lines AbbeyWaitsForAbbot{HirePrices, 11, 3};
inline constexpr Lines UlmTellsOfCandles{OfAbbeyPeople, 10, 1};
inline constexpr Lines OdoMissesHisBells{OfAbbeyPeople, 11, 3};
inline constexpr Lines MaudMissesHerBells{OfAbbeyPeople, 14, 2};
inline constexpr Lines TolanTellsOfShelves{OfAbbeyPeople, 16, 4};
inline constexpr Lines EwaldTellsOfFinch{OfAbbeyPeople, 20, 2};
inline constexpr Lines GessTellsOfGate{OfAbbeyPeople, 22, 1};
inline constexpr Lines WennaTellsOfBell{OfAbbeyPeople, 23, 1};
inline constexpr Lines RuskTellsOfNights{OfAbbeyPeople, 24, 2};
inline constexpr Lines AsaTellsOfPilgrims{OfAbbeyPeople, 26, 1};
inline constexpr Lines OpenerWaitsForAbbot{HirePrices, 10, 4};
inline constexpr Lines OpenerLeavesItToOther{HirePrices, 18};
inline constexpr Lines HoltOffersHelp{HirePrices, 14};
inline constexpr Lines HoltOpensDoor{HirePrices, 15};
inline constexpr Lines BrayOffersHelp{HirePrices, 16};
inline constexpr Lines BrayOpensDoor{HirePrices, 17};

// --- Copper

inline constexpr Lines BrandtStopsPlayer{OfBrandt, 0};
inline constexpr Lines BrandtIsProvoked{OfBrandt, 1, 4};
inline constexpr Lines BrandtIsImpressed{OfBrandt, 5};
inline constexpr Lines BrandtSendsToPaymaster{OfBrandt, 6};
inline constexpr Lines BrandtKnowsPaymasterIsDead{OfBrandt, 9};
inline constexpr Lines BrandtSendsAway{OfBrandt, 7};
inline constexpr Lines BrandtAttacks{OfBrandt, 8};
inline constexpr Lines BrandtCallsHisMen{OfBrandt, 10};
inline constexpr Lines BrandtIsBetrayed{OfBrandt, 11};
inline constexpr Lines HagenIsFree{OfHagen, 0};

inline constexpr Lines QuintIntroducesHimself{OfQuint, 0};
inline constexpr Lines QuintTellsOfStrike{OfQuint, 1};
inline constexpr Lines QuintTellsOfStore{OfQuint, 2};
inline constexpr Lines QuintTellsOfTelegram{OfQuint, 3, 6};
inline constexpr Lines QuintIsGrateful{OfQuint, 9, 7};
inline constexpr Lines QuintSendsToDunn{OfQuint, 23};
inline constexpr Lines QuintIsAngry{OfQuint, 16, 3};
inline constexpr Lines QuintCallsCloser{OfQuint, 22};

// Both Dunns share a voice: 0 to 4, 14 and 15 go to the younger one, and 5, 6, 12 and 13 to the
// other.
inline constexpr Lines YoungerDunnSpeaksOfStrike{OfDunn, 0, 5};
inline constexpr Lines YoungerDunnSpeaksOfMill{OfDunn, 0, 4};
inline constexpr Lines YoungerDunnSpeaksOfWork{OfDunn, 1, 2};
inline constexpr Lines YoungerDunnIsHappy{OfDunn, 14, 2};
inline constexpr Lines DunnGetsTelegram{OfDunn, 5};
inline constexpr Lines DunnIsGrateful{OfDunn, 6};
inline constexpr Lines DunnWaitsForTelegram{OfDunn, 12, 2};

inline constexpr Lines ToveWaitsForDunn{OfTove, 0};
inline constexpr Lines ToveWaitsForTelegram{OfTove, 0, 2};
inline constexpr Lines ToveSendsForTelegram{OfTove, 2};

inline constexpr Lines JannSpeaksOfWork{OfJann, 0, 5};

inline constexpr Lines BessWaitsForDunn{OfBess, 0, 3};
inline constexpr Lines BessWantsWages{OfBess, 3};
inline constexpr Lines BessHearsOfTelegram{OfBess, 3, 2};
inline constexpr Lines BessIsHappy{OfBess, 5, 2};

// --- Dune

inline constexpr Lines DiggerSpeaksOfWork{OfDiggers, 0, 6};
inline constexpr Lines DiggerTellsOfTemple{OfDiggers, 6};
inline constexpr Lines DiggerWarnsOfSand{OfDiggers, 7};
inline constexpr Lines DiggerIsAngry{OfDiggers, 8, 4};

inline constexpr Lines NoorTellsOfCistern{OfNoor, 0};
inline constexpr Lines NoorRefusesWater{OfNoor, 1, 3};
inline constexpr Lines NoorTellsTheWay{OfNoor, 4, 3};

inline constexpr Lines TarekSellsMelons{OfTarek, 0, 4};
inline constexpr Lines SamirSellsBread{OfSamir, 0, 3};
inline constexpr Lines HadiSellsPots{OfHadi, 0, 3};
inline constexpr Lines ImraTellsOfBales{OfImra, 0, 3};

inline constexpr Lines BezTellsOfDalia{OfBez, 0};
inline constexpr Lines BezTellsOfYusra{OfBez, 1};
inline constexpr Lines BezSpeaksOfDesert{OfBez, 2, 4};
inline constexpr Lines BezIsAngry{OfBez, 6, 3};

inline constexpr Lines FaridWasLeftBehind{OfFarid, 0};
inline constexpr Lines FaridWentAlone{OfFarid, 1};
inline constexpr Lines FaridComesAlong{OfFarid, 2};
inline constexpr Lines FaridWontFly{OfFarid, 3};

inline constexpr Lines SimReadsTracks{OfSim, 0, 4};
inline constexpr Lines SimExplainsMines{OfSim, 3};
inline constexpr Lines SimThreatens{OfSim, 4, 4};

inline constexpr Lines YusraRunsAway{OfYusra, 0};
inline constexpr Lines YusraSendsAway{OfYusra, 1};

inline constexpr Lines DaliaMissesFarid{OfDalia, 0};
inline constexpr Lines DaliaForgives{OfDalia, 1, 3};
inline constexpr Lines DaliaDescribesFarid{OfDalia, 4, 3};
inline constexpr Lines DaliaIsAngry{OfDalia, 7, 3};
inline constexpr Lines DaliaHearsThatFaridLives{OfDalia, 10};
inline constexpr Lines DaliaHearsThatFaridDied{OfDalia, 11};
inline constexpr Lines DaliaIsGrateful{OfDalia, 12, 3};

// --- Ember

// The same of both keepers, each in his own words.
struct KeeperWords {
    int32_t voice;
    Lines trouble{voice, 0}, cause{voice, 1}, advice{voice, 2, 4}, anger{voice, 6, 3};
};
inline constexpr KeeperWords SaboSays{OfSabo};
inline constexpr KeeperWords RivaSays{OfRiva};

inline constexpr Lines PimIsFree{OfPim, 0};
inline constexpr Lines PimTellsOfCart{OfPim, 1};

// --- Fjord

inline constexpr Lines StenOffersKey{OfSten, 0, 2};
inline constexpr Lines StenSellsKey{OfSten, 2, 2};
inline constexpr Lines StenExplainsKey{OfSten, 3};
inline constexpr Lines StenIsRefused{OfSten, 4, 3};
inline constexpr Lines StenExpectsSnow{OfSten, 6};
inline constexpr Lines StenSpeaksOfHimself{OfSten, 6, 3};
inline constexpr Lines StenIsAngry{OfSten, 9, 3};
// BuyBrassKey says this line and the next by number. Its price of 50 stands there, so a new price
// needs a look at this text as well.
inline constexpr Lines PlayerPaysFifty{ToSten, 0};
inline constexpr Lines PlayerBuysNothing{ToSten, 1};

// The same of both prisoners.
struct PrisonerWords {
    int32_t voice;
    Lines greeting{voice, 0, 3}, ofGuards{voice, 3}, ofShots{voice, 4}, reproach{voice, 7, 2}, thanks{voice, 9, 2},
        plea{voice, 11}, price{voice, 12};
};
inline constexpr PrisonerWords BriskSays{OfBrisk};
inline constexpr PrisonerWords JuteSays{OfJute};

inline constexpr Lines VolunteerComesAlong{OfVolunteers, 0, 4};
inline constexpr Lines VolunteerGivesAdvice{OfVolunteers, 4, 6};
inline constexpr Lines VolunteerSendsToPrisoners{OfVolunteers, 6, 2};

inline constexpr Lines GaleFrozeWheel{OfGale, 0};
inline constexpr Lines GaleSpeaksOfLift{OfGale, 1, 3};
inline constexpr Lines GaleIsAfraid{OfGale, 4, 3};

// --- Home

inline constexpr Lines NadirIsAtHome{OfNadir, 0, 2};

} // namespace Saying

// What somebody says about an objective, counted from 1: line 3 has the text "story_3".
enum class StoryLine {
    // Counting from 1 makes the place in StoryLineVoices the value less one: Telegram is 8 and
    // finds entry 7, the Traveller with sound 1252.
    NoSignet = 1,
    ScoutIsDead,
    PartIsMissing,
    OneCoilForBoth,
    Raiders,
    CoilBurntThrough,
    HandleIsMissing,
    Telegram,
    QuietPlease, // Brisk's words; Jute has others, which come next
    // Set by hand, because counting on would give 10, which is Jute's version of QuietPlease. His
    // version of this one is 12.
    ShotHeard = 11,
};

// Who says it, from the first line on, and its number among the sounds.
struct StoryLineVoice {
    int32_t speaker, sound;
};
// In the order of StoryLine, one entry for each line from 1 to 12. The last four alternate between
// Brisk and Jute, so Jute's version is one further on: 9 is Brisk with 1045, 10 is Jute with 1133.
// An entry put in before the end shifts the later ones, and StoryLine and the texts have to move
// with it.
inline constexpr StoryLineVoice StoryLineVoices[] = {
    {Person::Thane, 1236},     {Person::Traveller, 1237}, {Person::Traveller, 1239}, {Person::Traveller, 1240},
    {Person::Traveller, 1247}, {Person::Traveller, 1248}, {Person::Traveller, 1250}, {Person::Traveller, 1252},
    {Person::Brisk, 1045},     {Person::Jute, 1133},      {Person::Brisk, 1042},     {Person::Jute, 1130},
};
