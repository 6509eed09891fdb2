/*
 * Fills the two action maps from the lists in the .inc files. The enums are made from the same
 * lists and Get uses their values as places in the maps, so each row must be added, in the order
 * of its list.
 */
#include "input/GameInputActions.h"

using engine::ActionKind;

namespace {

struct ActionRow {
    const char* name;
    ActionKind kind;
    std::array<const char*, 2> paths; // keyboard or mouse, then gamepad; empty for none
};

constexpr ActionRow PlayerActions[] = {
#define PLAYER_ACTION(name, kind, key, pad, tab, traits) {#name, ActionKind::kind, {key, pad}},
#include "input/PlayerActions.inc"
};

constexpr ActionRow UiActions[] = {
#define UI_ACTION(name, kind, key, pad) {#name, ActionKind::kind, {key, pad}},
#include "input/UiActions.inc"
};

void Add(engine::InputActionMap& map, const ActionRow& row) {
    std::vector<std::string> paths;
    // Leaves out the missing device, so a lone gamepad path stands at place 0.
    for (std::string path : row.paths)
        if (!path.empty()) paths.push_back(std::move(path));
    map.Add(row.name, row.kind, std::move(paths));
}

} // namespace

GameInputActions::GameInputActions() {
    for (const ActionRow& row : PlayerActions)
        Add(player, row);
    for (const ActionRow& row : UiActions)
        Add(ui, row);
}

void GameInputActions::Enable() {
    for (engine::InputActionMap* map : Maps())
        map->Enable();
}
