/*
 * Checks when the record of a built level still counts as current. The level is read for the list
 * of files it draws on, the builder writes a record of them, and the test then changes one file at
 * a time, asks again and puts it back, so that each answer has a single cause.
 */
#include "files/BuildRecord.h"

#include "mapcompiler/LevelReader.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace {

void Write(const std::filesystem::path& file, const std::string& text) {
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file) << text;
}

} // namespace

// A level is built again when it, a file that an included one includes, or the builder has changed; and only then.
TEST(BuildRecord, HoldsAsLongAsNothingHasChanged) {
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "build_record";
    const std::string level = "include shared/parts\n", parts = "include more\n", more = "set size 64\n";
    Write(folder / "here.level", level);
    Write(folder / "shared/parts.level", parts);
    Write(folder / "shared/more.level", more);
    Write(folder / "shared/other.level", "set size 32\n");
    const BuildRecord builder("builder 1", folder);
    const std::string record = builder.Write(ReadLevel(folder / "here.level").files);
    EXPECT_TRUE(builder.IsCurrent(record));

    Write(folder / "shared/other.level", "set size 48\n"); // which this level doesn't read
    EXPECT_TRUE(builder.IsCurrent(record));
    // An equal length shows that the size of a file isn't enough to tell a change.
    Write(folder / "shared/more.level", "set size 46\n"); // as long as before
    EXPECT_FALSE(builder.IsCurrent(record));
    Write(folder / "shared/more.level", more);
    // With the old text back the record holds again, although the file was written later: the text
    // decides, not the time.
    EXPECT_TRUE(builder.IsCurrent(record));
    Write(folder / "here.level", level + "set size 1\n");
    EXPECT_FALSE(builder.IsCurrent(record));
    Write(folder / "here.level", level);
    std::filesystem::remove(folder / "shared/parts.level");
    EXPECT_FALSE(builder.IsCurrent(record));
    Write(folder / "shared/parts.level", parts);

    // The files are whole again, so the answers below depend on the builder and the record alone.
    // The last record names the right builder but no files, and that must not pass for nothing
    // having changed.
    EXPECT_FALSE(BuildRecord("builder 2", folder).IsCurrent(record));
    EXPECT_FALSE(builder.IsCurrent(""));
    EXPECT_FALSE(builder.IsCurrent("builder 1\n"));
}
