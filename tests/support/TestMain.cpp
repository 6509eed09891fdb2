#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <string>
#include <unistd.h>

// testing::TempDir() is a folder of this run alone, so that several can go on at once.
int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    const std::string folder = testing::TempDir() + "shooter-test-" + std::to_string(getpid()) + "/";
    std::filesystem::create_directories(folder);
    setenv("TEST_TMPDIR", folder.c_str(), 1);
    int result = RUN_ALL_TESTS();
    std::filesystem::remove_all(folder);
    return result;
}
