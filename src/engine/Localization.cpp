/*
 * Reads the list of languages on first use, selects one and serves its text tables from a cache
 * that GetTable fills. `selected` has a meaning only once the list is read, so SelectedLocale and
 * SelectLocale go through AvailableLocales first.
 */
#include "engine/Localization.h"

#include "engine/Resources.h"
#include "foundation/Log.h"
#include "foundation/Numbers.h"

#include <algorithm>
#include <cstdlib>
#include <nlohmann/json.hpp>

namespace engine {

namespace {

// Empty means not read yet, which works because ReadLocales never returns an empty list.
std::vector<Locale> locales;
size_t selected = 0;
std::map<std::string, std::shared_ptr<const StringTable>, std::less<>> tables; // of the selected locale

std::vector<Locale> ReadLocales() {
    auto file = Resources::ReadFile("texts/locales.json");
    std::vector<Locale> list;
    if (file) {
        try {
            for (const auto& entry : nlohmann::json::parse(*file))
                list.push_back({entry.at("code"), entry.at("name")});
        } catch (const nlohmann::json::exception& error) {
            LogError("texts/locales.json: {}", error.what());
        }
    }
    // Entries read before an error stay in the list; this one serves only when there are none.
    if (list.empty()) list.push_back({"en", "English"});
    return list;
}

// `de_DE.UTF-8` and the like.
std::string SystemLanguage() {
    // The first variable that isn't empty decides. `de_DE.UTF-8` is cut at `_` to `de`, and a
    // value without a separator stays whole.
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(variable); value && *value)
            return ToLower(std::string_view(value).substr(0, std::string_view(value).find_first_of("_.@")));
    return "";
}

// An unknown code gives locales.size(), which callers must check before they use the index.
size_t IndexOf(std::string_view code) {
    return std::ranges::find(locales, code, &Locale::code) - locales.begin();
}

std::shared_ptr<const StringTable> ReadTable(std::string_view name) {
    std::string path = "texts/" + Localization::SelectedLocale().code + "/" + ToLower(name) + ".json";
    auto file = Resources::ReadFile(path);
    if (!file) {
        LogError("{}: there is no such text table", path);
        // GetTable keeps this empty table too, so a missing file is logged once for a name until
        // the cache is cleared, not at each request.
        return std::make_shared<StringTable>();
    }
    try {
        return std::make_shared<StringTable>(
            nlohmann::json::parse(*file).get<std::map<std::string, std::string, std::less<>>>());
    } catch (const nlohmann::json::exception& error) {
        LogError("{}: {}", path, error.what());
        return std::make_shared<StringTable>();
    }
}

} // namespace

const std::string* StringTable::GetEntry(std::string_view key) const {
    auto found = entries.find(key);
    return found == entries.end() ? nullptr : &found->second;
}

const std::vector<Locale>& Localization::AvailableLocales() {
    if (locales.empty()) {
        locales = ReadLocales();
        selected = IndexOf(SystemLanguage());
        if (selected == locales.size()) selected = 0;
    }
    return locales;
}

const Locale& Localization::SelectedLocale() {
    return AvailableLocales()[selected];
}

void Localization::SelectLocale(std::string_view code) {
    AvailableLocales();
    size_t index = IndexOf(code);
    if (index == selected || index == locales.size()) return;
    selected = index;
    // Cleared before the listeners are told, or they would get tables of the old language again.
    // Tables still held elsewhere live on through their shared_ptr.
    tables.clear();
    selectedLocaleChanged();
}

std::shared_ptr<const StringTable> Localization::GetTable(std::string_view name) {
    auto found = tables.find(name);
    if (found == tables.end()) found = tables.emplace(name, ReadTable(name)).first;
    return found->second;
}

void Localization::Reset() {
    locales.clear();
    selected = 0;
    tables.clear();
    selectedLocaleChanged.Clear();
}

} // namespace engine
