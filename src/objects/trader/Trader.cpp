/*
 * Runs a visit to the trader: keys and pointer move a selection, and a timer does what has to
 * wait. The input methods share category, place, showsOffers and purchasePending. A purchase takes
 * two confirmations, the first to check the offer and the second to pay, and changing the
 * selection in between drops it. Think runs about ten times a second and compares the level's time
 * with the greeting, exit and announcement times, where 0 means that nothing is due.
 */
#include "objects/trader/Trader.h"

#include "assets/sounds/ThingSounds.h"
#include "combat/items/ItemDef.h"
#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "foundation/RandomNumbers.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"
#include "world/EntityWorld.h"
#include "world/sound/SoundSystem.h"

namespace {

constexpr int32_t MenuRows = 8;
constexpr int32_t WayOut = MenuRows; // the last category is the door
constexpr float OneStep = StepSeconds;

int32_t Wrap(int32_t row) {
    // Steps past one end come out at the other: 0 gives 8 and 9 gives 1. Offers have eight places
    // too, so one rule serves both boards.
    return row < 1 ? MenuRows : row > MenuRows ? 1 : row;
}

} // namespace

Trader::Trader(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    shop = keys.Int("shop", 1);
    BuildScreen(keys.Text("clothes", "harbour"));
    greetingTime = Level().levelTime + 2;
    ScheduleThink<&Trader::Think>(OneStep);
}

void Trader::BeginVisit() {
    showsOffers = purchasePending = exitPending = false;
    category = place = 1;
    pointed = {};
    chosenByKeys = true; // what is lit at first, too
    exitTime = 0;
    // Made at 1, the trader greets at 3 even if the visit begins at 1.5; when a later visit begins
    // at 40, he greets at 40.1.
    greetingTime = std::max(greetingTime, Level().levelTime + 0.1f); // on the first visit he takes his time
    ShowInHud(News::HudShown{false});
}

void Trader::Think() {
    PlayerCharacter& player = *Player();
    float now = Level().levelTime;
    if (greetingTime != 0 && now >= greetingTime) Greet(player);
    if (exitTime != 0 && now >= exitTime) {
        exitTime = 0;
        // The keys may have moved off the way out since the goodbye; then nobody is let out.
        if (category == WayOut) LeaveThroughExit();
    }
    if (announcementTime != 0 && now >= announcementTime) {
        announcementTime = 0;
        ItemTable::Find(announcedItem)->Announce(player);
    }
    if (IsReady() && exitTime == 0) FollowPointer(player); // who leaves may look back
    UpdateScreen();
    ScheduleThink<&Trader::Think>(0.1f);
}

bool Trader::IsReady() const {
    return Level().levelTime > busyUntil;
}

bool Trader::Listens() const {
    // A click at time t makes him busy until t plus one step. Two steps reach beyond that, so he
    // still listens although IsReady says no.
    return Level().levelTime + 2 * OneStep > busyUntil;
}

void Trader::SetBusy(float seconds) {
    busyUntil = Level().levelTime + seconds;
    // Being busy with something else calls off a goodbye, so ConfirmExit sets exitPending after
    // this call.
    exitPending = false;
}

void Trader::Click(PlayerCharacter& player) const {
    Sound().Play(ThingSound::Click, &player);
}

void Trader::DropPurchase() {
    if (purchasePending) Regret();
}

void Trader::Regret() {
    purchasePending = false;
    Say(Sold, 3 + Random().RandomInt(3));
}

void Trader::Buy(PlayerCharacter& player) {
    if (!purchasePending) return;
    SetBusy(OneStep);
    // Cleared before the purse is looked at, so after a refusal for lack of money the offer has to
    // be chosen anew.
    purchasePending = false;
    int32_t& purse = player.Record().carried.money; // `money` is the trader's own
    if (purse < Selected().price) {
        Say(Reply, TooDear);
        return Begin(Refuses);
    }
    Say(Sold, Random().RandomInt(3));
    Begin(Serves);
    purse -= Selected().price;
    GiveSelectedItem(player);
}

void Trader::Decline() {
    if (!IsReady()) return;
    SetBusy(OneStep);
    Regret();
}

void Trader::Confirm(PlayerCharacter& player) {
    if (!IsReady()) return;
    FollowPointer(player); // or who is quick gets the row before
    const bool clicks = Input().Button(PlayerAction::Attack).PressedThisFrame();
    const bool clicksBeside = clicks && pointed.row == 0;
    // Beside both boards a click confirms what the keys chose, except for the way out; what was
    // chosen by pointing has to be clicked itself.
    if (clicksBeside && (!chosenByKeys || category == WayOut)) return; // nobody leaves by mistake
    const bool clicksCategory = clicks && pointed.row != 0 && !pointed.isOffer;
    if (openedByClick && clicksCategory) return; // or clicking on would buy the first offer
    if (category != WayOut && !purchasePending && !showsOffers) {
        if (!HasOffers()) return Click(player);
        ShowOffers(player, true);
        // Set after ShowOffers, which clears it.
        openedByClick = clicksCategory;
        return;
    }
    Click(player);
    if (category == WayOut) return ConfirmExit();
    const bool isOwed = greetingTime != 0 && player.Record().carried.Has(ItemIndex::Ledger);
    if (isOwed) return Greet(player); // or who is quick pays for what he is about to be given
    if (purchasePending) return Buy(player);
    SetBusy(OneStep);
    purchasePending = ValidateSelection(player);
    if (!purchasePending) Begin(Refuses);
}

// He says goodbye, and the door opens. Who asks again after his words goes at once.
void Trader::ConfirmExit() {
    constexpr float goodbye = 3.5f, words = 2;
    if (exitPending) {
        if (IsReady()) LeaveThroughExit();
        return;
    }
    // Asked at 10, he is busy until 12 and opens the door at 13.5; asked again in between, he
    // opens it at once.
    exitTime = Level().levelTime + goodbye;
    SetBusy(words);
    Say(Reply, Farewell);
    exitPending = true;
}

void Trader::MoveSelection(PlayerCharacter& player, int32_t step) {
    if (!IsReady()) return;
    Click(player);
    openedByClick = false;
    chosenByKeys = true;
    int32_t& row = showsOffers ? place : category;
    row = Wrap(row + step);
    DropPurchase();
}

void Trader::ShowOffers(PlayerCharacter& player, bool show) {
    if (!IsReady() || (show && !HasOffers())) return;
    Click(player);
    showsOffers = show;
    openedByClick = false;
    chosenByKeys = true;
    if (show) place = 1;
    DropPurchase();
}

void Trader::Leave(PlayerCharacter& player) {
    Click(player); // also while he speaks
    // Cleared directly, since DropPurchase would have him speak his regret just before the
    // farewell.
    showsOffers = purchasePending = false;
    category = WayOut;
    greetingTime = 0; // nobody is welcomed as he goes
    ConfirmExit();
}

void Trader::LeaveThroughExit() {
    if (Entity* exit = World().FindByKind(Kinds::RepeatingVolume)) exit->BeTouched(Player());
}
