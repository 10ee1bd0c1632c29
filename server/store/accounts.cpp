#include "server/store/accounts.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "core/io/whole_file.h"
#include "core/log.h"
#include "server/store/account_json.h"

namespace fs = std::filesystem;

namespace {
constexpr std::int64_t kFirstId = 10001;  // lower ones belong to the villages that the server itself keeps

Account* firstWith(const auto& accounts, auto member, std::string_view value) {
    const auto found =
        std::ranges::find_if(accounts, [&](const auto& entry) { return (*entry.second).*member == value; });
    return found == accounts.end() || value.empty() ? nullptr : found->second.get();
}
}  // namespace

Accounts::Accounts(fs::path folder) : folder_(std::move(folder)) {
    std::error_code error;
    for (const auto& entry : fs::directory_iterator(folder_, error))
        if (entry.path().extension() == ".json") load(entry.path());
}

void Accounts::load(const fs::path& file) {
    const auto text = readWholeFile(file);
    auto account = text ? accountFromJson(*text) : std::nullopt;
    if (!account || file.stem() != std::to_string(account->id)) {
        devLog("the account {} is damaged and kept aside", file.string());
        return keepAside(file);
    }
    const std::int64_t id = account->id;
    saved_[id] = *text;
    byId_[id] = std::make_unique<Account>(std::move(*account));
}

Account* Accounts::forChange(Account* account) {
    if (account) keep(*account);
    return account;
}

Account* Accounts::find(std::int64_t id) {
    const auto found = byId_.find(id);
    return found == byId_.end() ? nullptr : forChange(found->second.get());
}

Account* Accounts::findDevice(std::string_view account) {
    return forChange(firstWith(byId_, &Account::account, account));
}
Account* Accounts::findName(std::string_view name) { return forChange(firstWith(byId_, &Account::name, name)); }

std::vector<const Account*> Accounts::all() const {
    std::vector<const Account*> accounts;
    for (const auto& [id, account] : byId_) accounts.push_back(account.get());
    return accounts;
}

std::string Accounts::newDevice(Random& random) { return fmt::format("{:016x}{:016x}", random(), random()); }

Account& Accounts::create(std::string account) {
    auto made = std::make_unique<Account>();
    made->id = byId_.empty() ? kFirstId : std::max(kFirstId, byId_.rbegin()->first + 1);
    made->account = std::move(account);
    Account& place = *(byId_[made->id] = std::move(made));
    return *forChange(&place);
}

void Accounts::save() {
    for (const std::int64_t id : std::exchange(changed_, {})) {
        std::string text = toJson(*byId_[id]);
        std::string& saved = saved_[id];
        if (text == saved) continue;
        if (writeWholeFile(folder_ / (std::to_string(id) + ".json"), text))
            saved = std::move(text);
        else
            changed_.insert(id);  // the next second tries again
    }
}
