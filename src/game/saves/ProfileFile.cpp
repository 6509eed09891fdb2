/*
 * Keeps one profile as encrypted, indented JSON in the data folder. Saving hands the work to a
 * thread whose future stays in writing; loading and the next save wait for it first, so reads
 * don't meet a write halfway and writes don't overlap.
 */
#include "game/saves/ProfileFile.h"

#include "assets/DataFolderFiles.h"
#include "entities/SaveRecords.h"
#include "foundation/ByteReader.h"
#include "foundation/Log.h"
#include "game/saves/SaveFormat.h"
#include "game/saves/TextCipher.h"

#include <future>

static constexpr std::string_view FileName = "profile.dat";
static std::future<void> writing;

ProfileRecord LoadProfile() {
    WaitForProfile();
    DataFolderFiles& store = DataFolder();
    try {
        const auto file = store.ReadFile(FileName);
        if (!file) return {};
        return ReadRecord<ProfileRecord>(TextCipher::OfTheGame().Decrypt(TextIn(*file)));
    } catch (const SaveError& error) {
        LogError("{} can't be read and is put aside: {}", FileName, error.what());
        store.PutAside(FileName);
        return {};
    }
}

static void Write(const ProfileRecord& profile) {
    try {
        const std::string text = TextCipher::OfTheGame().Encrypt(WriteRecord(profile, JsonLayout::Indented));
        DataFolder().WriteFile(FileName, std::as_bytes(std::span(text)));
    } catch (const std::exception& error) {
        LogError("{} can't be written: {}", FileName, error.what());
    }
}

void SaveProfile(const ProfileRecord& profile) {
    WaitForProfile();
    // std::async copies profile for the thread, so the caller may change or destroy its own at
    // once.
    writing = std::async(std::launch::async, Write, profile);
}

void WaitForProfile() {
    if (writing.valid()) writing.wait();
}
