#include "hud/InteractionPrompts.h"

#include "assets/map/MapFormat.h"
#include "assets/SettingsRecord.h"
#include "engine/Localization.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "hud/HudController.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "objects/movers/DoorMover.h"
#include "objects/movers/WallSwitch.h"
#include "player/Gaze.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/speech/VoiceLineBank.h"

#include <fmt/format.h>

static std::string PlainPrompt(std::string_view text) {
    const std::string* entry = engine::Localization::GetTable("UiTexts")->GetEntry(fmt::format("PROMPT_{}", text));
    return entry ? *entry : "";
}

// What is out of reach is shown fainter, and without the button: it would do nothing there.
static std::string ActionPrompt(std::string_view text, bool near, PlayerAction action = PlayerAction::Use) {
    if (!near) return fmt::format("<alpha=#80>{}</alpha>", PlainPrompt(text));
    return ControlSigns(Input().Button(action)) + "  " + PlainPrompt(text);
}

static std::string MoverPrompt(const Entity& mover, bool near) {
    const bool isSwitch = mover.kindId == Kinds::WallSwitch;
    if (!isSwitch && !mover.label.empty()) {
        if (!static_cast<const DoorMover&>(mover).IsShut()) return "";
        return PlainPrompt(mover.prompt.empty() ? "OPENED_ELSEWHERE" : mover.prompt);
    }
    if (!(mover.interactFlags & InteractFlag::TakesUseButton)) return ""; // it opens for whoever comes close
    return ActionPrompt(!mover.prompt.empty() ? mover.prompt : isSwitch ? "SWITCH" : "DOOR", near);
}

static std::string LockedDoorPrompt(const Entity& door, const PlayerEntity& player, bool near) {
    const int32_t key = KeyOfLock(door.lockCode);
    if (key == 0) return PlainPrompt(door.prompt.empty() ? "LOCKED" : door.prompt);
    const bool isBrassKey = key == ItemIndex::BrassKey;
    if (player.Record().carried.inventory[key] > 0)
        return ActionPrompt(isBrassKey ? "UNLOCK_WITH_BRASS_KEY" : "UNLOCK", near);
    return PlainPrompt(isBrassKey ? "NEEDS_BRASS_KEY" : "NEEDS_KEY");
}

static std::string DescribeCharacter(const PlayerEntity& player, Character& character, bool near) {
    if (character.worldFlags & WorldFlag::Hidden) return "";
    if (!character.IsAlive()) {
        if (character.money <= 0) return "";
        const bool isCrouched = player.Record().viewState.moveState.flags & PlayerMoveFlag::Crouched;
        return isCrouched ? ActionPrompt("SEARCH", near) : ActionPrompt("CROUCH_TO_SEARCH", near, PlayerAction::Crouch);
    }
    if (character.enemy == &player) return "";
    Game().lookedAtCharacter = &character;
    const std::string_view name = VoiceLineBank::NameOf(character);
    return TalkPanel::IsReadyFor(character) ? fmt::format("{} {}", ActionPrompt("TALK", near), name)
                                            : std::string(name);
}

static std::string SwitchPrompt(const Entity& entity, bool near) {
    const auto& pressed = static_cast<const WallSwitch&>(entity);
    return pressed.IsPressed() || pressed.IsDone() ? "" : MoverPrompt(pressed, near);
}

static std::string DescribeTarget(PlayerEntity& player) {
    constexpr float sight = 128, moverReach = 96, crateReach = 40;
    const TraceResult seen = Gaze(player).Look(sight, ContentFlag::Solid | ContentFlag::Box | ContentFlag::Body);
    if (!seen.entity) return "";
    if (seen.entity == World().GetWorldEntity()) {
        const Entity* atHand = PlayerCommands::FindSwitchAtHand(player);
        return atHand ? SwitchPrompt(*atHand, true) : "";
    }
    const float distance = seen.fraction * sight;
    if (seen.entity->OpensByHand()) {
        if (seen.entity->lockCode != 0) return LockedDoorPrompt(*seen.entity, player, distance < moverReach);
        return MoverPrompt(*seen.entity, distance < moverReach);
    }
    switch (seen.entity->kindId) {
    case Kinds::WallSwitch: return SwitchPrompt(*seen.entity, distance < moverReach);
    case Kinds::CrateSmall:
    case Kinds::Crate: return ActionPrompt("CRATE", distance < crateReach);
    case Kinds::Beast:
    case Kinds::CrateLarge: return "";
    default: break;
    }
    Character* actor = seen.entity->AsActor();
    return actor ? DescribeCharacter(player, *actor, distance < sight) : "";
}

// It was often somebody behind him.
static std::string DeathPrompt(const PlayerEntity& player) {
    const std::string restart =
        ActionPrompt("RESTART", true, Input().UsesGamepad() ? PlayerAction::Jump : PlayerAction::Attack);
    if (!player.killer || player.killer == &player) return restart;
    const std::string_view name = VoiceLineBank::NameOf(*player.killer);
    return name.empty() ? restart : fmt::format("{}  {}     {}", UiText("KILLED_BY"), name, restart);
}

void UpdateInteractionPrompt() {
    Game().lookedAtCharacter = nullptr;
    HudController& hud = Hud();
    PlayerEntity* player = LocalPlayer();
    if (!player) return hud.SetPromptText("");

    const bool hasHelp = Game().skill != GameState::HighestSkill;
    if (Level().isShop && hasHelp) {
        const PlayerAction ask = Input().UsesGamepad() ? PlayerAction::Confirm : PlayerAction::Attack;
        hud.SetPromptText(UiTextWithKey("SHOP_BUY", Input().Button(ask)) + "     " +
                          UiTextWithKey("SHOP_CARRIED", Input().Button(PlayerAction::Inventory)) + "     " +
                          UiTextWithKey("SHOP_LEAVE", Input().Button(UiAction::Back)));
        hud.SetShopReadout(fmt::format("{} {}     {} {}", UiText("HEALTH"), static_cast<int32_t>(player->health),
                                       UiText("MONEY"), player->Record().carried.money));
        return;
    }
    if (player->deathState != DeathState::Alive && Level().levelTime > player->Record().respawnTime && hasHelp) {
        return hud.SetPromptText(DeathPrompt(*player));
    }
    hud.SetPromptText("");
    hud.SetShopReadout("");
    if (!player->IsAlive()) return;

    const bool isWanted = hasHelp && !Options().general.classicRules;
    const std::string caption = isWanted ? DescribeTarget(*player) : "";
    if (caption.empty() && hud.talkPanel.IsShown()) hud.talkPanel.Close();
    hud.SetCaptionText(caption);
}
