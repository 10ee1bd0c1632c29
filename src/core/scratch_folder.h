#pragma once

#include <unistd.h>

#include <filesystem>

// A folder that is gone with it, for tests and trials. In memory where there is such a place: a server that plays an
// hour in a second saves more often than a disk can.
class ScratchFolder {
public:
    ScratchFolder() {
        const std::filesystem::path memory = "/dev/shm";
        std::string name = (exists(memory) ? memory : std::filesystem::temp_directory_path()) / "village.XXXXXX";
        path = mkdtemp(name.data());
    }
    ~ScratchFolder() { std::filesystem::remove_all(path); }
    ScratchFolder(const ScratchFolder&) = delete;
    ScratchFolder& operator=(const ScratchFolder&) = delete;

    std::filesystem::path path;
};
