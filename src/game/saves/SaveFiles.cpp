#include "game/saves/SaveFiles.h"

#include "assets/SaveFileManager.h"
#include "foundation/ByteReader.h"
#include "foundation/Log.h"
#include "game/saves/SaveCheck.h"
#include "game/saves/SaveFormat.h"
#include "game/saves/TextCipher.h"

#include <algorithm>
#include <filesystem>
#include <fmt/format.h>
#include <functional>
#include <future>
#include <utility>

static std::string FilePath(int32_t slot, std::string_view saveName, std::string_view ending) {
    return fmt::format("slot{}/{}{}", slot, saveName, ending);
}
static std::string SavePath(int32_t slot, std::string_view saveName) {
    return FilePath(slot, saveName, ".save");
}
static std::string SummaryPath(int32_t slot, std::string_view saveName) {
    return FilePath(slot, saveName, ".json");
}

static SaveFileManager& Store() {
    return DataFolder();
}
static bool WriteText(const std::string& path, std::string_view text) {
    return Store().WriteFile(path, std::as_bytes(std::span(text)));
}
static std::string ReadText(const std::string& path) {
    const auto content = Store().ReadFile(path);
    if (!content) throw SaveError(path + " is missing");
    return std::string(TextIn(*content));
}

// A save is there as soon as its main file is; so that one comes last. The disk writes the summary while the rest
// becomes text, because the game stands still meanwhile.
bool SaveFiles::Write(int32_t slot, std::string_view saveName, const SavedGame& game) {
    const std::string summary = WriteRecord(game.summary, JsonLayout::Compact);
    auto summaryWritten =
        std::async(std::launch::async, [&] { return WriteText(SummaryPath(slot, saveName), summary); });
    const std::string secret = TextCipher::OfTheGame().Encrypt(WriteRecord(game.root, JsonLayout::Compact));
    return summaryWritten.get() && WriteText(SavePath(slot, saveName), secret);
}

std::optional<SavedGame> SaveFiles::Read(int32_t slot, std::string_view saveName) {
    const std::string path = SavePath(slot, saveName);
    if (!Store().ReadFile(path)) return {};
    try {
        SavedGame game{.root = ReadRecord<SaveGameRoot>(TextCipher::OfTheGame().Decrypt(ReadText(path))),
                       .summary = ReadRecord<SaveSummary>(ReadText(SummaryPath(slot, saveName)))};
        std::ranges::for_each(game.root.levels, CheckSavedLevel);
        return game;
    } catch (const std::exception& error) {
        LogError("{} can't be loaded: {}", path, error.what());
        return {};
    }
}

bool SaveFiles::Copy(int32_t slot, std::string_view from, std::string_view to) {
    try {
        return WriteText(SummaryPath(slot, to), ReadText(SummaryPath(slot, from))) &&
               WriteText(SavePath(slot, to), ReadText(SavePath(slot, from)));
    } catch (const SaveError& error) {
        LogError("the save {} can't be copied: {}", from, error.what());
        return false;
    }
}

std::vector<std::string> SaveFiles::ListNewestFirst(int32_t slot) {
    namespace fs = std::filesystem;
    std::vector<std::pair<fs::file_time_type, std::string>> saves;
    std::error_code ignored; // a slot without a folder has no saves
    for (const auto& file : fs::directory_iterator(fmt::format("{}/slot{}", Store().GetSaveFolder(), slot), ignored))
        if (file.path().extension() == ".save") saves.emplace_back(file.last_write_time(ignored), file.path().stem());
    std::ranges::sort(saves, std::greater());
    std::vector<std::string> names;
    for (auto& [time, name] : saves)
        names.push_back(std::move(name));
    return names;
}

std::string SaveFiles::FindNewest(int32_t slot) {
    const std::vector<std::string> saves = ListNewestFirst(slot);
    return saves.empty() ? "" : saves.front();
}

bool SaveFiles::Exists(int32_t slot, std::string_view saveName) {
    return Store().ReadFile(SavePath(slot, saveName)).has_value();
}

std::optional<SaveSummary> SaveFiles::ReadSummary(int32_t slot, std::string_view saveName) {
    const std::string path = SummaryPath(slot, saveName);
    if (!Store().ReadFile(path)) return {};
    try {
        return ReadRecord<SaveSummary>(ReadText(path));
    } catch (const SaveError& error) {
        LogError("{} can't be read: {}", path, error.what());
        return {};
    }
}

bool SaveFiles::DeleteSlot(int32_t slot) {
    std::error_code error;
    std::filesystem::remove_all(fmt::format("{}/slot{}", Store().GetSaveFolder(), slot), error);
    if (error) LogError("the saves of slot {} can't be deleted: {}", slot, error.message());
    return !error;
}
