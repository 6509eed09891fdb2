/*
 * Brings the widgets and the stats of the player's view state up to date from his client record,
 * his entity and the level. Update does it all in one pass, and the static functions each work out
 * one part for it. The stats are read as well as written: the notice left from before decides
 * about the amount taken, and only afterwards does FadeSigns clear what has run out. The signs and
 * the notice are not started here, only faded and ended.
 */
#include "hud/HudStatus.h"

#include "combat/items/ItemTable.h"
#include "entities/HudStat.h"
#include "entities/ItemIndex.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "hud/HudController.h"
#include "world/EntityPairTable.h"
#include "world/EntityWorld.h"

// The heavy piece must come right after the light one in the item order. If both are carried the
// heavy one wins, and the flag added to its value tells the rows which it is: 50 arrives as
// HeavyFlag + 50.
static int32_t ArmourOf(const std::array<int32_t, 256>& inventory, int32_t lightItem) {
    const int32_t heavy = inventory[lightItem + 1];
    return heavy != 0 ? heavy + HudScreenRows::HeavyFlag : inventory[lightItem];
}

static void ShowAmmunition(const PlayerClient& client, HudScreen& screen) {
    const PlayerPersistent& carried = client.persistent;
    const ItemDef* chosen = ItemTable::GetByIndex(client.ammoIndex);
    if (Level().isInn || carried.holsteredWeapon || !chosen) {
        screen.SetItemIcon(0);
        screen.SetItemCount(0);
        // A count of -1 stands for no number at all, unlike 0, which is an empty magazine.
        return screen.SetAmmoCount(-1);
    }
    screen.SetItemIcon(chosen->ammoIconId);
    screen.SetItemCount(carried.inventory[chosen->index]);
    // Fuel has no magazine to show. The test for a weapon must come before its slot is used as an
    // index.
    screen.SetAmmoCount(
        chosen->index == ItemIndex::Fuel || !carried.weapon ? -1 : carried.magazine[carried.weapon->weaponSlot]);
}

// Full up to the last moments, then ever fainter.
static int32_t AlphaUntil(float endTime, float fadeTime) {
    const float left = endTime - Level().levelTime;
    // With a fade of 1 and 0.4 left this gives 102. FadeSigns asks only while the end has not
    // passed, so the result doesn't go below 0.
    return left > fadeTime ? 255 : static_cast<int32_t>(255 * left / fadeTime);
}

static void FadeSigns(const PlayerClient& client, std::array<int32_t, 32>& stats) {
    const float now = Level().levelTime;
    if (now > client.speechTime) stats[HudStat::SpeechSign] = 0;
    else stats[HudStat::SpeechAlpha] = AlphaUntil(client.speechTime, 1);
    if (now > client.talkTime) stats[HudStat::TalkSign] = 0;
    else stats[HudStat::TalkAlpha] = AlphaUntil(client.talkTime, 1);
    if (now > client.messageTime) stats[HudStat::NoticeText] = stats[HudStat::NoticeAlpha] = 0;
    else stats[HudStat::NoticeAlpha] = AlphaUntil(client.messageTime, 1.5f);
}

static bool IsFollower(const Entity& entity, const Entity& player) {
    if (!entity.isActive || entity.followTarget != &player) return false;
    const ActorRelation* relation = Pairs().FindRelation(entity, player);
    // Both are needed: the target says whom he walks after, the relation that he does so as a
    // companion. There may be no relation between the two.
    return relation && relation->flags & RelationFlag::FollowsPlayer;
}

static CompanionState StateOf(const Entity& companion) {
    // A living enemy outranks any order, and an order to go somewhere outranks one to wait.
    if (companion.enemy && companion.enemy->health >= 1) return CompanionState::Fights;
    const int32_t flags = companion.actorState.flags;
    if (flags & (ActorFlag::AttackOrder | ActorFlag::StoryOrder)) return CompanionState::Sent;
    return flags & ActorFlag::WaitOrder ? CompanionState::Waits : CompanionState::Follows;
}

static void ShowCompanions(const Entity& player, HudCompanionBars& companions) {
    // Emptied first, so that a companion who died or left doesn't keep his bar. The bars are then
    // filled without gaps in the order of entity slots, and followers beyond the last bar get
    // none.
    companions.bars = {};
    size_t next = 0;
    for (int32_t slot = 0; slot < World().GetEntityCount() && next < companions.bars.size(); ++slot) {
        const Entity* entity = World().GetEntity(slot);
        if (!entity || entity->health < 1 || !IsFollower(*entity, player)) continue;
        companions.bars[next++] = {true, entity->health, entity->maxHealth, StateOf(*entity)};
    }
}

void HudStatus::Update(Entity& player) {
    PlayerClient& client = player.Client();
    const PlayerPersistent& carried = client.persistent;
    const MapDescriptor& level = Level();
    auto& stats = client.viewState.stats;
    HudController& hud = HudWidgets();

    // Item notices are numbered from FirstItemNotice, so the difference is the item's index. This
    // has to run before FadeSigns, which may set the notice to 0.
    const int32_t noticed = stats[HudStat::NoticeText] - HudStat::FirstItemNotice;
    if (noticed < ItemIndex::GoldBar || noticed > ItemIndex::LooseChange)
        stats[HudStat::AmountTaken] = 0; // money lets it stand
    hud.screenRows.SetValues(ArmourOf(carried.inventory, ItemIndex::LeatherCap),
                             ArmourOf(carried.inventory, ItemIndex::PaddedVest),
                             ArmourOf(carried.inventory, ItemIndex::PaddedGreaves));
    hud.healthDisplay.Set(static_cast<int32_t>(player.health), static_cast<int32_t>(player.maxHealth));
    ShowAmmunition(client, hud.screen);
    hud.numberDisplay.Set(carried.money);
    hud.inventoryBar.SetInventory(carried.inventory);
    ShowCompanions(player, hud.companionBars);

    stats[HudStat::FixedView] = level.isShop;
    stats[HudStat::SequenceActive] = (level.sequenceStart != 0 || level.sequenceCountdown != 0) && level.sequenceActive;
    FadeSigns(client, stats);
    stats[HudStat::SelectedItem] = carried.selectedItem;
    // Two bits in one number: 1 for the items, 2 for the status, 3 for both. The status panel also
    // needs a health of at least 1.
    stats[HudStat::OpenPanels] =
        (client.showItemPanel ? 1 : 0) | (client.showStatusPanel && carried.health >= 1 ? 2 : 0);
    stats[HudStat::LevelCounter] = level.journalSignBrightness;
}
