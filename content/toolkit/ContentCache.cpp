#include "toolkit/ContentCache.h"

#include "toolkit/Digest.h"
#include "toolkit/Files.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <optional>
#include <span>
#include <string>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <fmt/format.h>

namespace fs = std::filesystem;

namespace {

// One at a time holds it. Without the file, when there is no place for it, everybody does.
class FileLock {
public:
    explicit FileLock(fs::path path) : path(std::move(path)), file(open(this->path.c_str(), O_CREAT | O_RDWR, 0666)) {
        flock(file, LOCK_EX);
    }
    // Whoever has waited for it finds the piece, and whoever comes later does without.
    ~FileLock() {
        unlink(path.c_str());
        close(file);
    }
    FileLock(const FileLock&) = delete;
    FileLock& operator=(const FileLock&) = delete;

private:
    fs::path path;
    int file;
};

// None when it isn't there or isn't whole. A file begins with the digest of the rest.
std::optional<std::vector<std::byte>> Read(const fs::path& path) {
    const std::optional<std::string> file = ReadWholeFile(path);
    if (!file || file->size() < DigestLength) return {};
    const std::string_view text = std::string_view(*file).substr(DigestLength);
    if (DigestOf(text) != file->substr(0, DigestLength)) return {};
    std::error_code ignored;
    fs::last_write_time(path, fs::file_time_type::clock::now(), ignored); // see Trim
    const auto bytes = std::as_bytes(std::span(text));
    return std::vector(bytes.begin(), bytes.end());
}

// All at once, since others read meanwhile. When there is no room, the next one makes it again.
void Write(const fs::path& path, std::span<const std::byte> bytes) {
    const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    const fs::path unfinished = fmt::format("{}.{}", path.string(), getpid());
    std::ofstream out(unfinished, std::ios::binary);
    out << DigestOf(text) << text;
    out.close();
    std::error_code failed;
    if (out) fs::rename(unfinished, path, failed);
    if (!out || failed) fs::remove(unfinished, failed);
}

} // namespace

ContentCache::ContentCache(fs::path place) : folder(std::move(place)) {
    std::error_code ignored;
    fs::create_directories(folder, ignored);
}

fs::path ContentCache::UsualFolder() {
    const char *caches = std::getenv("XDG_CACHE_HOME"), *home = std::getenv("HOME");
    const fs::path usual = caches && *caches == '/' ? fs::path(caches) : fs::path(home ? home : "/tmp") / ".cache";
    return usual / "shooter-content";
}

std::vector<std::byte> ContentCache::Get(std::string_view inputs,
                                         const std::function<std::vector<std::byte>()>& make) const {
    const fs::path file = folder / DigestOf(inputs);
    if (auto made = Read(file)) return *std::move(made);
    const FileLock lock(file.string() + ".lock");
    if (auto made = Read(file)) return *std::move(made);
    std::vector<std::byte> made = make();
    Write(file, made);
    return made;
}

void ContentCache::Trim(uintmax_t limit) const {
    struct Piece {
        fs::file_time_type lastUse;
        uintmax_t size;
        fs::path path;
    };
    std::vector<Piece> pieces;
    uintmax_t all = 0;
    std::error_code gone; // others trim, too
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, gone)) {
        const Piece piece{entry.last_write_time(gone), entry.file_size(gone), entry.path()};
        if (gone) continue;
        all += piece.size;
        pieces.push_back(piece);
    }
    std::ranges::sort(pieces, {}, &Piece::lastUse);
    for (const Piece& piece : pieces) {
        if (all <= limit) return;
        all -= piece.size;
        fs::remove(piece.path, gone);
    }
}
