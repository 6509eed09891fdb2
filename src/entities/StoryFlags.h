#pragma once

#include <cstdint>

// What the player has done or learnt in a chapter: Character::storyFlags. They begin anew with each chapter, and
// saves hold them as numbers. A new one takes a bit that is free; each list ends with those.

namespace AmberFlag {
enum : int32_t {
    CrakeAskedForCoin = 1 << 0,
    LacksSignet = 1 << 2,
    MetTrader = 1 << 3, // and heard of his ledger
    FoundLedger = 1 << 4,
    CrakeGaveKnife = 1 << 5,
    GuideMadeOffer = 1 << 6,
    PaidGuide = 1 << 7,
    MetGuide = 1 << 8,
    MetReeve = 1 << 9, // and heard of his crank
    SpokeWithTrader = 1 << 10,
    MetHostess = 1 << 11,
    WentUnarmed = 1 << 12,
    ReeveMadeKey = 1 << 13,
    IvoTalkedOnce = 1 << 14,
    IvoTalkedTwice = 1 << 19,
    IvoTalkedThrice = 1 << 20,
    TomOpenedStore = 1 << 21,
    TomAskedTwice = 1 << 22,
    MetLane = 1 << 23,
    FoundWallWalk = 1 << 24,
    HeardOfOfficer = 1 << 25,
    MetIvo = 1 << 26,
    FoundShip = 1 << 27,
    FoundLanding = 1 << 28,
    TomAskedForDrawing = 1 << 29,
    TraderHasLedger = 1 << 30,
    HandedInSignet = 1 << 31,
    // free: 1, 15 to 18
};
} // namespace AmberFlag

namespace BirchFlag {
enum : int32_t {
    MetAbbot = 1 << 0,
    FoundPassport = 1 << 2,
    GaveAbbotPassport = 1 << 3,
    HasCompanion = 1 << 4,
    GuideMadeOffer = 1 << 6,
    PaidGuide = 1 << 7,
    MetGuide = 1 << 8,
    PaidNovice = 1 << 10,
    NoviceAskedForMoney = 1 << 11,
    MetTrader = 1 << 12,
    WentUnarmed = 1 << 13,
    AbbotWantsPassport = 1 << 15,
    HeardOfBellringers = 1 << 16,
    AbbotAskedForPassport = 1 << 17,
    EnteredBellHouse = 1 << 18,
    HeardOfBellHouse = 1 << 19,
    HeardOfPilgrim = 1 << 20,
    AbbotFearsWorst = 1 << 21,
    AbbotWantsProof = 1 << 22,
    AbbotGaveKey = 1 << 23,
    WasRefused = 1 << 24, // by somebody who waits for the abbot's word
    HoltDied = 1 << 25,
    BrayDied = 1 << 26,
    DoorIsOpen = 1 << 27, // behind which the passport lies
    SawNovice = 1 << 28,
    SawFirstMachine = 1 << 29,
    MachinesLackCoil = 1 << 30,
    SawSecondMachine = 1 << 31,
    // free: 1, 5, 9, 14
};
} // namespace BirchFlag

namespace CopperFlag {
enum : int32_t {
    HeardOfStore = 1 << 0, // of the paymaster
    MetPaymaster = 1 << 1,
    FoundTelegram = 1 << 2,
    SawStore = 1 << 3,
    LuneDied = 1 << 4,
    BessComplained = 1 << 7,
    GuideMadeOffer = 1 << 8,
    PaidGuide = 1 << 9,
    MetGuide = 1 << 10,
    HeardOfDunn = 1 << 11,
    HeardOfWages = 1 << 12,
    ToveJoined = 1 << 13,
    HeardOfTelegram = 1 << 14,
    MetForeman = 1 << 15,
    ForemanProvokedOnce = 1 << 16,
    ForemanProvokedTwice = 1 << 17,
    ForemanProvokedThrice = 1 << 18,
    ForemanRefusedOnce = 1 << 19,
    ForemanRefusedTwice = 1 << 20,
    ForemanRefusedThrice = 1 << 21,
    DunnGaveKey = 1 << 22,
    DunnDied = 1 << 23,
    ToveDied = 1 << 24,
    DunnHasTelegram = 1 << 25,
    BessJoined = 1 << 26,
    ForemanLeft = 1 << 27,
    MetTrader = 1 << 28,
    SentToDunn = 1 << 29,
    SentToPaymaster = 1 << 30,
    MillLacksFuse = 1 << 31,
    // free: 5, 6
};
} // namespace CopperFlag

