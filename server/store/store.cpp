/*
 * Holds the records of each introduced kind in memory and carries their changes to the database.
 * The constructor reads every row and sets damaged ones aside. After that, touch and put note a
 * record in the innermost journal before it changes; undo restores from that journal, while the
 * outermost commit compares old and new text and puts the differences into unsaved_. save moves
 * unsaved_ to beingSaved_ and writes that as one batch, and waitUntilSaved has to collect the
 * result before beingSaved_ may be used again.
 */
#include "server/store/store.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <stdexcept>
#include <utility>

#include "core/log.h"
#include "server/store/dates.h"

namespace server {
namespace {

constexpr std::size_t fewRecords = 32;  // up to so many are written at once: the pause is too short to notice

constexpr std::int64_t idsSkipped = 1000;  // when the last id is unknown

// The counter is row 0 of a kind of its own. It outlives the records, so the id of an erased one
// isn't given out again after a restart.
std::string counterOf(const Table& table) { return std::string("last id of ") + table.type->kind; }

std::vector<const RecordType*>& introduced() {
    // A static inside the function exists from the first call on, whichever source file introduces
    // its kind first before main().
    static std::vector<const RecordType*> types;
    return types;
}

bool isId(std::int64_t number) { return number > 0 && number < earliestDate; }

}  // namespace

const std::vector<const RecordType*>& recordTypes() { return introduced(); }

bool introduce(const RecordType& type) {
    for (const RecordType* other : introduced())
        if (std::string_view(other->kind) == type.kind)
            throw std::logic_error(std::string("two kinds of records are saved as ") + type.kind);
    // The pointer is kept, so the type must live as long as the program.
    introduced().push_back(&type);
    return true;
}

Store::Store(const std::filesystem::path& file) : database_(file) {
    Kinds saved = database_.readAll();
    for (const RecordType* type : recordTypes()) readTable(*type, saved);
}

void Store::readTable(const RecordType& type, Kinds& saved) {
    Table& table = tables_[type.kind];
    table.type = &type;
    for (const auto& [id, text] : saved[type.kind]) {
        // Counted before the row is read, so that even the id of a damaged record isn't given to a
        // new one.
        if (isId(id)) table.lastId = std::max(table.lastId, id);
        try {
            // The right side runs first: when read throws, no empty entry is left behind in
            // records.
            table.records[id] = type.read(text, id);
        } catch (const std::exception& error) {
            devLog("{} {} is damaged and is kept aside: {}", type.kind, id, error.what());
            if (type.isIrreplaceable(id))
                table.damaged[id] = text;
            else
                setAside(type.kind, id, saved);
        }
    }
    readCounter(table, saved);
}

void Store::readCounter(Table& table, Kinds& saved) {
    const std::string counter = counterOf(table);
    const auto row = saved[counter].find(0);
    // Without a counter row the highest id among the records stands.
    if (row == saved[counter].end()) return;
    std::int64_t last = 0;
    const char* const end = row->second.data() + row->second.size();
    const auto [read, error] = std::from_chars(row->second.data(), end, last);
    // The number must fill the whole text: "12x" is damaged, not 12.
    if (error == std::errc{} && read == end && isId(last)) {
        table.lastId = std::max(table.lastId, last);
        return;
    }
    devLog("the {} is damaged and is kept aside", counter);
    setAside(counter, 0, saved);
    // Erased records may have had higher ids than those still there, so a gap is left: with 40 as
    // the highest known id, the next one given is 1041.
    table.lastId += idsSkipped;
    // Must follow setAside, which has just marked this same row for erasing; the new text replaces
    // that mark.
    unsaved_[{counter, 0}] = std::to_string(table.lastId);
}

void Store::setAside(const std::string& kind, std::int64_t id, const Kinds& saved) {
    const std::string place = fmt::format("damaged {} {}", kind, id);
    const auto earlier = saved.find(place);
    // Earlier damaged rows under the same id are kept: after 1 and 2 comes 3.
    const std::int64_t next =
        earlier == saved.end() || earlier->second.empty() ? 1 : earlier->second.rbegin()->first + 1;
    unsaved_[{place, next}] = saved.at(kind).at(id);
    // Copy and erasure wait in the same batch, so one isn't written without the other.
    unsaved_[{kind, id}] = std::nullopt;
}

void Store::note(Table& table, std::int64_t id, Saving saving) {
    const bool saved = saving == Saving::IfDifferent;
    if (saved) ++changesAsked_;
    // With no journal open there is no copy to compare with or go back to; the record is merely
    // remembered for the next save().
    if (journals_.empty()) {
        if (saved) loose_.emplace(&table, id);
        return;
    }
    const auto [entry, isNew] = journals_.back().try_emplace({&table, id});
    Touched& touched = entry->second;
    // A later touch with No doesn't cancel an earlier one that asked for saving.
    if (isNew || saved) touched.saving = saving;
    if (const auto record = table.records.find(id); isNew && record != table.records.end()) {
        touched.place = record->second;
        // Copied at the first touch alone, so that undo returns to the state at begin() however
        // often the record changes in between. `place` also keeps an erased record alive.
        touched.before = table.type->copy(record->second.get());
    }
}

void* Store::touch(Table& table, std::int64_t id, Saving saving) {
    const auto record = table.records.find(id);
    if (record == table.records.end()) return nullptr;
    note(table, id, saving);
    return record->second.get();
}

void Store::put(Table& table, std::int64_t id, std::shared_ptr<void> record, Saving saving) {
    // Checked before note, so a refusal leaves neither a journal entry nor a count.
    if (table.damaged.contains(id))
        throw std::runtime_error(fmt::format("the damaged {} {} isn't overwritten", table.type->kind, id));
    note(table, id, saving);
    table.lastId = std::max(table.lastId, id);
    const auto old = table.records.find(id);
    if (!record)
        table.records.erase(id);
    else if (old != table.records.end())
        table.type->assign(old->second.get(), record.get());
    else
        table.records[id] = std::move(record);
}

std::int64_t Store::nextId(Table& table, std::int64_t firstId) {
    table.lastId = std::max(table.lastId + 1, firstId);
    // Goes past the journal: undo doesn't take an id back, and one used by a refused request is
    // skipped. With lastId 7 and firstId 1 the result is 8; with lastId 0 and firstId 100 it is
    // 100.
    unsaved_[{counterOf(table), 0}] = std::to_string(table.lastId);
    return table.lastId;
}

// Records go back into the places that they had: sessions point at them.
void Store::undo() {
    for (const auto& [key, touched] : journals_.back()) {
        const auto [table, id] = key;
        // There was no such record at the first touch, so what has been added since goes away.
        if (!touched.place) {
            table->records.erase(id);
            continue;
        }
        table->type->assign(touched.place.get(), touched.before.get());
        table->records[id] = touched.place;
    }
    journals_.pop_back();
}

Store::Journal Store::commit() {
    Journal journal = std::move(journals_.back());
    journals_.pop_back();
    if (journals_.empty()) {
        for (const auto& [key, touched] : journal)
            if (touched.saving == Saving::IfDifferent) keep(*key.first, key.second, touched.before.get());
        return journal;
    }
    for (const auto& [key, touched] : journal) {
        // If the outer change has touched the record already, its older copy stays, since undoing
        // the outer one must go back further than this one began.
        Touched& outer = journals_.back().try_emplace(key, touched).first->second;
        if (touched.saving == Saving::IfDifferent) outer.saving = touched.saving;
    }
    return {};
}

void Store::keep(const Table& table, std::int64_t id, const void* before) {
    std::optional<std::string> text;
    if (const auto record = table.records.find(id); record != table.records.end())
        text = table.type->write(record->second.get());
    // Without an earlier copy the row is written in any case. An erased record has no text, which
    // differs from any old text and is noted as an erasure.
    if (!before || text != table.type->write(before)) unsaved_[{table.type->kind, id}] = std::move(text);
}

void Store::moveDates(const SetBack& clock) {
    // The journal makes note copy each record before its dates move, so those without a changed
    // date aren't written.
    begin();
    for (auto& [kind, table] : tables_)
        for (const auto& [id, record] : table.records) {
            note(table, id, Saving::IfDifferent);
            table.type->moveDates(record.get(), clock);
        }
    commit();
}

void Store::save() {
    // The write before this one may still be reading beingSaved_. If it failed, this throws before
    // anything new is started, with its changes back in unsaved_.
    waitUntilSaved();
    for (const auto& [table, id] : std::exchange(loose_, {})) keep(*table, id, nullptr);
    if (unsaved_.empty()) return;
    beingSaved_ = std::exchange(unsaved_, {});
    const bool few = beingSaved_.size() <= fewRecords;
    // A deferred write runs on this thread inside waitUntilSaved: 32 changes are written at once,
    // 33 on another thread.
    saving_ = std::async(few ? std::launch::deferred : std::launch::async, [this] { database_.write(beingSaved_); });
    if (few) waitUntilSaved();
}

void Store::waitUntilSaved() try {
    // get() passes on what the write threw, and leaves saving_ invalid, so a failure is reported
    // once.
    if (saving_.valid()) saving_.get();
    beingSaved_.clear();
} catch (const std::exception&) {
    unsaved_.merge(beingSaved_);  // what has changed again since stays
    throw;
}

}  // namespace server
