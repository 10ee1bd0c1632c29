#pragma once

#include <unistd.h>

#include <filesystem>
#include <stdexcept>
#include <string>
#include <system_error>

// A folder that is gone with it, for tests and trials. In memory where there is such a place: a server that plays an
// hour in a second saves more often than a disk can.
class ScratchFolder {
public:
    ScratchFolder() = default;
    ~ScratchFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    ScratchFolder(const ScratchFolder&) = delete;
    ScratchFolder& operator=(const ScratchFolder&) = delete;

    std::filesystem::path operator/(const std::filesystem::path& name) const { return path / name; }

    const std::filesystem::path path = make();  // const: who moved it out of a temporary would leave the folder behind

private:
    static std::string make() {
        const std::filesystem::path memory = "/dev/shm";
        std::string name = (exists(memory) ? memory : std::filesystem::temp_directory_path()) / "village.XXXXXX";
        if (!mkdtemp(name.data())) throw std::runtime_error("no folder could be made as " + name);
        return name;
    }
};