namespace DuneFlag {
enum : int32_t {
    PaidGuide = 1 << 0,
    MetGuide = 1 << 1,
    GuideMadeOffer = 1 << 2,
    HeardOfFarid = 1 << 3, // only a place of a map could tell
    BezTalkedOnce = 1 << 4,
    BezTalkedTwice = 1 << 5,
    MetYusra = 1 << 6,
    MetTrader = 1 << 7,
    FaridDied = 1 << 8,
    FaridRefusedOnce = 1 << 9,
    FaridRefusedTwice = 1 << 10,
    FaridAgrees = 1 << 11,
    DaliaGaveKey = 1 << 12,
    MetDalia = 1 << 13,
    SawRaiders = 1 << 14,
    HeardOfDalia = 1 << 15,
    HeardOfCistern = 1 << 16,
    NoorTalked = 1 << 17,
    HeardOfSand = 1 << 18,
    HeardOfTemple = 1 << 19,
    YusraHides = 1 << 20,
    DaliaAwaitsNews = 1 << 21,  // Farid died after she had told of him
    FaridDiedUnknown = 1 << 22, // and before
    FaridJoined = 1 << 23,
    MetRaiderLeader = 1 << 24,
    // free: 25 to 31
};
} // namespace DuneFlag

namespace EmberFlag {
enum : int32_t {
    MetSabo = 1 << 0,
    SaboToldMore = 1 << 1,
    MetRiva = 1 << 2,
    HeardOfValveHandle = 1 << 3,
    MetTrader = 1 << 4,
    MetKeepers = 1 << 5,
    FoundObservatory = 1 << 6,
    FoundPump = 1 << 7,
    FreedPim = 1 << 8,
    PimToldOfCart = 1 << 9,
    // free: 10 to 31
};
} // namespace EmberFlag

namespace FjordFlag {
enum : int32_t {
    PaidGuide = 1 << 0,
    MetGuide = 1 << 1,
    GuideMadeOffer = 1 << 2,
    BehindSilentLine = 1 << 3, // where shots are heard by nobody who minds
    BeyondSilentLine = 1 << 4,
    GuardsHeardShot = 1 << 5,
    MetTrader = 1 << 6,
    MetPrisoners = 1 << 7,
    HeardOfGuards = 1 << 8,
    HeardOfKnife = 1 << 9,
    AlphaDied = 1 << 10, // the three guards
    BravoDied = 1 << 11,
    CarrowDied = 1 << 12,
    PrisonersJoined = 1 << 13,
    PrisonersWantMoney = 1 << 14,
    PrisonersComplained = 1 << 15,
    StenRepeatedOffer = 1 << 16,
    StenMadeOffer = 1 << 17,
    BoughtBrassKey = 1 << 18,
    MetSten = 1 << 19,
    GaleTalked = 1 << 20,
    HeardOfBrassKey = 1 << 21,
    HeardOfLift = 1 << 22,
    MetVillagers = 1 << 23,
    StenTalked = 1 << 24,
    CrossedSilentLine = 1 << 25,
    AlphaDiedQuietly = 1 << 26, // by the quiet pistol
    BravoDiedQuietly = 1 << 27,
    CarrowDiedQuietly = 1 << 28,
    FreedPrisonersQuietly = 1 << 30,
    SawBrassLock = 1 << 31,
    // free: 29
};
} // namespace FjordFlag
