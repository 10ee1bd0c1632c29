/*
 * Formats lines and hands them to the current log: the console's, or that of the newest
 * LogCapture. One mutex guards the current log and its contents; routineShown is atomic and read
 * without it.
 */
#include "core/log.h"

#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <memory>
#include <mutex>
#include <set>
#include <utility>

struct Log {
    std::set<std::string, std::less<>> namesSeen;
    std::vector<std::string> captured;
    bool toConsole = true;
};

namespace {
std::mutex mutex;  // pictures are decoded, and their faults logged, beside the main thread
std::atomic<bool> routineShown = false;

Log*& current() {
    static Log console;
    static Log* log = &console;
    return log;
}

// The caller holds the mutex.
void write(std::string line) {
    Log& log = *current();
    if (!log.toConsole) return log.captured.push_back(std::move(line));
    line += '\n';
    std::fwrite(line.data(), 1, line.size(), stderr);
}
}  // namespace

void showRoutineLog(bool shown) { routineShown = shown; }

bool routineLogShown() { return routineShown; }

void writeLog(fmt::string_view format, fmt::format_args args) {
    std::string line = fmt::vformat(format, args);
    const std::lock_guard lock(mutex);
    write(std::move(line));
}

void writeLogOnce(std::string_view name, fmt::string_view format, fmt::format_args args) {
    const std::lock_guard lock(mutex);
    auto& seen = current()->namesSeen;
    if (seen.contains(name)) return;
    seen.emplace(name);
    // Formatted under the lock, and only for a new name; a formatter that logs would wait for
    // itself here.
    write(fmt::vformat(format, args));
}

// Starts with no names seen, so a name already logged to the console is captured once more.
// Captures may nest, but must end in reverse order, as each puts back the log it found.
LogCapture::LogCapture() : log_(std::make_unique<Log>()) {
    log_->toConsole = false;
    const std::lock_guard lock(mutex);
    before_ = std::exchange(current(), log_.get());
}

LogCapture::~LogCapture() {
    const std::lock_guard lock(mutex);
    current() = before_;
}

std::vector<std::string> LogCapture::lines() const {
    const std::lock_guard lock(mutex);
    return log_->captured;
}

int LogCapture::count(std::string_view part) const {
    return static_cast<int>(
        std::ranges::count_if(lines(), [&](const auto& line) { return line.find(part) != line.npos; }));
}
