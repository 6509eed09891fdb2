/*
 * Fetches and buys what keeps the scripted player going. Gather, HealUp and Loot each look for the
 * nearest thing that passes their test, hand it to Take and look again until nothing passes. They
 * share notes by map and slot: Gather writes down the first aid it leaves, HealUp goes back for
 * it, and Loot shuns the guns it couldn't get. StockUp decides what to buy, and Buy works the
 * trader's menu with command lines.
 */
#include "support/player/PlayersSupplies.h"

#include "combat/items/ItemTable.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "objects/trader/Trader.h"
#include "objects/trader/TraderCatalogue.h"
#include "player/CommandWords.h"
#include "player/PlayerEntity.h"
#include "support/player/PlayersBody.h"
#include "support/player/PlayersHands.h"
#include "support/player/PlayersWays.h"
#include "support/player/Surroundings.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavNodeSet.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace {

const ItemDef* ItemOf(const Entity& thing) {
    return ItemTable::FindByKind(thing.kindId);
}

bool IsShortWalk(Vector3 place) {
    constexpr int longest = 1100;
    constexpr float sameFloor = 60;
    const NavNode *here = PlayersWays::NodeAt(PlayersBody().position),
                  *there = PlayersWays::NodeAt(place + Vector3{0, 0, 20});
    // A negative nextNode means that no way leads there. The way back must be short too, or he
    // might drop down somewhere and need a long way round.
    const auto isShort = [](const NavNextHop& way) { return way.nextNode >= 0 && way.distance < longest; };
    return here && there && std::abs(there->position.z - place.z) < sameFloor &&
           (here == there || (isShort(here->nextHop[there->index]) && isShort(there->nextHop[here->index])));
}

// Or so close to it that he'd step into it.
bool LiesInFire(const Entity& thing) {
    constexpr float stride = 24;
    constexpr Vector3 around[] = {{}, {stride, 0, 0}, {-stride, 0, 0}, {0, stride, 0}, {0, -stride, 0}};
    return std::ranges::any_of(around, [&](Vector3 aside) {
        return Collision().PointContents(thing.position + aside) & (ContentFlag::Lava | ContentFlag::Slime);
    });
}

} // namespace

Entity* PlayersSupplies::Find(const ItemDef& item) {
    // Compared by address, so the item must be the table's own entry and not a copy.
    return FindNearest(Anywhere, [&](const Entity& thing) { return ItemOf(thing) == &item; });
}

// Goes near by the nodes, then walks the last bit straight at it for up to two seconds. It also
// returns true when the map is left or play stops meanwhile, because the thing no longer counts as
// lying there.
bool PlayersSupplies::Take(Entity& found, float seconds) {
    constexpr float near = 50, reach = 2, corner = 200; // where no way is marked
    const EntityRef thing(&found);                      // it may be gone when he arrives
    const int32_t kind = found.kindId;
    const Vector3 place = found.position;
    const auto lies = [&] { return IsInPlay() && thing && thing->isActive && thing->kindId == kind; };
    // A failed walk is forgiven within 200 units, where the straight steps below may still get him
    // there.
    if (!ways.GoTo(place, seconds, near) && IsInPlay() && Distance(place, PlayersBody().position) > corner)
        return false;
    for (const int end = hands.In(reach); hands.Now() < end && lies(); hands.NextFrame()) {
        hands.Look(0, GameMath::YawToward(PlayersBody().position, place));
        hands.Hold("w", HasFloor(30, 0));
        // Jumps in the last 9 of every 30 frames, and only for what lies more than 20 above him.
        hands.Hold("space", hands.Now() % 30 > 20 && place.z > PlayersBody().position.z + 20);
    }
    hands.LetGo();
    return !lies();
}

void PlayersSupplies::Gather() {
    constexpr float inSight = 600, sameFloor = 40, patience = 6;
    std::vector<int32_t> tried;
    // LeavesForLater must stay last, because it writes down what it refuses: so only first aid
    // that he could have fetched now gets into firstAid.
    const auto isWorthIt = [&](const Entity& thing) {
        return ItemOf(thing) && !(thing.worldFlags & WorldFlag::Hidden) && !LiesInFire(thing) &&
               std::abs(thing.position.z - PlayersBody().position.z) <= sameFloor &&
               std::ranges::find(tried, thing.slotIndex) == tried.end() &&
               CanSee(EyesOf(PlayersBody()), thing.position, &thing) && HasFloorUpTo(thing.position) &&
               !LeavesForLater(thing);
    };
    while (Entity* thing = IsInPlay() && PlayersBody().IsAlive() ? FindNearest(inSight, isWorthIt) : nullptr) {
        // Noted before he tries, so that each slot gets one attempt and the loop ends even when
        // Take fails.
        tried.push_back(thing->slotIndex);
        Take(*thing, patience);
    }
}

