/*
 * Chooses the words that tell the player what he can do now and hands them to the HUD.
 * UpdateInteractionPrompt goes through the cases by rank: help in a shop, then the prompt after
 * death, then a caption for what is before a living player. The describing functions return an
 * empty string for nothing to say, and that emptiness also closes the talk panel. Nothing is
 * remembered here between calls, so each call must set or clear what the last one left in the HUD.
 */
#include "hud/InteractionPrompts.h"

#include "assets/settings/FightSettings.h"
#include "combat/damage/DamageTypes.h"
#include "engine/Localization.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "hud/HintText.h"
#include "hud/HudController.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"
#include "input/UiAction.h"
#include "objects/movers/DoorMover.h"
#include "objects/movers/WallSwitch.h"
#include "objects/trader/Trader.h"
#include "player/Gaze.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/speech/VoiceLineBank.h"

#include <fmt/format.h>

static std::string PlainPrompt(std::string_view text) {
    // The keys in this file lack their prefix: "LOCKED" is looked up as PROMPT_LOCKED. A text that
    // isn't in the table becomes an empty one.
    const std::string* entry = engine::Localization::GetTable("UiTexts")->GetEntry(fmt::format("PROMPT_{}", text));
    return entry ? *entry : "";
}

static std::string ActionPrompt(std::string_view text, PlayerAction action = PlayerAction::Use) {
    return ControlSigns(Input().Button(action)) + "  " + PlainPrompt(text);
}

static std::string LockedDoorPrompt(const Entity& door, const PlayerEntity& player) {
    // A key of 0 means that no item opens this lock, so there is nothing to offer and the door's
    // own words or the general ones have to do.
    const int32_t key = KeyOfLock(door.interaction.lockCode);
    if (key == 0) return PlainPrompt(door.interaction.prompt.empty() ? "LOCKED" : door.interaction.prompt);
    const bool isBrassKey = key == ItemIndex::BrassKey;
    // A key in the pocket comes before the door's own words, which are of use only to somebody
    // still looking for it.
    if (player.Record().carried.Has(key)) return ActionPrompt(isBrassKey ? "UNLOCK_WITH_BRASS_KEY" : "UNLOCK");
    if (!door.interaction.prompt.empty()) return PlainPrompt(door.interaction.prompt); // who has the key
    return PlainPrompt(isBrassKey ? "NEEDS_BRASS_KEY" : "NEEDS_KEY");
}

static std::string DescribeListener(const Character& listener) {
    const std::string_view name = VoiceLineBank::NameOf(listener);
    // Somebody who can't be talked to now is still named, but without the button.
    return TalkPanel::IsReadyFor(listener) ? fmt::format("{} {}", ActionPrompt("TALK"), name) : std::string(name);
}

static bool IsOpenDoor(const Entity& entity) {
    // The cast holds only for what opens by hand, so that test must stay first.
    return entity.OpensByHand() && !static_cast<const DoorMover&>(entity).IsShut();
}

static std::string DescribeUsable(const Entity& usable, const PlayerEntity& player) {
    // An open door says nothing, even if it has a lock code; this must come before the lock is
    // looked at.
    if (IsOpenDoor(usable)) return "";
    if (usable.interaction.lockCode != 0) return LockedDoorPrompt(usable, player);
    if (usable.kindId != Kinds::WallSwitch)
        return ActionPrompt(usable.interaction.prompt.empty() ? "DOOR" : usable.interaction.prompt);
    // Everything but wall switches has returned by now, which is what makes this cast valid.
    const auto& pressed = static_cast<const WallSwitch&>(usable);
    if (pressed.IsPressed() || pressed.IsDone()) return "";
    return ActionPrompt(usable.interaction.prompt.empty() ? "SWITCH" : usable.interaction.prompt);
}

// What the use button would do, and of a shut door without one how it opens.
static std::string DescribeTarget(const PlayerEntity& player) {
    constexpr float crateReach = 40;
    // The order is the rank: a person, then loot, then what the use button would reach, and last
    // what merely lies in view. The first that applies gives the caption.
    if (const Character* listener = Game().lookedAtCharacter) return DescribeListener(*listener);
    const Gaze gaze(player);
    if (gaze.SeesLoot()) {
        const bool isCrouched = player.Record().viewState.moveState.flags & PlayerMoveFlag::Crouched;
        return isCrouched ? ActionPrompt("SEARCH") : ActionPrompt("CROUCH_TO_SEARCH", PlayerAction::Crouch);
    }
    if (const Entity* usable = Commands().Usable()) return DescribeUsable(*usable, player);
    const TraceResult seen = gaze.LookAtThings();
    if (!seen.entity) return "";
    if (seen.entity->OpensByHand() && !seen.entity->label.empty()) {
        if (IsOpenDoor(*seen.entity)) return "";
        const Interaction& door = seen.entity->interaction;
        // Such a door gets the words for locked ones, while others are said to open elsewhere
        // unless they have a prompt of their own. A door without a label doesn't get here.
        if (door.lockCode == Interaction::LockedWithoutKey) return LockedDoorPrompt(*seen.entity, player);
        return PlainPrompt(door.prompt.empty() ? "OPENED_ELSEWHERE" : door.prompt);
    }
    const bool isCrate = seen.entity->kindId == Kinds::CrateSmall || seen.entity->kindId == Kinds::Crate;
    // The trace gives a part of its length, not a distance: 0.25 is a quarter of TalkingDistance,
    // and that must be below 40.
    return isCrate && seen.fraction * Gaze::TalkingDistance < crateReach ? ActionPrompt("CRATE") : "";
}

