/*
 * Switches groups of actions together, and saves and loads the player's overridden bindings as
 * JSON. An override is stored as the names of its map and action, the index of the binding and the
 * new path, so saved text fits only while those names and the order of the bindings stay the same.
 * Loading checks the whole text before it touches an action.
 */
#include "engine/input/InputActionMap.h"

#include "engine/input/ControlTable.h"

#include <algorithm>
#include <fmt/format.h>
#include <nlohmann/json.hpp>

namespace engine {

namespace {

// Of several actions with the same map and name the first one is found.
InputAction* FindAction(std::span<InputActionMap* const> maps, const std::string& map, const std::string& name) {
    for (InputActionMap* candidate : maps)
        for (const auto& action : candidate->Actions())
            if (candidate->Name() == map && action->Name() == name) return action.get();
    return nullptr;
}

struct Override {
    InputAction* action;
    size_t binding;
    std::string path;
};

Override ReadOverride(std::span<InputActionMap* const> maps, const nlohmann::json& entry) {
    std::string map = entry.at("map"), name = entry.at("action"), path = entry.at("path");
    InputAction* action = FindAction(maps, map, name);
    if (!action) throw std::invalid_argument(fmt::format("there is no action {} in {}", name, map));
    const auto& binding = entry.at("binding");
    // The test of the type comes first, so -1 and 1.5 are refused before they are converted. With
    // two bindings, 0 and 1 pass.
    if (!binding.is_number_unsigned() || binding.get<uint64_t>() >= action->Bindings().size())
        throw std::invalid_argument(name + " has no such binding");
    // An empty path is allowed: it leaves the binding without a control.
    if (!path.empty() && !FindControl(path)) throw std::invalid_argument("there is no control " + path);
    return {action, binding, std::move(path)};
}

} // namespace

InputAction& InputActionMap::Add(std::string actionName, ActionKind kind, std::vector<std::string> paths) {
    actions.push_back(std::make_unique<InputAction>(std::move(actionName), kind, std::move(paths)));
    return *actions.back();
}

void InputActionMap::Enable() {
    for (const auto& action : actions)
        action->Enable();
}

void InputActionMap::Disable() {
    for (const auto& action : actions)
        action->Disable();
}

bool InputActionMap::IsEnabled() const {
    // One enabled action is enough; a map without actions counts as disabled.
    return std::ranges::any_of(actions, [](const auto& action) { return action->IsEnabled(); });
}

std::string SaveBindingOverridesAsJson(std::span<InputActionMap* const> maps) {
    // The ordered kind keeps the keys as they are written below instead of sorting them.
    auto overrides = nlohmann::ordered_json::array();
    for (const InputActionMap* map : maps)
        for (const auto& action : map->Actions())
            for (size_t i = 0; i < action->Bindings().size(); ++i)
                if (const auto& path = action->Bindings()[i].overridePath)
                    overrides.push_back(
                        {{"map", map->Name()}, {"action", action->Name()}, {"binding", i}, {"path", *path}});
    return nlohmann::ordered_json{{"overrides", overrides}}.dump(2) + "\n";
}

void LoadBindingOverridesFromJson(std::span<InputActionMap* const> maps, const std::string& text) {
    std::vector<Override> overrides;
    const auto document = nlohmann::json::parse(text);
    const auto& entries = document.at("overrides");
    for (size_t i = 0; i < entries.size(); ++i) {
        try {
            overrides.push_back(ReadOverride(maps, entries.at(i)));
        } catch (const std::exception& error) {
            // Entries are counted from 1 in the message.
            throw std::invalid_argument(fmt::format("entry {}: {}", i + 1, error.what()));
        }
    }
    // Reached only when all entries are good, so a bad text leaves the present overrides alone.
    // Bindings that the text doesn't name go back to their own paths.
    RemoveAllBindingOverrides(maps);
    for (Override& chosen : overrides)
        chosen.action->ApplyBindingOverride(chosen.binding, std::move(chosen.path));
}

void RemoveAllBindingOverrides(std::span<InputActionMap* const> maps) {
    for (const InputActionMap* map : maps)
        for (const auto& action : map->Actions())
            for (size_t i = 0; i < action->Bindings().size(); ++i)
                action->RemoveBindingOverride(i);
}

} // namespace engine
