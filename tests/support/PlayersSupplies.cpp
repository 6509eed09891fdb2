/*
 * Keeps the scripted player supplied with things that lie about, weapons picked up for their
 * rounds, and goods from the trader. Whatever he picks up goes through TakeThing, which counts it
 * as taken when it is no longer there. Gather notes first aid he doesn't need yet, and HealUp
 * fetches it later; Loot notes what he couldn't reach. These notes hold the map's name with the
 * slot, since slot numbers mean something only within one level.
 */
#include "support/ScriptedPlayer.h"

#include "combat/items/ItemTable.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "foundation/GameMath.h"
#include "game/flow/GameFlowController.h"
#include "objects/trader/Trader.h"
#include "objects/trader/TraderCatalogue.h"
#include "player/CommandWords.h"
#include "player/PlayerEntity.h"
#include "support/ShippedGame.h"
#include "support/Surroundings.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavNodeSet.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <cmath>
#include <vector>

// What the scripted player finds and buys.

namespace {

// Null when the thing is no item, which the searches below use as their first test.
const ItemDef* ItemOf(const Entity& thing) {
    return ItemTable::FindByKind(thing.kindId);
}

} // namespace

int32_t ScriptedPlayer::Rounds(const ItemDef& gun) {
    // Five in the magazine and twelve carried make 17.
    const PlayerBelongings& carried = Body().Record().carried;
    return carried.magazine[gun.magazineSlot] + carried.inventory[gun.ammunition];
}

float ScriptedPlayer::Armour() {
    const PlayerRecord& record = Body().Record();
    return static_cast<float>(record.HeadArmourTotal() + record.TorsoArmourTotal() + record.LegArmourTotal());
}

bool ScriptedPlayer::TakeThing(Entity& found, float seconds) {
    constexpr float near = 50, reach = 2, corner = 200; // where no way is marked
    const EntityRef thing(&found);                      // it may be gone when he arrives
    const int32_t kind = found.kindId;
    const Vector3 place = found.position;
    // The slot may have been given to something else in the meantime, so the kind is compared too.
    const auto lies = [&] { return IsPlaying() && thing && thing->isActive && thing->kindId == kind; };
    // A failed way is forgiven within 200 units, because the rest is walked straight ahead.
    if (!GoTo(place, seconds, near) && IsPlaying() && Distance(place, Body().position) > corner) return false;
    for (int end = frame + ToFrames(reach); frame < end && lies(); Frame()) {
        Look(0, GameMath::YawToward(Body().position, place));
        // Stops short of an edge instead of walking over it. The jumps below are for things more
        // than 20 units above him, in 9 of every 30 frames, so that the key is released in
        // between.
        game.Hold("w", HasFloor(30, 0));
        game.Hold("space", frame % 30 > 20 && place.z > Body().position.z + 20);
    }
    LetGo();
    // Also true when play has stopped meanwhile, because lies() is false then.
    return !lies();
}

bool ScriptedPlayer::Take(int32_t item) {
    constexpr float patience = 60;
    const ItemDef* wanted = ItemTable::Find(item);
    const auto findIt = [&] {
        return FindNearest(Anywhere, [&](const Entity& thing) { return ItemOf(thing) == wanted; });
    };
    // Whoever would drop the item when killed and is on a side numbered above the player's own.
    const auto bearsIt = [&](const Character& actor) {
        return actor.IsAlive() && actor.side > Side::Player && actor.dropItemName == wanted->name;
    };
    // A bearer is attacked only if the item lies nowhere and he has none himself.
    const bool isMissing = !findIt() && Body().Record().carried.inventory[item] == 0;
    if (Character* bearer = isMissing ? FindActor(bearsIt) : nullptr) Attack(*bearer, patience);
    // Searched for again, because the bearer may have dropped it just now.
    Entity* nearest = findIt();
    return nearest && TakeThing(*nearest, patience);
}

void ScriptedPlayer::Gather() {
    constexpr float inSight = 600, sameFloor = 40, patience = 6;
    // Each slot gets one try in a call, so a thing that can't be picked up doesn't keep the loop
    // going.
    std::vector<int32_t> tried;
    const auto isWorthIt = [&](const Entity& thing) {
        // LeavesForLater must stay last: it writes into firstAid, and should do so just for things
        // he sees and could walk to.
        return ItemOf(thing) && !(thing.worldFlags & WorldFlag::Hidden) &&
               std::abs(thing.position.z - Body().position.z) <= sameFloor &&
               std::ranges::find(tried, thing.slotIndex) == tried.end() &&
               CanSee(EyesOf(Body()), thing.position, &thing) && HasFloorUpTo(thing.position) && !LeavesForLater(thing);
    };
    while (Entity* thing = IsPlaying() && Body().IsAlive() ? FindNearest(inSight, isWorthIt) : nullptr) {
        tried.push_back(thing->slotIndex);
        TakeThing(*thing, patience);
    }
}

// First aid that would heal less than half of what it can.
bool ScriptedPlayer::LeavesForLater(const Entity& thing) {
    const PlayerEntity& body = Body();
    const ItemDef& item = *ItemOf(thing);
    // With 100 as his most and an item that heals 25, he leaves it at 90, since 90 + 12.5 is over
    // 100, and takes it at 80. The cap keeps an item that heals more than his whole health from
    // being judged by rounds of healing he can't use.
    const float heals = std::min(static_cast<float>(item.heals), body.maxHealth);
    if (item.behaviour != ItemBehaviour::Health || body.health + heals / 2 <= body.maxHealth) return false;
    firstAid.emplace(Level().mapName, thing.slotIndex);
    return true;
}

