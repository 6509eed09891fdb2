#pragma once

#include <fmt/core.h>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// One log for the whole program. Lines go to standard error; tests read them back through a LogCapture.
enum class LogLevel { Info, Warning, Error };

void WriteLog(LogLevel level, std::string_view text);

template <class... Args> void LogInfo(fmt::format_string<Args...> format, Args&&... args) {
    WriteLog(LogLevel::Info, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args> void LogWarning(fmt::format_string<Args...> format, Args&&... args) {
    WriteLog(LogLevel::Warning, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args> void LogError(fmt::format_string<Args...> format, Args&&... args) {
    WriteLog(LogLevel::Error, fmt::format(format, std::forward<Args>(args)...));
}
// The same, but each text is written only the first time: for what would otherwise repeat with every step or entity.
void LogOnce(LogLevel level, std::string_view text);

struct LogLine {
    LogLevel level;
    std::string text;
};

// Collects the lines written while it lives, instead of printing them.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    const std::vector<LogLine>& Lines() const { return lines; }
    bool Contains(std::string_view part) const;
    int Count(LogLevel level) const;

private:
    friend void WriteLog(LogLevel, std::string_view);
    std::vector<LogLine> lines;
    LogCapture* outer;
};
