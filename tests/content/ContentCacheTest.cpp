/*
 * Tests how built content is kept and reused. A cache hands out the bytes stored under a name, or
 * calls the maker it is given, and a content part uses such a cache to fill its output folder with
 * pieces. The tests count how often the makers run, while threads and processes compete, files are
 * damaged, space runs short or a build breaks off. In between, a level's text is read together
 * with what it includes, to see which changes show in it.
 */
#include "toolkit/ContentCache.h"

#include "levelreader/LevelText.h"
#include "toolkit/ContentPart.h"
#include "toolkit/Files.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <fstream>
#include <map>
#include <span>
#include <thread>

#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

std::vector<std::byte> Bytes(std::string_view text) {
    const auto bytes = std::as_bytes(std::span(text));
    return {bytes.begin(), bytes.end()};
}

// The folder itself is removed too, so the path leads to nothing until somebody creates it.
fs::path EmptyFolder(const char* name) {
    fs::path folder = fs::path(testing::TempDir()) / name;
    fs::remove_all(folder);
    return folder;
}

} // namespace

// Several threads of several processes want the same: it is made once.
TEST(ContentCache, MakesOnceWhatManyWant) {
    const fs::path folder = EmptyFolder("content_cache"), log = folder.string() + ".log";
    // The log lies beside the folder and not in it, so EmptyFolder leaves the one of an earlier
    // run.
    fs::remove(log);
    // Each call has a cache object of its own, so the callers have nothing but the folder in
    // common. The log is appended to: if two of them made the wall, it would hold two lines.
    const auto want = [&] {
        const auto made = ContentCache(folder).Get("a wall", [&] {
            std::ofstream(log, std::ios::app) << "made\n";
            // Making takes long enough for the others to arrive while it is still going on.
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
            return Bytes("bricks");
        });
        return made == Bytes("bricks");
    };
    for (int process = 0; process < 3; ++process) {
        // The parent goes on to start the next process; the child stays and does the work below.
        if (fork() > 0) continue;
        std::atomic<int> right = 0;
        {
            // Both threads are joined at the end of this block, so the sum is complete when it is
            // read.
            std::jthread one([&] { right += want(); }), other([&] { right += want(); });
        }
        // The child must leave here, or it would go on with the parent's test. _exit also skips
        // the cleanup at exit, which belongs to the parent.
        _exit(right == 2 ? 0 : 1);
    }
    for (int process = 0; process < 3; ++process) {
        int status = 0;
        wait(&status);
        EXPECT_EQ(status, 0);
    }
    EXPECT_EQ(ReadWholeFile(log), "made\n");
    EXPECT_EQ(ContentCache(folder).Get("another wall", [] { return Bytes("planks"); }), Bytes("planks"));
}

// Whatever has happened to its files: what comes out is what would be made.
TEST(ContentCache, NeverAnswersDamagedPieces) {
    const fs::path folder = EmptyFolder("content_cache");
    const ContentCache cache(folder);
    const auto get = [&] { return cache.Get("a wall", [] { return Bytes("bricks"); }); };
    get();
    const fs::path piece = fs::directory_iterator(folder)->path();
    // Resizing cuts the file off or fills it up with zeros. Whether the cache notices and makes
    // the piece again or still has it, the answer has to be the same six bytes.
    for (const uintmax_t size : {0, 10, 35}) {
        fs::resize_file(piece, size);
        EXPECT_EQ(get(), Bytes("bricks")) << size;
    }
    fs::remove_all(folder); // and it works without a place for them
    EXPECT_EQ(get(), Bytes("bricks"));
}

