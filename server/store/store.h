#pragma once

#include <cstdint>
#include <filesystem>
#include <future>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "server/store/database.h"

namespace server {

struct SetBack;  // dates.h

// How the store handles the records of one kind, whose type it doesn't know.
struct RecordType {
    const char* kind;
    std::shared_ptr<void> (*copy)(const void* record);
    void (*assign)(void* record, const void* from);
    std::string (*write)(const void* record);
    std::shared_ptr<void> (*read)(std::string_view text, std::int64_t id);  // throws when it is damaged
    bool (*isIrreplaceable)(std::int64_t id);  // when it is damaged, nothing takes its place
    void (*moveDates)(void* record, const SetBack& clock);
};

// Every kind is introduced before main(), by being used anywhere, so that a store reads all that it holds at its start.
const std::vector<const RecordType*>& recordTypes();
bool introduce(const RecordType& type);

struct Table {
    const RecordType* type = nullptr;
    std::map<std::int64_t, std::shared_ptr<void>> records;
    std::map<std::int64_t, std::string> damaged;  // the irreplaceable ones: their rows stay in the file as they are
    std::int64_t lastId = 0;
};

// All records of a world, in memory, with what it takes to undo a change and to save one. Services use it through
// Records and Accounts.
//
// A damaged row is moved to the kind "damaged KIND ID", where nothing reads or overwrites it, and the world goes on as
// if there had never been such a record.
class Store {
public:
    explicit Store(const std::filesystem::path& file);

    Table& table(const RecordType& type) { return tables_.at(type.kind); }

    enum class Saving { IfDifferent, No };                      // No: what is changed can be worked out again
    void* touch(Table& table, std::int64_t id, Saving saving);  // before a change; null when there is no such record
    void put(Table& table, std::int64_t id, std::shared_ptr<void> record, Saving saving);  // null erases
    std::int64_t nextId(Table& table, std::int64_t firstId);
    std::uint64_t changesAsked() const { return changesAsked_; }  // counts up with each that is to be saved

    // A change stands between begin() and either undo() or commit(). One inside another is undone with the outer one.
    // What is touched outside any is saved as it stands at the next save().
    struct Touched {
        std::shared_ptr<void> place, before;  // the record and a copy of what it was; null: there was none
        Saving saving;
    };
    using Journal = std::map<std::pair<Table*, std::int64_t>, Touched>;
    void begin() { journals_.emplace_back(); }
    void undo();
    Journal commit();  // of the outermost: what it touched

    void moveDates(const SetBack& clock);  // of every record, as a change of its own

    // One transaction of all that has changed. A large one is written beside the work. Throws when the disk refuses
    // this one or has refused the one before; the changes are then kept for another try.
    void save();
    void waitUntilSaved();
    bool hasChanges() const { return !unsaved_.empty() || !loose_.empty(); }

private:
    using Kinds = std::map<std::string, Database::Rows>;
    void readTable(const RecordType& type, Kinds& saved);
    void readCounter(Table& table, Kinds& saved);
    void setAside(const std::string& kind, std::int64_t id, const Kinds& saved);
    void note(Table& table, std::int64_t id, Saving saving);
    void keep(const Table& table, std::int64_t id, const void* before);

    Database database_;
    std::map<std::string_view, Table> tables_;
    std::vector<Journal> journals_;
    std::set<std::pair<Table*, std::int64_t>> loose_;
    std::uint64_t changesAsked_ = 0;
    Database::Changes unsaved_, beingSaved_;
    std::future<void> saving_;
};

}  // namespace server
