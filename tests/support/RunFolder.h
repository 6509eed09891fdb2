#pragma once

#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <string>
#include <unistd.h>

// As long as it lives, testing::TempDir() is a folder of this run alone, so that several can go on at once.
class RunFolder {
public:
    RunFolder() : path(testing::TempDir() + "shooter-test-" + std::to_string(getpid()) + "/") {
        std::filesystem::create_directories(path);
        setenv("TEST_TMPDIR", path.c_str(), 1);
    }
    ~RunFolder() {
        std::error_code gone;
        std::filesystem::remove_all(path, gone);
    }
    RunFolder(const RunFolder&) = delete;
    RunFolder& operator=(const RunFolder&) = delete;

private:
    std::string path;
};
