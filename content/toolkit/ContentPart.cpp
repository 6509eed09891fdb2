/*
 * Brings the files of one part of the content into its output folder and makes only what the
 * record of the last run doesn't list under the same digest. The constructor reads that record,
 * Bring is called for each piece, from several threads if need be, and Finish comes last to delete
 * what no piece claimed and write the new record. A run that stops in between leaves a record
 * without digests, so the next one brings every piece again.
 */
#include "toolkit/ContentPart.h"

#include "toolkit/Digest.h"
#include "toolkit/Files.h"

#include <cstdlib>
#include <fstream>
#include <span>
#include <system_error>

#include <fmt/format.h>

namespace fs = std::filesystem;

namespace {

// Instead of the digest of a piece, while files are being changed: whoever finds it knows only their names.
const std::string Unfinished = "unfinished";

class TemporaryFolder {
public:
    TemporaryFolder() {
        std::string name = fs::temp_directory_path() / "content-XXXXXX";
        // Creates the folder and writes its real name over the six X, so name is the path only
        // after this call.
        if (!mkdtemp(name.data())) throw std::system_error(errno, std::generic_category(), name);
        path = name;
    }
    ~TemporaryFolder() {
        std::error_code ignored;
        fs::remove_all(path, ignored);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    fs::path path;
};

// All files below a folder one after another, each behind a line with its size and its path.
std::vector<std::byte> PutTogether(const fs::path& folder) {
    std::string all;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        const std::string file = ReadWholeFile(entry.path()).value();
        all += fmt::format("{} {}\n", file.size(), entry.path().lexically_relative(folder).string()) + file;
    }
    const auto bytes = std::as_bytes(std::span(all));
    return {bytes.begin(), bytes.end()};
}

// Answers their paths.
std::vector<std::string> TakeApart(std::span<const std::byte> all, const fs::path& folder) {
    std::vector<std::string> paths;
    // Each round takes one file off the front. In "5 a/b.png\nhello" the blank is at 1 and the
    // line ends at 9, so the path has 7 letters and the contents start at 10. The size decides
    // where they end, so they may hold line breaks themselves.
    while (!all.empty()) {
        const std::string_view text(reinterpret_cast<const char*>(all.data()), all.size());
        const size_t blank = text.find(' '), end = text.find('\n');
        const size_t size = std::stoul(std::string(text.substr(0, blank)));
        paths.emplace_back(text.substr(blank + 1, end - blank - 1));
        SaveFile(all.subspan(end + 1, size), folder / paths.back());
        all = all.subspan(end + 1 + size);
    }
    return paths;
}

} // namespace

ContentPart::ContentPart(fs::path folder, const std::string& name, std::string maker, const ContentCache& cache)
    : output(std::move(folder)), cache(cache), recordFile(output / (name + ".made")), tool(std::move(maker)) {
    std::ifstream record(recordFile);
    // The path is the rest of the line, so it may contain blanks.
    for (std::string digest, file; record >> digest && std::getline(record >> std::ws, file);) {
        before.emplace(digest, file);
        filesBefore.insert(file);
    }
}

// Until all is done nobody may rely on what the record says.
void ContentPart::BeginChange() {
    // Called with the mutex held, so only the first changed piece writes this.
    if (changes) return;
    changes = true;
    std::string record;
    for (const std::string& file : filesBefore)
        record += fmt::format("{} {}\n", Unfinished, file);
    SaveText(record, recordFile);
}

void ContentPart::Bring(std::string_view inputs, const std::function<void(const fs::path& folder)>& make) {
    // The maker is part of the digest: another one makes everything anew.
    const std::string digest = DigestOf(fmt::format("{}\n{}", tool, inputs));
    {
        // The lock covers only the bookkeeping. Making and saving happen outside it, so pieces can
        // be made side by side.
        const std::lock_guard lock(mutex);
        if (const auto [first, last] = before.equal_range(digest); first != last) {
            now.insert(first, last);
            return;
        }
        BeginChange();
    }
    const std::vector<std::byte> files = cache.Get(digest, [&] {
        const TemporaryFolder folder;
        make(folder.path);
        return PutTogether(folder.path);
    });
    const std::vector<std::string> paths = TakeApart(files, output);
    const std::lock_guard lock(mutex);
    for (const std::string& path : paths)
        now.emplace(digest, path);
}

// Reads what Bring has gathered without taking the lock, so all calls of Bring must have returned.
void ContentPart::Finish() {
    std::set<std::string> forgotten = filesBefore;
    std::string record;
    for (const auto& [digest, file] : now) {
        forgotten.erase(file);
        record += fmt::format("{} {}\n", digest, file);
    }
    if (!changes && forgotten.empty()) return;
    for (const std::string& file : forgotten)
        fs::remove(output / file);
    SaveText(record, recordFile);
}
