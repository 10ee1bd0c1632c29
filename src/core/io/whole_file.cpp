/*
 * Reads files whole and replaces them whole. Writing goes through writeFlushed() to a temporary
 * neighbour, which a rename then puts in place. FolderLock keeps the read-change-write rounds of
 * several programs apart, but neither function takes it: the caller holds it around both.
 */
#include "core/io/whole_file.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fstream>

#include "core/log.h"

namespace {
bool writeAll(int file, std::string_view bytes) {
    // The system may take only a part, say 4 of 10 bytes; the loop goes on with the other 6. A
    // call broken off by a signal is tried again.
    while (!bytes.empty()) {
        const ssize_t written = write(file, bytes.data(), bytes.size());
        if (written < 0 && errno != EINTR) return false;
        if (written > 0) bytes.remove_prefix(static_cast<std::size_t>(written));
    }
    return fsync(file) == 0;
}

// Writes a new file and flushes it. The system puts the rest of its name in place of the X's at the end of `path`.
bool writeFlushed(std::string& path, std::string_view bytes) {
    const int file = mkostemp(path.data(), O_CLOEXEC);
    if (file < 0) return false;
    const bool written = writeAll(file, bytes);
    return close(file) == 0 && written;
}
}  // namespace

std::optional<std::string> readWholeFile(const std::filesystem::path& path) {
    std::error_code error;
    // A folder can open as a stream too, with a senseless size.
    if (!std::filesystem::is_regular_file(path, error)) return std::nullopt;
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file) return std::nullopt;
    std::string bytes(static_cast<std::size_t>(file.tellg()), '\0');
    file.seekg(0);
    if (!file.read(bytes.data(), static_cast<std::streamsize>(bytes.size()))) return std::nullopt;
    return bytes;
}

bool writeWholeFile(const std::filesystem::path& path, std::string_view bytes) {
    std::error_code error;
    std::filesystem::create_directories(path.parent_path(), error);
    std::string fresh = path.string() + ".XXXXXX";
    if (writeFlushed(fresh, bytes) && std::rename(fresh.c_str(), path.c_str()) == 0) return true;
    // Logged before the removal, which may change errno.
    devLog("can't write {}: {}", path.string(), std::strerror(errno));
    std::filesystem::remove(fresh, error);
    return false;
}

FolderLock::FolderLock(const std::filesystem::path& folder) {
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    // The lock sits on the folder, as a rename gives the file a new inode and a lock on the old
    // one would hold nobody back.
    folder_ = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder_ >= 0) flock(folder_, LOCK_EX);
}

FolderLock::~FolderLock() {
    if (folder_ >= 0) close(folder_);
}
