#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "server/store/account.h"
#include "server/store/records.h"

namespace server {

// All accounts of a world: players, whether here or away, neighbours, and the tutorial's targets.
// Every look-up gives null for an account that there isn't.
class Accounts : private Records<Account> {
public:
    Accounts(Store& store, std::function<void(Account&)> letTimePass);

    // As it was when its time last passed: right for names, levels and trophies, and cheap.
    using Records::find;
    const Account* findName(std::string_view name) const;
    std::vector<const Account*> all() const;  // by id, without the tutorial's targets

    // Worked out up to now: mines have produced, jobs have ended, a neighbour is refilled.
    const Account* current(std::int64_t id);
    // Likewise, to be changed. A refusal undoes the change; else it is saved, and the player hears the new totals.
    Account* change(std::int64_t id);

    std::int64_t idOfDevice(const std::string& device) const;  // 0: none. A damaged account keeps its device.
    using Records::isDamaged;
    Account& create(std::string device);  // an empty one
    // A finished one, under the id that it names: how tests and tours prepare a player.
    Account& adopt(Account account, Store::Saving saving = Store::Saving::IfDifferent);
    // Takes over accounts that lie in a folder as ID.json, and moves the files into its folder "imported".
    void import(const std::filesystem::path& folder);

    bool isTable(const Table* table) const { return table == &table_; }

private:
    void importFile(const std::filesystem::path& file);
    void noteDevice(std::int64_t id, const std::string& device);

    std::function<void(Account&)> letTimePass_;
};

}  // namespace server
