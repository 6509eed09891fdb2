/*
 * Keeps the player's changed bindings as JSON in the data folder and finds which binding of an
 * action belongs to the keyboard or the gamepad. Loading and saving both work on the overrides in
 * the maps of `actions`, so what is saved is what the maps hold at that moment.
 */
#include "assets/DataFolderFiles.h"
#include "foundation/ByteReader.h"
#include "foundation/Log.h"
#include "foundation/Numbers.h"
#include "input/InputManager.h"

#include <utility>

namespace {

constexpr std::string_view FileName = "bindings.json", RefusedFileName = "bindings.json.bad";
constexpr std::string_view GamepadPrefix = "gamepad/";

// Files of earlier versions call some actions otherwise.
std::string WithNamesOfToday(std::string bindings) {
    // The quotes are part of what is sought, so `"Conversation"` doesn't match the beginning of
    // `"ConversationPage2"`.
    constexpr std::pair<std::string_view, std::string_view> names[] = {{R"("ConversationPage2")", R"("Journal")"},
                                                                       {R"("Conversation")", R"("Inventory")"},
                                                                       {R"("HudPanel")", R"("WeaponWheel")"},
                                                                       {R"("ToggleItem")", R"("Lamp")"},
                                                                       {R"("AltAttack")", R"("Confirm")"}};
    for (const auto& [old, now] : names)
        ReplaceAll(bindings, old, now);
    return bindings;
}

} // namespace

// A cleared binding still belongs to the device of its own control, so that it can be bound again.
int InputManager::FindBinding(const engine::InputAction& action, bool onGamepad) {
    for (size_t i = 0; i < action.Bindings().size(); ++i) {
        const engine::InputBinding& binding = action.Bindings()[i];
        // An override counts before the default path. An action bound to keyboard and gamepad
        // gives 0 and 1; one with just a gamepad path gives 0 for the gamepad and -1 for the
        // keyboard.
        const std::string& path = binding.EffectivePath().empty() ? binding.path : binding.EffectivePath();
        if (path.starts_with(GamepadPrefix) == onGamepad) return static_cast<int>(i);
    }
    return -1;
}

void InputManager::LoadBindingOverrides() {
    DataFolderFiles& files = DataFolder();
    auto file = files.ReadFile(FileName);
    if (!file) return;
    try {
        engine::LoadBindingOverridesFromJson(actions.Maps(), WithNamesOfToday(std::string(TextIn(*file))));
    } catch (const std::exception& error) {
        LogError("{}: {}. The game uses its own bindings; the file is kept as {}.", FileName, error.what(),
                 RefusedFileName);
        // The reading may have failed halfway, with some overrides already set.
        engine::RemoveAllBindingOverrides(actions.Maps());
        // Keeps the bytes as they were read, before the renaming.
        files.WriteFile(RefusedFileName, *file);
    }
}

bool InputManager::SaveBindingOverrides() {
    std::string text = engine::SaveBindingOverridesAsJson(actions.Maps());
    return DataFolder().WriteFile(FileName, std::as_bytes(std::span(text)));
}