// First aid that would heal less than half of what it can.
bool PlayersSupplies::LeavesForLater(const Entity& thing) {
    const PlayerEntity& body = PlayersBody();
    const ItemDef& item = *ItemOf(thing);
    // With 100 at most, an item that heals 25 is left at 90 health (90 + 12.5 is over 100) and
    // taken at 80. One that heals 1000 counts as 100, so he takes it at 50 or less.
    const float heals = std::min(static_cast<float>(item.heals), body.maxHealth);
    if (item.behaviour != ItemBehaviour::Health || body.health + heals / 2 <= body.maxHealth) return false;
    firstAid.emplace(Level().mapName, thing.slotIndex);
    return true;
}

void PlayersSupplies::HealUp() {
    constexpr float hurt = 65, patience = 40;
    const auto isKnown = [&](const Entity& thing) {
        return ItemOf(thing) && firstAid.contains({Level().mapName, thing.slotIndex});
    };
    while (Entity* thing = IsInPlay() && PlayersBody().health < hurt ? FindNearest(Anywhere, isKnown) : nullptr) {
        // Struck off before he goes, or one that he can't reach would be chosen again and again.
        firstAid.erase({Level().mapName, thing->slotIndex});
        Take(*thing, patience);
    }
}

void PlayersSupplies::Loot() {
    constexpr float near = 900, patience = 10;
    const auto isWorthIt = [&](const Entity& thing) {
        const ItemDef* gun = ItemOf(thing);
        // A gun with map keys was put there by the map, so it is passed over.
        const ItemDef* rounds = gun && gun->IsWeapon() && !thing.mapKeys ? gun->Ammunition() : nullptr;
        // With a limit of 50 he wants more while he has fewer than 25.
        return rounds && PlayersBody().Record().carried.inventory[rounds->index] < rounds->limit / 2 &&
               !outOfReach.contains({Level().mapName, thing.slotIndex}) && !LiesInFire(thing) &&
               IsShortWalk(thing.position);
    };
    while (Entity* thing = IsInPlay() && PlayersBody().IsAlive() ? FindNearest(near, isWorthIt) : nullptr) {
        // Written down before Take, after which the thing may be gone and the map another.
        const std::pair<std::string, int32_t> gun{Level().mapName, thing->slotIndex};
        if (!Take(*thing, patience)) outOfReach.insert(gun);
    }
}

void PlayersSupplies::StockUp() {
    // An offer for 30 is bought only while he has at least 90.
    constexpr int32_t forPeople = 60; // who want to be paid
    constexpr struct {
        // In order of need, as the money may run out: the first rounds come up to 40, then the
        // second to 75, and only then the first again up to 60.
        int32_t row, place, enough;
    } wishes[] = {{TraderCategory::Upgrades, 2, 1},
                  {TraderCategory::Ammunition, 0, 40},
                  {TraderCategory::Ammunition, 2, 75},
                  {TraderCategory::Ammunition, 0, 60}};
    const PlayerBelongings& carried = PlayersBody().Record().carried;
    for (const auto [row, place, enough] : wishes) {
        const TraderOffer& offer = GetTraderOffer(row, place);
        // Goes on while each purchase changes his money. When one doesn't, the sum equals the one
        // noted before it, and the loop ends instead of asking forever.
        for (int32_t money = 0; money != carried.money && carried.inventory[offer.Item()->index] < enough &&
                                carried.money >= offer.price + forPeople;) {
            money = carried.money; // it stays when he hasn't got that
            // The table counts from 0, Buy from 1.
            Buy(row + 1, place + 1);
        }
    }
}

// Steps down the categories until the trader reports the right one, goes right to its offers and
// down to the place, then takes it and answers him. Stepping back left at the end leaves the menu
// where the next call expects it.
void PlayersSupplies::Buy(int category, int place) {
    constexpr float hisAnswer = 2.5f, hisGreeting = 10, pause = 0.1f;
    const auto* trader = dynamic_cast<const Trader*>(World().FindByKind(Trader::Kind));
    const auto press = [&](std::string_view key) {
        hands.Order(key);
        hands.Wait(pause);
    };
    // He doesn't listen while he speaks.
    for (const int end = hands.In(hisGreeting); trader && trader->ChosenCategory() != category && hands.Now() < end;)
        press(CommandWord::MoveBack);
    press(CommandWord::MoveRight);
    // The first place is already chosen, so the third takes two steps.
    for (int i = 1; i < place; ++i)
        press(CommandWord::MoveBack);
    press(CommandWord::UseItem);
    hands.Wait(hisAnswer);
    press(CommandWord::TalkFirst);
    hands.Wait(hisAnswer);
    press(CommandWord::MoveLeft);
}

bool PlayersSupplies::LeaveShop() {
    constexpr int patience = 10;
    // A copy, since the level's own name changes under him when he gets out.
    const std::string shop = Level().mapName;
    for (int second = 0; second < patience && !(IsInPlay() && Level().mapName != shop); ++second) {
        // Said again every second, as one order may go unheard, but no longer once the shop is
        // behind him.
        if (IsPlaying() && Level().mapName == shop) hands.Order(CommandWord::LeaveShop);
        hands.Wait(1);
    }
    return IsInPlay() && Level().mapName != shop;
}
