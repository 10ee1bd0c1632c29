#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

// All bytes of a file; none when it is missing or unreadable.
std::optional<std::string> readWholeFile(const std::filesystem::path& path);

// Writes beside the old file, flushes, then takes its place: whoever reads finds the old bytes or the new ones, never
// a part, whatever crashes and whoever else writes. Makes missing folders. Only its owner can read the file. False,
// with a log line, when the disk refuses.
bool writeWholeFile(const std::filesystem::path& path, std::string_view bytes);

// Held while a file is read, changed and written back: other programs that do the same in this folder wait.
class FolderLock {
public:
    explicit FolderLock(const std::filesystem::path& folder);  // a missing folder is made
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

private:
    int folder_;
};

// Why a file of the device can't be used: a line of it is wrong, or it can't be read at all (line 0).
struct FileFault {
    std::filesystem::path file;
    int line = 0;
};
