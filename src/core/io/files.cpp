#include "core/io/files.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <span>

#include "core/io/whole_file.h"
#include "core/log.h"

namespace fs = std::filesystem;

namespace {
constexpr std::array<std::string_view, 4> kPlaces{"", "res/", "res/ui/newui/", "res/data/"};

fs::path programFolder() {
    std::error_code error;
    const fs::path program = fs::read_symlink("/proc/self/exe", error);
    return error ? fs::current_path() : program.parent_path();
}

bool holdsResources(const fs::path& folder) {
    std::error_code error;
    return fs::is_directory(folder / "res", error);
}
}  // namespace

bool staysInside(std::string_view name) {
    if (name.empty() || name.find_first_of(std::string_view("\\:\0", 3)) != name.npos) return false;
    const fs::path path(name);
    return path.is_relative() && std::ranges::find(path, "..") == path.end();
}

Files::Files(fs::path writable, std::vector<fs::path> roots)
    : writable_(std::move(writable)), roots_(std::move(roots)) {
    roots_.insert(roots_.begin(), writable_);
}

std::optional<fs::path> Files::find(std::string_view name) const {
    if (!staysInside(name)) return std::nullopt;
    std::error_code error;
    const std::size_t places = name.starts_with("res/") ? 1 : kPlaces.size();  // a name with res/ is complete
    for (const fs::path& root : roots_)
        for (const std::string_view place : std::span(kPlaces).first(places))
            if (fs::path path = root / place / name; fs::is_regular_file(path, error)) return path;
    return std::nullopt;
}

std::optional<std::string> Files::read(std::string_view name) const {
    const auto path = find(name);
    return path ? readWholeFile(*path) : std::nullopt;
}

bool Files::writeWhole(std::string_view name, std::string_view bytes) const {
    return staysInside(name) && writeWholeFile(writable_ / name, bytes);
}

bool Files::createFolder(std::string_view name) const {
    std::error_code error;
    if (staysInside(name)) fs::create_directories(writable_ / name, error);
    return staysInside(name) && !error;
}

void Files::remove(std::string_view name) const {
    std::error_code error;
    if (staysInside(name)) fs::remove(writable_ / name, error);
}

std::vector<fs::path> Files::shippedRoots() {
    constexpr int kLevels = 4;  // from build/dev/bin up to the project, no further
    std::vector<fs::path> roots;
    fs::path folder = programFolder();
    for (int level = 0; level < kLevels; ++level, folder = folder.parent_path())
        for (const fs::path& root : {folder / "art", folder})
            if (holdsResources(root) && (root == folder || !std::getenv("KPNX_WITHOUT_ART"))) roots.push_back(root);
    std::ranges::reverse(roots);
    return roots;
}

fs::path Files::dataFolder() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return fs::path(data) / "village";
    if (const char* home = std::getenv("HOME"); home && *home) return fs::path(home) / ".local/share/village";
    return fs::temp_directory_path() / "village";
}
