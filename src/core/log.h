#pragma once

#include <fmt/core.h>

#include <memory>
#include <string>
#include <string_view>
#include <vector>

void writeLog(fmt::string_view format, fmt::format_args args);
void writeLogOnce(std::string_view name, fmt::string_view format, fmt::format_args args);

// A line for the developer; players never see it. Text from outside is an argument, never the format.
template <class... Args>
void devLog(fmt::format_string<Args...> format, Args&&... args) {
    writeLog(format, fmt::make_format_args(args...));
}

// One line for each name, however often a frame asks for what is missing.
template <class... Args>
void logOnce(std::string_view name, fmt::format_string<Args...> format, Args&&... args) {
    writeLogOnce(name, format, fmt::make_format_args(args...));
}

// For lines that every run writes. They are shown only on request, as real errors would drown among them.
void showRoutineLog(bool shown);
bool routineLogShown();
template <class... Args>
void routineLog(fmt::format_string<Args...> format, Args&&... args) {
    if (routineLogShown()) writeLog(format, fmt::make_format_args(args...));
}

struct Log;

// Takes the lines that are logged while it lives, in place of the console.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    std::vector<std::string> lines() const;
    int count(std::string_view part) const;  // lines that hold this text

private:
    std::unique_ptr<Log> log_;
    Log* before_;
};
