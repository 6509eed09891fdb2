#pragma once

#include "entities/Entity.h"
#include "foundation/Vector.h"
#include "objects/trader/TraderCatalogue.h"

#include <array>
#include <string_view>

enum class SpeakerFace : int32_t;

// One of the 17 models that make up the trader's menu.
class ScreenPart : public Entity {
public:
    static constexpr int32_t Kind = 293;

    ScreenPart();
};

// The trader of a shop map. On such a map the player doesn't walk: his keys move about in the trader's menu.
//
// The menu shows seven categories and the way out, or the offers of one category. An offer that is chosen waits for the
// player's yes or no. The mouse chooses by pointing.
class Trader : public Entity {
public:
    static constexpr int32_t Kind = 68;

    Trader(const MapKeys& keys);

    // A new visit begins.
    void BeginVisit();
    void Think();

    // What the player's keys do there.
    void Buy(PlayerCharacter& player);
    void Decline();
    void Confirm(PlayerCharacter& player);
    void MoveSelection(PlayerCharacter& player, int32_t step);
    void ShowOffers(PlayerCharacter& player, bool show);
    // Whatever the menu is on, also while he greets.
    void Leave(PlayerCharacter& player);

    // Not while he greets or says goodbye; a click, which keeps him for one step, does not count.
    bool Listens() const;
    // What his menu is on: a category, from 1 on, or one of its offers.
    int32_t ChosenCategory() const { return category; }
    const TraderOffer* ChosenOffer() const { return showsOffers && !Selected().item.empty() ? &Selected() : nullptr; }
    bool HasChosenInStore() const { return HasInStore(Selected()); }

private:
    // The tables of what he says; texts and sounds are named by table and line.
    enum LineTable : int32_t {
        Sold,
        Ammunition,
        Reply,
        HealingOffer,
        Upgrade,
        Browsing,
        HealthComment,
        Armour,
        Tables
    };
    static constexpr int32_t LongestTable = 22;
    // Lines of the table Reply. Some have a second one of the same meaning behind them.
    static constexpr int32_t SendsBeggarForLedger = 0, SendsForLedger = 1, AsksForLedger = 2, GivesPistolForLedger = 4,
                             Farewell = 6, FirstRefusal = 8, TooDear = 11, NotInStore = 12, HasIt = 14, HasEnough = 16,
                             IsHealthy = 17, ThanksForLedger = 18, Welcome = 21;
    // Of the table HealthComment.
    static constexpr int32_t SeesBlood = 0, SeesWeakness = 1, SeesTiredness = 2, SeesDying = 3, SeesHealth = 4;

    const TraderOffer& Selected() const { return OfferAt(place); }
    const TraderOffer& OfferAt(int32_t row) const { return GetTraderOffer(category - 1, row - 1); }
    bool HasInStore(const TraderOffer& offer) const;
    // The last two rows are an empty shelf and the way out.
    bool HasOffers() const { return category <= TraderCategory::Count; }
    bool IsReady() const;
    void SetBusy(float seconds);
    void Click(PlayerCharacter& player) const;
    void DropPurchase();
    void Regret();
    void ConfirmExit();
    void LeaveThroughExit();

    // Purchases.cpp: whether the player may have what he chose. The trader says why, or praises it.
    bool ValidateSelection(PlayerCharacter& player);
    bool ValidateWeapon(const PlayerCharacter& player);
    bool ValidateUpgrade(const PlayerCharacter& player);
    bool ValidateAmmunition(PlayerCharacter& player);
    bool ValidateArmour(const PlayerCharacter& player);
    void GiveSelectedItem(PlayerCharacter& player);

    // TraderTalk.cpp
    static SpeakerFace FaceOf(LineTable table, int32_t line);
    void Say(LineTable table, int32_t line);
    // The line or the next one, whichever he hasn't said for longer.
    void SayOneOfTwo(LineTable table, int32_t line);
    void SayHealthComment(const PlayerCharacter& player);
    void Greet(PlayerCharacter& player);
    void GreetInFirstChapter(PlayerCharacter& player);
    void GiveLater(PlayerCharacter& player, int32_t item);

    // TraderScreen.cpp
    // What the man behind the counter does: frames of his model.
    struct Gesture {
        int32_t first = 0, last = 0;
    };
    static constexpr Gesture Praises{1, 25}, Serves{26, 50}, Refuses{51, 64};
    void Begin(Gesture gesture);
    void MoveMan();
    struct MenuPlace {
        bool isOffer = false;
        int32_t row = 0; // 0: none
        bool operator==(const MenuPlace&) const = default;
    };
    void BuildScreen(std::string_view man);
    void UpdateScreen();
    void FollowPointer(PlayerCharacter& player);
    MenuPlace PlaceUnderPointer() const;
    Vector2 PlaceOnScreen(float left, float height) const;
    void RollPictures();
    void ShowPrice(int32_t price);
    void ShowDigit(size_t part, int32_t digit);

    int32_t shop = 0; // which of the two kinds
    bool showsOffers = false;
    int32_t category = 1, place = 1; // from 1 on
    MenuPlace pointed;
    bool chosenByKeys = false;  // since the pointer has moved
    bool openedByClick = false; // and nothing has been chosen since
    bool purchasePending = false, exitPending = false;
    float busyUntil = 0;
    float greetingTime = 0; // 0: done
    float exitTime = 0;     // when he is let out
    int32_t announcedItem = 0;
    float announcementTime = 0;
    std::array<std::array<float, LongestTable>, Tables> lastSaid{};
    std::array<EntityRef, 17> screen;
};
