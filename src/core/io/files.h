#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Finds the game's files by the names that code and data use: "res/sound/a.ogg", "sound/a.ogg" and a bare
// "h_head_image_w.png" all lead to the file. What was downloaded or saved (the writable folder) hides what was shipped.
//
// Names may come from outside: one that would leave the folders (absolute, "..") finds nothing and writes nothing.
class Files {
public:
    explicit Files(std::filesystem::path writable, std::vector<std::filesystem::path> roots = shippedRoots());

    std::optional<std::filesystem::path> find(std::string_view name) const;  // the full path
    bool exists(std::string_view name) const { return find(name).has_value(); }
    std::optional<std::string> read(std::string_view name) const;  // text or bytes, as they stand

    // These write to the writable folder, under the names that read() takes.
    bool writeWhole(std::string_view name, std::string_view bytes) const;
    bool createFolder(std::string_view name) const;
    void remove(std::string_view name) const;  // a missing file is no error
    const std::filesystem::path& writable() const { return writable_; }

    // The folders with a `res` around the program: in a checkout the project's own, the made art, the build's.
    // Tests set KPNX_WITHOUT_ART: they need no pictures, and decoding them would take most of their time.
    static std::vector<std::filesystem::path> shippedRoots();
    // Where this device keeps a player's data.
    static std::filesystem::path dataFolder();

private:
    std::filesystem::path writable_;
    std::vector<std::filesystem::path> roots_;  // in the order of the search, the writable folder first
};

// Whether a name stays below the folder that it is joined to.
bool staysInside(std::string_view name);
