/*
 * Sends log lines to the innermost LogCapture if there is one, otherwise to standard error and the
 * kept file. Captures form a chain through their outer pointers, so they must end in the reverse
 * order of their creation.
 */
#include "foundation/Log.h"

#include "foundation/LogFile.h"

#include <algorithm>
#include <cstdio>
#include <mutex>
#include <set>

namespace {

LogCapture* currentCapture = nullptr;
std::FILE* keptLog = nullptr;

} // namespace

void WriteLog(LogLevel level, std::string_view text) {
    static std::mutex turn; // saves are written by a thread of their own
    const std::lock_guard lock(turn);
    // A captured line reaches neither standard error nor the file.
    if (currentCapture) {
        currentCapture->lines.push_back({level, std::string(text)});
        return;
    }
    // Indexed by LogLevel, so the order must match the enum.
    constexpr const char* prefixes[] = {"", "warning: ", "error: "};
    for (std::FILE* file : {stderr, keptLog}) {
        if (!file) continue;
        std::fprintf(file, "%s%.*s\n", prefixes[static_cast<int>(level)], static_cast<int>(text.size()), text.data());
        std::fflush(file); // the last words before a crash count most
    }
}

// A failed rename, as on a first run, is ignored; if the file can't be opened, keptLog is null and
// WriteLog skips it.
void KeepLogIn(const std::string& path) {
    std::rename(path.c_str(), (path + ".before").c_str());
    keptLog = std::fopen(path.c_str(), "w");
}

static std::set<std::string, std::less<>> writtenOnce;

// The level isn't part of the key: a text once logged as a warning is not repeated as an error.
void LogOnce(LogLevel level, std::string_view text) {
    if (writtenOnce.emplace(text).second) WriteLog(level, text);
}

LogCapture::LogCapture() : outer(currentCapture) {
    currentCapture = this;
    writtenOnce.clear(); // it hears everything once
}

LogCapture::~LogCapture() {
    currentCapture = outer;
}

bool LogCapture::Contains(std::string_view part) const {
    return std::any_of(lines.begin(), lines.end(),
                       [&](const LogLine& line) { return line.text.find(part) != std::string::npos; });
}

int LogCapture::Count(LogLevel level) const {
    return static_cast<int>(
        std::count_if(lines.begin(), lines.end(), [&](const LogLine& line) { return line.level == level; }));
}
