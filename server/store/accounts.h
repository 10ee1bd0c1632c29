#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>

#include "core/random.h"
#include "server/store/account.h"

// All players of this server, each in a file of its own.
class Accounts {
public:
    explicit Accounts(std::filesystem::path folder);

    // What is looked up may be changed, so it is saved within the second.
    Account* find(std::int64_t id);
    Account* findDevice(std::string_view account);  // by what the device logs in with
    Account* findName(std::string_view name);       // by the name that players see
    std::vector<const Account*> all() const;

    static std::string newDevice(Random& random);  // a name to log in with that nobody can guess
    Account& create(std::string account);          // an empty one

    void keep(const Account& account) { changed_.insert(account.id); }  // it was changed: save it within the second
    void save();

private:
    Account* forChange(Account* account);
    void load(const std::filesystem::path& file);

    std::filesystem::path folder_;
    std::map<std::int64_t, std::unique_ptr<Account>> byId_;
    std::map<std::int64_t, std::string> saved_;  // as they stand on the disk
    std::set<std::int64_t> changed_;
};