TEST(ContentCache, DropsWhatNobodyHasAskedForLongest) {
    const fs::path folder = EmptyFolder("content_cache");
    const ContentCache cache(folder);
    int made = 0;
    const auto get = [&](const char* name) {
        // The cache orders its pieces by when they were last used, so the uses must lie measurably
        // apart.
        std::this_thread::sleep_for(std::chrono::milliseconds(10)); // or both are used at the same time
        cache.Get(name, [&] { return ++made, Bytes(std::string(1000, 'x')); });
    };
    for (const char* name : {"old", "new", "old"})
        get(name);
    // Two pieces of 1000 bytes don't fit into 1500, so one has to go. The old one was made first
    // but asked for last, so it stays, and the new one has to be made a third time.
    cache.Trim(1500);
    get("old");
    EXPECT_EQ(made, 2);
    get("new");
    EXPECT_EQ(made, 3);
}

// A level is built again when it, or a file that an included one includes, has changed; and only then.
TEST(ContentPart, LevelsKnowWhatTheyInclude) {
    const fs::path folder = EmptyFolder("levels");
    const auto write = [&](const char* file, const std::string& text) {
        fs::create_directories((folder / file).parent_path());
        std::ofstream(folder / file) << text;
    };
    write("here.level", "include shared/parts\n");
    // Neither the indentation nor the remark behind the name may hide the include, and the name is
    // looked up beside this file, in shared.
    write("shared/parts.level", "  include more # which is below\n");
    write("shared/more.level", "set size 64\n");
    write("shared/other.level", "set size 32\n");
    const std::string before = ReadWithIncluded(folder / "here.level");
    write("shared/other.level", "set size 48\n");
    EXPECT_EQ(ReadWithIncluded(folder / "here.level"), before);
    write("shared/more.level", "set size 46\n");
    EXPECT_NE(ReadWithIncluded(folder / "here.level"), before);
}

// Each round is a build: what has changed is made, what stays is left alone, and what no piece has any more goes.
TEST(ContentPart, MakesOnlyWhatHasChanged) {
    const fs::path output = EmptyFolder("content_part");
    const ContentCache cache(EmptyFolder("content_cache"));
    // Returns the names of the pieces that had to be made, in the order of the map, which is
    // sorted. The output is compared with the wanted texts in every round, whether a piece was
    // made or not.
    const auto build = [&](const std::string& tool, const std::map<std::string, std::string>& pieces) {
        std::string made;
        ContentPart part(output, "things", tool, cache);
        for (const auto& [name, text] : pieces)
            part.Bring(name + text, [&](const fs::path& folder) {
                made += name;
                std::ofstream(folder / name) << text;
            });
        part.Finish();
        for (const auto& [name, text] : pieces)
            EXPECT_EQ(ReadWholeFile(output / name), text);
        return made;
    };
    EXPECT_EQ(build("1", {{"a", "x"}, {"b", "x"}}), "ab");
    EXPECT_EQ(build("1", {{"a", "x"}, {"b", "x"}}), "");
    // The key of b changes from bx to by, while ax stays, so b alone is made.
    EXPECT_EQ(build("1", {{"a", "x"}, {"b", "y"}}), "b");
    EXPECT_EQ(build("1", {{"a", "x"}}), "");
    EXPECT_FALSE(fs::exists(output / "b"));
    // The piece bx left the output two rounds ago, but the cache still has it from the first one.
    EXPECT_EQ(build("1", {{"a", "x"}, {"b", "x"}}), ""); // as it was before
    // Another tool makes all pieces anew, even under the same keys.
    EXPECT_EQ(build("2", {{"a", "x"}, {"b", "x"}}), "ab");

    try { // a build that ends in the middle
        ContentPart part(output, "things", "2", cache);
        // This piece is finished before the next one throws, and Finish is never reached. The
        // build after it has to set a right again, which the comparison inside it checks.
        part.Bring("az", [](const fs::path& folder) { std::ofstream(folder / "a") << "z"; });
        part.Bring("b?", [](const fs::path&) { throw std::runtime_error("a mistake"); });
        FAIL();
    } catch (const std::runtime_error&) {
    }
    build("2", {{"a", "x"}, {"b", "x"}});
}
