/*
 * Keeps encrypted saves in the data folder, each with a plain summary beside it. A write first
 * lists the slot to find the next number, then encrypts and stores on another thread, whose result
 * stays in writing. Reading, listing and deleting reach the folder through Store(), which waits
 * for that thread, so they don't meet a write halfway. Reading decrypts, parses and checks the
 * levels before a save is handed out.
 */
#include "game/saves/SaveFiles.h"

#include "assets/DataFolderFiles.h"
#include "foundation/ByteReader.h"
#include "foundation/Log.h"
#include "game/saves/SaveCheck.h"
#include "game/saves/SaveFormat.h"
#include "game/saves/TextCipher.h"

#include <algorithm>
#include <filesystem>
#include <fmt/format.h>
#include <functional>
#include <utility>

namespace fs = std::filesystem;

// Slot 2 and the name "auto" give slot2/auto.save and slot2/auto.json, relative to the save
// folder.
static std::string FilePath(int32_t slot, std::string_view saveName, std::string_view ending) {
    return fmt::format("slot{}/{}{}", slot, saveName, ending);
}
static std::string SavePath(int32_t slot, std::string_view saveName) {
    return FilePath(slot, saveName, ".save");
}
static std::string SummaryPath(int32_t slot, std::string_view saveName) {
    return FilePath(slot, saveName, ".json");
}

// Shared, so that WriteBehind can hand out a copy and WaitUntilWritten still has one to wait for.
static std::shared_future<bool> writing;

void SaveFiles::WaitUntilWritten() {
    // An exception kept in the future stays there: wait() doesn't throw it, get() does.
    if (writing.valid()) writing.wait();
}

static DataFolderFiles& Store() {
    SaveFiles::WaitUntilWritten();
    return DataFolder();
}

// The summary's file is there for the menus, which can't read all saves whenever they open.
static bool WriteBoth(int32_t slot, std::string_view saveName, std::string_view save, std::string_view summary) {
    const DataFolderFiles::NewFile files[] = {{SavePath(slot, saveName), std::as_bytes(std::span(save))},
                                              {SummaryPath(slot, saveName), std::as_bytes(std::span(summary))}};
    // DataFolder() and not Store(): this runs on the thread that writing stands for, which would
    // wait for itself.
    return DataFolder().WriteTogether(files);
}
static std::string ReadText(const std::string& path) {
    const auto content = Store().ReadFile(path);
    if (!content) throw SaveError(path + " is missing");
    return std::string(TextIn(*content));
}

static std::vector<std::string> ListNames(int32_t slot) {
    std::vector<std::string> names;
    const std::string folder = fmt::format("{}/slot{}", Store().GetSaveFolder(), slot);
    std::error_code none; // a slot without a folder has no saves
    fs::directory_iterator files(folder, none);
    // If this fails as well, files is the end iterator and the list stays empty.
    if (none) files = fs::directory_iterator(folder, none); // it may have failed for a moment
    for (const auto& file : files)
        if (file.path().extension() == ".save") names.push_back(file.path().stem());
    return names;
}

// From the newest to the oldest.
static std::vector<std::pair<int32_t, std::string>> ListByNumber(int32_t slot) {
    constexpr int32_t mostSaves = 1'000'000; // nobody has made more: such a number would stay the newest for good
    std::vector<std::pair<int32_t, std::string>> saves;
    for (const std::string& name : ListNames(slot))
        if (const auto summary = SaveFiles::ReadSummary(slot, name))
            saves.emplace_back(summary->number > mostSaves ? 0 : summary->number, name);
    // Pairs compare by number first, then by name, so equal numbers still have a fixed order.
    std::ranges::sort(saves, std::greater());
    return saves;
}

std::shared_future<bool> SaveFiles::WriteBehind(int32_t slot, std::vector<std::string> names, SaveGameRoot save) {
    // Listing waits for the write before this one, so its number counts: with 3 and 7 in the slot,
    // the new save gets 8.
    const auto older = ListByNumber(slot);
    save.summary.number = older.empty() ? 1 : older.front().first + 1;
    auto write = [slot, names = std::move(names), save = std::move(save), &cipher = TextCipher::OfTheGame()] {
        const std::string text = cipher.Encrypt(WriteRecord(save, JsonLayout::Compact));
        const std::string summary = WriteRecord(save.summary, JsonLayout::Compact);
        return std::ranges::all_of(names, [&](const auto& name) { return WriteBoth(slot, name, text, summary); });
    };
    return writing = std::async(std::launch::async, std::move(write));
}

bool SaveFiles::Write(int32_t slot, std::string_view saveName, SaveGameRoot save) {
    return WriteBehind(slot, {std::string(saveName)}, std::move(save)).get();
}

std::optional<SaveGameRoot> SaveFiles::Read(int32_t slot, std::string_view saveName) {
    const std::string path = SavePath(slot, saveName);
    if (!Exists(slot, saveName)) return {};
    try {
        auto save = ReadRecord<SaveGameRoot>(TextCipher::OfTheGame().Decrypt(ReadText(path)));
        // Throws for a bad level before the caller has a save to load from. Not all that comes
        // from here is a SaveError, hence the wider catch below.
        std::ranges::for_each(save.levels, CheckSavedLevel);
        return save;
    } catch (const std::exception& error) {
        LogError("{} can't be loaded: {}", path, error.what());
        return {};
    }
}

std::vector<std::string> SaveFiles::ListNewestFirst(int32_t slot) {
    std::vector<std::string> names;
    for (auto& [number, name] : ListByNumber(slot))
        names.push_back(std::move(name));
    return names;
}

std::string SaveFiles::FindNewest(int32_t slot) {
    const std::vector<std::string> saves = ListNewestFirst(slot);
    return saves.empty() ? "" : saves.front();
}

bool SaveFiles::HasSaves(int32_t slot) {
    // Damaged saves count too, as nothing is read; ListNewestFirst leaves them out.
    return !ListNames(slot).empty();
}

bool SaveFiles::Exists(int32_t slot, std::string_view saveName) {
    return Store().Exists(SavePath(slot, saveName));
}

std::optional<SaveSummary> SaveFiles::ReadSummary(int32_t slot, std::string_view saveName) {
    if (!Exists(slot, saveName)) return {};
    const std::string path = SummaryPath(slot, saveName);
    try {
        // A missing summary file ends up below as well, since ReadText throws a SaveError for it.
        return ReadRecord<SaveSummary>(ReadText(path));
    } catch (const SaveError& error) {
        LogWarning("{} can't be read, the save itself is asked: {}", path, error.what());
        const auto save = Read(slot, saveName);
        return save ? std::optional(save->summary) : std::nullopt;
    }
}

bool SaveFiles::DeleteSlot(int32_t slot) {
    std::error_code error;
    // Store() has waited, so no running write brings the folder back. A slot without a folder is
    // no error.
    fs::remove_all(fmt::format("{}/slot{}", Store().GetSaveFolder(), slot), error);
    if (error) LogError("the saves of slot {} can't be deleted: {}", slot, error.message());
    return !error;
}