void ScriptedPlayer::HealUp() {
    constexpr float hurt = 65, patience = 40;
    const auto isKnown = [&](const Entity& thing) {
        return ItemOf(thing) && firstAid.contains({Level().mapName, thing.slotIndex});
    };
    while (Entity* thing = IsPlaying() && Body().health < hurt ? FindNearest(Anywhere, isKnown) : nullptr) {
        // Struck off before he sets out, so a failed way isn't tried again and the loop ends.
        firstAid.erase({Level().mapName, thing->slotIndex});
        TakeThing(*thing, patience);
    }
}

bool ScriptedPlayer::IsShortWalk(Vector3 place) {
    constexpr int longest = 1100;
    constexpr float sameFloor = 60;
    // The place is raised by 20 units for the search, as things lie on the floor.
    const NavNode *here = NodeAt(Body().position), *there = NodeAt(place + Vector3{0, 0, 20});
    const auto isShort = [](const NavNextHop& way) { return way.nextNode >= 0 && way.distance < longest; };
    // Both directions must be short, for he has to come back as well, and a drop leads only one
    // way. The same node for both needs no way at all; a missing node or another floor rules the
    // thing out.
    return here && there && std::abs(there->position.z - place.z) < sameFloor &&
           (here == there || (isShort(here->nextHop[there->index]) && isShort(there->nextHop[here->index])));
}

void ScriptedPlayer::Loot() {
    constexpr float near = 900, patience = 10;
    const auto isWorthIt = [&](const Entity& thing) {
        const ItemDef* gun = ItemOf(thing);
        // Weapons are wanted here for their rounds. One with mapKeys is passed over.
        const ItemDef* rounds = gun && gun->IsWeapon() && !thing.mapKeys ? gun->Ammunition() : nullptr;
        // With a limit of 60 he goes for more at 29 rounds, but not at 30.
        return rounds && Body().Record().carried.inventory[rounds->index] < rounds->limit / 2 &&
               !outOfReach.contains({Level().mapName, thing.slotIndex}) && IsShortWalk(thing.position);
    };
    while (Entity* thing = IsPlaying() && Body().IsAlive() ? FindNearest(near, isWorthIt) : nullptr) {
        // Put together before he goes, because the thing may be gone afterwards.
        const std::pair<std::string, int32_t> gun{Level().mapName, thing->slotIndex};
        // Remembered beyond this call, so that the same vain walk isn't made after each fight.
        if (!TakeThing(*thing, patience)) outOfReach.insert(gun);
    }
}

void ScriptedPlayer::StockUp() {
    constexpr int32_t forPeople = 60; // who want to be paid
    constexpr struct {
        // Rows and places count from 0 here and from 1 in Buy. The first ammunition stands in the
        // list twice: 40 of it come first, then the other kind, and what money is left raises it
        // to 60.
        int32_t row, place, enough;
    } wishes[] = {{TraderCategory::Upgrades, 2, 1},
                  {TraderCategory::Ammunition, 0, 40},
                  {TraderCategory::Ammunition, 2, 75},
                  {TraderCategory::Ammunition, 0, 60}};
    const PlayerBelongings& carried = Body().Record().carried;
    for (const auto [row, place, enough] : wishes) {
        const TraderOffer& offer = GetTraderOffer(row, place);
        // Buys until he has enough or would keep fewer than 60 coins: at a price of 30 he needs at
        // least 90. Money that stayed the same shows that the purchase failed, which ends the
        // loop.
        for (int32_t money = 0; money != carried.money && carried.inventory[offer.Item()->index] < enough &&
                                carried.money >= offer.price + forPeople;) {
            money = carried.money; // it stays when he hasn't got that
            Buy(row + 1, place + 1);
        }
    }
}

// Works the shop by commands, as a player would. Each one needs a pause, or the next might come
// before the shop has taken it in.
void ScriptedPlayer::Buy(int category, int place) {
    constexpr float hisAnswer = 2.5f, hisGreeting = 10, pause = 0.1f;
    const auto* trader = dynamic_cast<const Trader*>(World().FindByKind(Trader::Kind));
    const auto press = [&](std::string_view key) {
        Order(key);
        Wait(pause);
    };
    // He doesn't listen while he speaks.
    for (int end = frame + ToFrames(hisGreeting); trader && trader->ChosenCategory() != category && frame < end;)
        press(CommandWord::MoveBack);
    press(CommandWord::MoveRight);
    // The first place is already chosen on entering the row, so place 3 takes two steps.
    for (int i = 1; i < place; ++i)
        press(CommandWord::MoveBack);
    press(CommandWord::UseItem);
    Wait(hisAnswer);
    press(CommandWord::TalkFirst);
    Wait(hisAnswer);
    // Goes back out of the row, so that the next purchase starts from the categories again.
    press(CommandWord::MoveLeft);
}

bool ScriptedPlayer::LeaveShop() {
    constexpr int patience = 10;
    const std::string shop = Level().mapName;
    for (int second = 0; second < patience && !(IsPlaying() && Level().mapName != shop); ++second) {
        // Given only while he is still in the shop, or it would move him about in the next level.
        if (::IsPlaying() && Level().mapName == shop) Order(CommandWord::StepBack);
        Wait(1);
    }
    // Being in play on another map counts as having left; the command alone proves nothing.
    return IsPlaying() && Level().mapName != shop;
}
