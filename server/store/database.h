#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>

struct sqlite3;

namespace server {

// The file of a world: one table of kind, id and text. Only its owner can read it, and only one server at a time.
// Whatever fails throws.
class Database {
public:
    using Rows = std::map<std::int64_t, std::string>;                                            // of one kind
    using Changes = std::map<std::pair<std::string, std::int64_t>, std::optional<std::string>>;  // no text: erased

    explicit Database(const std::filesystem::path& file);

    std::map<std::string, Rows> readAll();
    void write(const Changes& changes);  // all of them or none

private:
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> base_;
};

}  // namespace server
