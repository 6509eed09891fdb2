#pragma once

#include <string>
#include <string_view>

enum class JsonLayout { Compact, Indented };

// The text form of everything the game keeps on disk: SaveGameRoot, SaveSummary, ProfileRecord and SettingsRecord.
template <class Record> std::string WriteRecord(const Record& record, JsonLayout layout);
// What the text leaves out keeps its default. Throws a SaveError for what can't be such a record.
template <class Record> Record ReadRecord(std::string_view text);