// It was often somebody behind him, or nobody at all.
std::string NameOfKiller(const PlayerEntity& player) {
    // Somebody who killed himself is not named as his own killer; the cause of the damage speaks
    // instead.
    if (player.death.killer && player.death.killer != &player)
        return std::string(VoiceLineBank::NameOf(*player.death.killer));
    switch (static_cast<DamageCause>(player.death.cause)) {
    case DamageCause::Falling: return UiText("KILLER_FALL");
    case DamageCause::Drowning: return UiText("KILLER_WATER");
    case DamageCause::Slime: return UiText("KILLER_SLIME");
    case DamageCause::Lava: return UiText("KILLER_LAVA");
    case DamageCause::Fire: return UiText("KILLER_FIRE");
    case DamageCause::Scalding: return UiText("KILLER_STEAM");
    case DamageCause::HotMetal: return UiText("KILLER_METAL");
    case DamageCause::Lightning: return UiText("KILLER_LIGHTNING");
    case DamageCause::Bite: return UiText("KILLER_BITE");
    case DamageCause::KillBox:
    case DamageCause::Crush: return UiText("KILLER_WEIGHT");
    case DamageCause::GrenadeBlast:
    case DamageCause::RocketBlast:
    case DamageCause::PropBlast:
    case DamageCause::RelayBlast: return UiText("KILLER_BLAST");
    // Causes without a text leave the name empty, and DeathPrompt then shows only how to restart.
    default: return "";
    }
}

static std::string DeathPrompt(const PlayerEntity& player) {
    const std::string restart =
        ActionPrompt("RESTART", Input().UsesGamepad() ? PlayerAction::Jump : PlayerAction::Attack);
    const std::string killer = NameOfKiller(player);
    return killer.empty() ? restart : SideBySide({fmt::format("{}  {}", UiText("KILLED_BY"), killer), restart});
}

static void ShowShopHelp(const PlayerEntity& player) {
    const PlayerAction ask = Input().UsesGamepad() ? PlayerAction::Confirm : PlayerAction::Attack;
    const std::string leave = UiTextWithKey("SHOP_LEAVE", Input().Button(UiAction::Back));
    const Entity* trader = World().FindByKind(Trader::Kind);
    // Without a trader, or with one who doesn't listen, only the way out is offered.
    const bool listens = trader && static_cast<const Trader*>(trader)->Listens();
    Hud().SetPromptText(
        !listens ? leave
                 : SideBySide({HintText("SHOP_POINT"), UiTextWithKey("SHOP_BUY", Input().Button(ask)),
                               UiTextWithKey("SHOP_CARRIED", Input().Button(PlayerAction::Inventory)), leave}));
    Hud().SetShopReadout(SideBySide({fmt::format("{} {}", UiText("HEALTH"), static_cast<int32_t>(player.health)),
                                     fmt::format("{} {}", UiText("MONEY"), player.Record().carried.money)}));
}

void UpdateInteractionPrompt() {
    HudController& hud = Hud();
    PlayerEntity* player = LocalPlayer();
    // Without a player the prompt alone is cleared; the caption and the shop's readout stay as
    // they are.
    if (!player) return hud.SetPromptText("");

    const bool hasHelp = Game().skill != GameState::HighestSkill;
    if (Level().isShop && hasHelp) return ShowShopHelp(*player);
    // The prompt waits until the respawn time has passed. Before that a dead player falls through
    // to the clearing below and sees no prompt.
    if (player->deathState != DeathState::Alive && Level().levelTime > player->Record().respawnTime && hasHelp)
        return hud.SetPromptText(DeathPrompt(*player));
    // What a shop or a death left behind has to go before the living player is served, or it would
    // stay on the screen.
    hud.SetPromptText("");
    hud.SetShopReadout("");
    if (!player->IsAlive()) return;

    // The highest skill takes away all this help, the classic rules only the caption.
    const bool isWanted = hasHelp && !FightOptions().classicRules;
    const std::string caption = isWanted ? DescribeTarget(*player) : "";
    // An empty caption means that nobody is being looked at any more, so the talk ends with it.
    // Where captions aren't wanted it is always empty.
    if (caption.empty() && hud.talkPanel.IsShown()) hud.talkPanel.Close();
    hud.SetCaptionText(caption);
}
