#include "server/store/store.h"

#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#include <utility>

#include "core/log.h"

namespace server {
namespace {

constexpr std::size_t fewRecords = 32;  // are written faster than anybody notices

std::string counterOf(const Table& table) { return std::string("last id of ") + table.type->kind; }

void readRecord(Table& table, std::int64_t id, const std::string& text) try {
    table.lastId = std::max(table.lastId, id);
    std::shared_ptr<void> record = table.type->read(text, id);
    table.records[id] = std::move(record);
} catch (const std::exception& error) {
    devLog("{} {} is damaged and stays in the store as it is: {}", table.type->kind, id, error.what());
    table.damaged.insert(id);
}

}  // namespace

Store::Store(const std::filesystem::path& file) : database_(file), unread_(database_.readAll()) {}

Table& Store::table(const RecordType& type) {
    Table& table = tables_[type.kind];
    if (table.type == &type) return table;
    if (table.type) throw std::logic_error(std::string("two kinds of records are saved as ") + type.kind);
    table.type = &type;
    table.lastId = std::atoll(unread_[counterOf(table)][0].c_str());
    for (const auto& [id, text] : std::exchange(unread_[type.kind], {})) readRecord(table, id, text);
    return table;
}

void Store::note(Table& table, std::int64_t id, Saving saving) {
    const bool saved = saving == Saving::IfDifferent;
    if (saved) ++changesAsked_;
    if (journals_.empty()) {
        if (saved) loose_.emplace(&table, id);
        return;
    }
    const auto [entry, isNew] = journals_.back().try_emplace({&table, id});
    Touched& touched = entry->second;
    if (isNew || saved) touched.saving = saving;
    if (const auto record = table.records.find(id); isNew && record != table.records.end()) {
        touched.place = record->second;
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
    unsaved_[{counterOf(table), 0}] = std::to_string(table.lastId);
    return table.lastId;
}

// Records go back into the places that they had: sessions point at them.
void Store::undo() {
    for (const auto& [key, touched] : journals_.back()) {
        const auto [table, id] = key;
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
        Touched& outer = journals_.back().try_emplace(key, touched).first->second;
        if (touched.saving == Saving::IfDifferent) outer.saving = touched.saving;
    }
    return {};
}

void Store::keep(const Table& table, std::int64_t id, const void* before) {
    std::optional<std::string> text;
    if (const auto record = table.records.find(id); record != table.records.end())
        text = table.type->write(record->second.get());
    if (!before || text != table.type->write(before)) unsaved_[{table.type->kind, id}] = std::move(text);
}

void Store::save() {
    waitUntilSaved();
    for (const auto& [table, id] : std::exchange(loose_, {})) keep(*table, id, nullptr);
    if (unsaved_.empty()) return;
    beingSaved_ = std::exchange(unsaved_, {});
    const bool few = beingSaved_.size() <= fewRecords;
    saving_ = std::async(few ? std::launch::deferred : std::launch::async, [this] { database_.write(beingSaved_); });
    if (few) waitUntilSaved();
}

void Store::waitUntilSaved() try {
    if (saving_.valid()) saving_.get();
    beingSaved_.clear();
} catch (const std::exception&) {
    unsaved_.merge(beingSaved_);  // what has changed again since stays
    throw;
}

}  // namespace server
