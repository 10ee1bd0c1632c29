/*
 * Keeps the records of a world in an SQLite file: readAll fetches them by kind and id, and write
 * applies a set of changes as one transaction. Every result code of SQLite that matters passes
 * through check, which turns failures into exceptions, while Statement and base_ release their
 * handles on the way out.
 */
#include "server/store/database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include <stdexcept>

namespace server {
namespace {

void check(sqlite3* base, int result) {
    if (result == SQLITE_OK || result == SQLITE_ROW || result == SQLITE_DONE) return;
    const std::string reason = result == SQLITE_BUSY ? "another server is using it" : sqlite3_errmsg(base);
    throw std::runtime_error("the store fails: " + reason);
}

void execute(sqlite3* base, const char* sql) { check(base, sqlite3_exec(base, sql, nullptr, nullptr, nullptr)); }

class Statement {
public:
    Statement(sqlite3* base, const char* sql) : base_(base) {
        // If this throws, the destructor doesn't run, but a failed prepare leaves statement_ null,
        // so there is nothing to release.
        check(base, sqlite3_prepare_v2(base, sql, -1, &statement_, nullptr));
    }
    ~Statement() { sqlite3_finalize(statement_); }
    Statement(const Statement&) = delete;
    Statement& operator=(const Statement&) = delete;

    bool nextRow() {
        const int result = sqlite3_step(statement_);
        check(base_, result);
        return result == SQLITE_ROW;
    }
    std::int64_t integer(int column) const { return sqlite3_column_int64(statement_, column); }
    std::string text(int column) const {
        // The blob is fetched before its size, the order that SQLite asks for. Taking the size
        // from SQLite keeps zero bytes within the text; an empty one gives a null pointer and size
        // 0, thus an empty string.
        const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement_, column));
        return {bytes, bytes + sqlite3_column_bytes(statement_, column)};
    }
    // Binds the values from left to right to places 1, 2 and so on, runs the statement to its end,
    // and resets it for the next call.
    void run(const auto&... values) {
        int place = 0;
        (bind(++place, values), ...);
        nextRow();
        sqlite3_reset(statement_);
    }

private:
    void bind(int place, std::int64_t number) { check(base_, sqlite3_bind_int64(statement_, place, number)); }
    void bind(int place, const std::string& text) {
        // The null destructor means that SQLite keeps only the pointer. The string must therefore
        // outlive the step in run, so hand run a std::string: a literal would become a temporary
        // that is gone by then.
        check(base_, sqlite3_bind_text64(statement_, place, text.data(), text.size(), nullptr, SQLITE_UTF8));
    }

    sqlite3* base_;
    sqlite3_stmt* statement_ = nullptr;
};

// Made by hand for its rights: SQLite gives its journal the same.
void createForOwner(const std::filesystem::path& file) {
    std::filesystem::create_directories(file.parent_path());
    // O_EXCL leaves an existing file as it is. A failure goes unreported here, as sqlite3_open
    // follows and is checked.
    const int made = open(file.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, 0600);
    if (made >= 0) close(made);
}

}  // namespace

Database::Database(const std::filesystem::path& file) : base_(nullptr, sqlite3_close) {
    createForOwner(file);
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(file.c_str(), &opened);
    // Before the check: even a failed open usually yields a handle, which has to be closed and
    // which holds the error message.
    base_.reset(opened);
    check(opened, result);
    // The lock of the first transaction is held until the end. A power cut may lose the last saves, but only whole.
    execute(opened,
            "PRAGMA locking_mode = EXCLUSIVE; PRAGMA synchronous = NORMAL; PRAGMA journal_mode = WAL;"
            "BEGIN EXCLUSIVE;"
            "CREATE TABLE IF NOT EXISTS records (kind TEXT, id INTEGER, json TEXT, PRIMARY KEY (kind, id));"
            "COMMIT");
}

std::map<std::string, Database::Rows> Database::readAll() {
    std::map<std::string, Rows> kinds;
    for (Statement rows(base_.get(), "SELECT kind, id, json FROM records"); rows.nextRow();)
        kinds[rows.text(0)][rows.integer(1)] = rows.text(2);
    return kinds;
}

void Database::write(const Changes& changes) try {
    execute(base_.get(), "BEGIN");
    Statement put(base_.get(), "INSERT OR REPLACE INTO records VALUES (?, ?, ?)");
    Statement erase(base_.get(), "DELETE FROM records WHERE kind = ? AND id = ?");
    for (const auto& [key, text] : changes) {
        if (text)
            put.run(key.first, key.second, *text);
        else
            erase.run(key.first, key.second);
    }
    execute(base_.get(), "COMMIT");
} catch (const std::runtime_error&) {
    // Autocommit is on again if BEGIN failed or SQLite has already rolled back by itself. A
    // ROLLBACK would then fail too, and its error would hide the first one.
    if (!sqlite3_get_autocommit(base_.get())) execute(base_.get(), "ROLLBACK");
    throw;
}

}  // namespace server
