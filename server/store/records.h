#pragma once

#include <fmt/format.h>

#include <cstdint>
#include <memory>
#include <stdexcept>
#include <vector>

#include "server/store/dates.h"
#include "server/store/json.h"
#include "server/store/store.h"

namespace server {

template <class T>
inline constexpr RecordType recordType{
    T::savedAs,
    [](const void* record) -> std::shared_ptr<void> { return std::make_shared<T>(*static_cast<const T*>(record)); },
    [](void* record, const void* from) { *static_cast<T*>(record) = *static_cast<const T*>(from); },
    [](const void* record) { return toJson(*static_cast<const T*>(record)); },
    [](std::string_view text, std::int64_t id) -> std::shared_ptr<void> {
        auto record = std::make_shared<T>();
        fromJson(text, *record);
        if (record->id != id) throw std::runtime_error("it names another id");
        return record;
    },
    [](std::int64_t id) {
        if constexpr (requires { T::isIrreplaceable(id); })
            return T::isIrreplaceable(id);
        else
            return false;
    },
    [](void* record, const SetBack& clock) { moveDates(*static_cast<T*>(record), clock); }};

// The records of one kind that belong to no single account: clans, wars, recordings. A kind is a plain struct with an
// `id`, `each` and `savedAs`, and needs no other mention: world.records<Clan>() gives them. See clan/clan.h.
//
// What change(), add(), put() and erase() do is undone when the request is refused, and saved otherwise. Keep an id
// beyond the request, never a pointer.
template <class T>
class Records {
public:
    explicit Records(Store& store) : store_(store), table_(store.table(recordType<T>)) { (void)known; }

    const T* find(std::int64_t id) const {
        const auto found = table_.records.find(id);
        return found == table_.records.end() ? nullptr : static_cast<const T*>(found->second.get());
    }
    const T& at(std::int64_t id) const {  // for an id that another record names: without this one the work fails
        if (const T* record = find(id)) return *record;
        throw std::runtime_error(fmt::format("the {} {} is gone", T::savedAs, id));
    }
    std::vector<const T*> all() const {  // by id
        std::vector<const T*> all;
        for (const auto& [id, record] : table_.records) all.push_back(static_cast<const T*>(record.get()));
        return all;
    }
    bool isDamaged(std::int64_t id) const { return table_.damaged.contains(id); }  // nothing may take its place

    T* change(std::int64_t id) { return static_cast<T*>(store_.touch(table_, id, Store::Saving::IfDifferent)); }
    T& add(T record = {}) {  // under an id that its kind has never had
        record.id = store_.nextId(table_, 1);
        return put(std::move(record));
    }
    T& put(T record, Store::Saving saving = Store::Saving::IfDifferent) {  // under the id that it names
        const std::int64_t id = record.id;
        store_.put(table_, id, std::make_shared<T>(std::move(record)), saving);
        return *static_cast<T*>(table_.records.at(id).get());
    }
    void erase(std::int64_t id) {
        if (find(id)) store_.put(table_, id, nullptr, Store::Saving::IfDifferent);
    }

protected:
    Store& store_;
    Table& table_;

private:
    static inline const bool known = savesAllFields<T>() && introduce(recordType<T>);
};

}  // namespace server
