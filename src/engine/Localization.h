#pragma once

#include "engine/Event.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Locale {
    std::string code; // `en`, also the folder of its texts
    std::string name; // as its speakers call it
};

// Texts of one subject in one language, by key.
class StringTable {
public:
    StringTable() = default;
    explicit StringTable(std::map<std::string, std::string, std::less<>> entries) : entries(std::move(entries)) {}

    // None when the table has no such key.
    const std::string* GetEntry(std::string_view key) const;

private:
    std::map<std::string, std::string, std::less<>> entries;
};

// The languages of the game: `texts/locales.json` lists them, `texts/en/uitexts.json` is the English `UiTexts`.
class Localization {
public:
    static const std::vector<Locale>& AvailableLocales();
    // At first the one that fits the user's system, else the first of the list.
    static const Locale& SelectedLocale();
    static void SelectLocale(std::string_view code);
    static inline Event<> selectedLocaleChanged;

    // A table in the selected language. A missing or damaged file gives an empty table and an error in the log.
    static std::shared_ptr<const StringTable> GetTable(std::string_view name);

    static void Reset();
};

} // namespace engine
