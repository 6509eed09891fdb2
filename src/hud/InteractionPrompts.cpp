#include "hud/InteractionPrompts.h"
#include "entities/Kinds.h"

#include "assets/map/MapFormat.h"
#include "assets/SettingsRecord.h"
#include "engine/Localization.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "foundation/GameMath.h"
#include "hud/HudController.h"
#include "hud/PromptTable.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "player/PlayerEntity.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>
#include <fmt/format.h>

// Numbers of the texts; those that belong to single entities stand in the prompt table.
namespace PromptText {
constexpr int32_t Crate = 7;
constexpr int32_t OpenWithKeycard = 10;
constexpr int32_t LockedForGood = 15;
constexpr int32_t Search = 16;
constexpr int32_t NeedsKey = 18;
constexpr int32_t NeedsKeycard = 19;
constexpr int32_t OpenedElsewhere = 20;
constexpr int32_t OpenDoor = 21;
constexpr int32_t UseMover = 26;
constexpr int32_t Talk = 33;
constexpr int32_t OpenWithKey = 39;
constexpr int32_t CrouchToSearch = 42;
constexpr int32_t AtTrader = 43;
constexpr int32_t Restart = 44;
} // namespace PromptText

static std::string PlainPrompt(int32_t text) {
    const std::string* entry = engine::Localization::GetTable("UiTexts")->GetEntry(fmt::format("PROMPT_{}", text));
    return entry ? *entry : "";
}

// What is out of reach is shown fainter.
static std::string ActionPrompt(int32_t text, bool near, PlayerAction action = PlayerAction::Use) {
    return fmt::format("{}  <alpha=#{}>{}</alpha>", ControlSigns(Input().Button(action)), near ? "FF" : "80",
                       PlainPrompt(text));
}

static bool Fits(const AngleTest& test, Vector3 angles) {
    if (test.angle == PromptAngle::None) return true;
    const float angle = test.angle == PromptAngle::Pitch ? angles.x : angles.z;
    return test.isUpperLimit ? angle <= test.limit : angle >= test.limit;
}

static const PromptRow* FindRow(const Entity& entity) {
    const auto rows = PromptRows();
    const auto found = std::ranges::find_if(rows, [&](const PromptRow& row) {
        return row.kindId == entity.kindId && row.unit == Game().unit && row.mapIndex == Game().mapIndex &&
               std::ranges::find(row.slots, entity.slotIndex) != row.slots.end() && Fits(row.test, entity.eulerAngles);
    });
    return found == rows.end() ? nullptr : &*found;
}

static std::string DefaultPrompt(const Entity& mover, bool near) {
    if (mover.kindId == Kinds::WallSwitch) return ActionPrompt(PromptText::UseMover, near);
    return mover.label.empty() ? ActionPrompt(PromptText::OpenDoor, near) : PlainPrompt(PromptText::OpenedElsewhere);
}

static std::string MoverPrompt(const Entity& mover, bool near) {
    const PromptRow* row = FindRow(mover);
    if (!row) return DefaultPrompt(mover, near);
    switch (row->form) {
    case PromptForm::Action: return ActionPrompt(row->text, near);
    case PromptForm::Plain: return PlainPrompt(row->text);
    case PromptForm::PlainIfLabelled: return mover.label.empty() ? "" : PlainPrompt(row->text);
    case PromptForm::DefaultWhileMoving: return mover.moveState.state == 0 ? "" : DefaultPrompt(mover, near);
    }
    return "";
}

static std::string LockedDoorPrompt(const Entity& door, const PlayerEntity& player, bool near) {
    constexpr int32_t keyCount = 10, keycardLock = 8;
    if (door.lockCode < 1 || door.lockCode > keyCount) return PlainPrompt(PromptText::LockedForGood);
    const bool hasKey = player.Client().persistent.inventory[ItemIndex::RedKey - 1 + door.lockCode] > 0;
    const bool isKeycard = door.lockCode == keycardLock;
    if (hasKey) return ActionPrompt(isKeycard ? PromptText::OpenWithKeycard : PromptText::OpenWithKey, near);
    return PlainPrompt(isKeycard ? PromptText::NeedsKeycard : PromptText::NeedsKey);
}

static std::string DescribeCharacter(const PlayerEntity& player, Entity& character, bool near) {
    if (!character.IsActor() || character.useHandler != UseId::AnimatedMonsterUseActivate) return "";
    if (character.health < 1) {
        if (character.carriedAmount <= 0) return "";
        const bool isCrouched = player.Client().viewState.moveState.flags & PlayerMoveFlag::Crouched;
        return isCrouched ? ActionPrompt(PromptText::Search, near)
                          : ActionPrompt(PromptText::CrouchToSearch, near, PlayerAction::Crouch);
    }
    if (character.enemy == &player) return "";
    Game().lookedAtCharacter = &character;
    return fmt::format("{} {}", ActionPrompt(PromptText::Talk, near), character.scriptName);
}

static std::string DescribeTarget(const PlayerEntity& player) {
    constexpr float sight = 128, moverReach = 96, crateReach = 40;
    const Vector3 eye = player.position + Vector3{0, 0, static_cast<float>(player.eyeHeight)};
    const Vector3 forward = GameMath::AnglesToAxes(player.Client().viewState.viewAngles).forward;
    constexpr int32_t mask = ContentFlag::Solid | ContentFlag::Box | ContentFlag::Body;
    const TraceResult seen = Collision().Trace(eye, {}, {}, eye + forward * sight, &player, mask);
    if (!seen.entity) return "";
    const float distance = seen.fraction * sight;
    switch (seen.entity->kindId) {
    case Kinds::WallSwitch: return MoverPrompt(*seen.entity, distance < moverReach);
    case Kinds::SlidingDoor:
    case Kinds::TurningDoor:
        if (seen.entity->lockCode != 0) return LockedDoorPrompt(*seen.entity, player, distance < moverReach);
        return MoverPrompt(*seen.entity, distance < moverReach);
    case Kinds::CrateSmall:
    case Kinds::Crate: return ActionPrompt(PromptText::Crate, distance < crateReach);
    case Kinds::Beast:
    case Kinds::CrateLarge: return "";
    default: return DescribeCharacter(player, *seen.entity, distance < sight);
    }
}

void UpdateInteractionPrompt() {
    Game().lookedAtCharacter = nullptr;
    HudController& hud = HudWidgets();
    const PlayerEntity* player = LocalPlayer();
    if (!player) return hud.SetPromptText("");

    const bool hasHelp = Game().skill != GameState::HighestSkill;
    if (Level().characterControl && hasHelp) {
        hud.SetPromptText(ActionPrompt(PromptText::AtTrader, true,
                                       Input().UsesGamepad() ? PlayerAction::Use : PlayerAction::Conversation));
        hud.SetCharacterControlReadout(fmt::format("{:.0f}  ${}", player->health, player->Client().persistent.money));
        return;
    }
    if (player->deathState != DeathState::Alive && Level().levelTime > player->Client().respawnTime && hasHelp) {
        hud.SetPromptText(
            ActionPrompt(PromptText::Restart, true, Input().UsesGamepad() ? PlayerAction::Jump : PlayerAction::Attack));
        return;
    }
    hud.SetPromptText("");
    hud.SetCharacterControlReadout("");
    if (player->health < 1) return;

    const bool isWanted = hasHelp && !Options().general.classicRules;
    const std::string caption = isWanted ? DescribeTarget(*player) : "";
    if (caption.empty() && hud.commandPanel.IsActiveAndEnabled()) hud.commandPanel.Close();
    hud.SetCaptionText(caption);
}
