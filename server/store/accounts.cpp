/*
 * Finds, changes and creates the accounts in one table of the store, and takes over accounts that
 * lie in files. Whoever needs an account as it is now goes through current or change, which let
 * its time pass first; the other look-ups show it as it was left. Beside each account with a
 * device goes an Owner row, written by adopt and completed by the constructor, so that idOfDevice
 * can still answer when the account itself can't be read.
 */
#include "server/store/accounts.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "core/io/whole_file.h"
#include "core/log.h"

namespace fs = std::filesystem;

namespace server {
namespace {

// Who owns an account is saved apart from it, so that it is still known when the account is damaged.
struct Owner {
    static constexpr const char* savedAs = "owner";
    std::int64_t id = 0;  // of the account
    std::string device;

    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("device", self.device);
    }
};

// Searches the raw text, as it may no longer parse. From "account": "abc" it takes abc: what
// stands between the next two quotes after the key. Without the key or either quote the result is
// empty, and noteDevice then writes nothing.
std::string deviceInDamaged(const std::string& text) {
    constexpr std::string_view key = "\"account\":";
    const std::size_t at = text.find(key);
    if (at == std::string::npos) return "";
    const std::size_t begin = text.find('"', at + key.size()), end = text.find('"', begin + 1);
    return begin == std::string::npos || end == std::string::npos ? "" : text.substr(begin + 1, end - begin - 1);
}

}  // namespace

Accounts::Accounts(Store& store, std::function<void(Account&)> letTimePass)
    : Records(store), letTimePass_(std::move(letTimePass)) {
    const Records<Owner> owners(store);  // a damaged row is missing here
    // Records::all, because the all of this class leaves out the tutorial's targets.
    for (const Account* account : Records::all())
        if (!owners.find(account->id)) noteDevice(account->id, account->account);
    for (const auto& [id, text] : table_.damaged)
        if (!owners.find(id)) noteDevice(id, deviceInDamaged(text));
}

const Account* Accounts::findName(std::string_view name) const {
    for (const auto& [id, record] : table_.records) {
        const auto* account = static_cast<const Account*>(record.get());
        if (account->name == name && !isTutorialTarget(id)) return account;
    }
    return nullptr;
}

std::vector<const Account*> Accounts::all() const {
    auto all = Records::all();
    std::erase_if(all, [](const Account* account) { return isTutorialTarget(account->id); });
    return all;
}

const Account* Accounts::current(std::int64_t id) {
    const Account* account = find(id);
    // The time passes in the stored record itself, hence the const_cast. Pointers to this account
    // that were fetched earlier see the new state too.
    if (account) letTimePass_(const_cast<Account&>(*account));
    return account;
}

Account* Accounts::change(std::int64_t id) {
    // Must come before touch, so that the record is already worked out up to now when the store
    // takes note of it.
    current(id);
    const auto saving = isTutorialTarget(id) ? Store::Saving::No : Store::Saving::IfDifferent;
    return static_cast<Account*>(store_.touch(table_, id, saving));
}

std::int64_t Accounts::idOfDevice(const std::string& device) const {
    for (const auto& [id, record] : table_.records)
        if (static_cast<const Account*>(record.get())->account == device) return id;
    // Reached only when no readable account has the device: the owner rows still name the damaged
    // ones.
    for (const Owner* owner : Records<Owner>(store_).all())
        if (owner->device == device) return owner->id;
    return 0;
}

void Accounts::noteDevice(std::int64_t id, const std::string& device) {
    if (!device.empty()) Records<Owner>(store_).put({id, device});
}

Account& Accounts::create(std::string device) {
    return adopt({.id = store_.nextId(table_, firstPlayer), .account = std::move(device)});
}

Account& Accounts::adopt(Account account, Store::Saving saving) {
    // Before put, which takes the account's contents away.
    noteDevice(account.id, account.account);
    return put(std::move(account), saving);
}

// A damaged file stays where it is: once somebody has mended it, the next start takes it over.
void Accounts::importFile(const fs::path& file) {
    // The id comes from the file's name: 17.json gives 17, and a name that doesn't start with a
    // number gives 0 and is passed over. An id that is already known, even as damaged, is left
    // alone, so a file never replaces an account.
    const std::int64_t id = std::atoll(file.stem().c_str());
    if (id <= 0 || find(id) || isDamaged(id)) return;
    const std::string text = readWholeFile(file).value_or("");
    try {
        adopt(*std::static_pointer_cast<Account>(table_.type->read(text, id)));
    } catch (const std::exception& error) {
        devLog("the account {} is damaged: {}", file.string(), error.what());
        noteDevice(id, deviceInDamaged(text));
        table_.damaged[id] = text;
        // The damaged account keeps its id occupied as well as its text and device.
        table_.lastId = std::max(table_.lastId, id);
    }
}

void Accounts::import(const fs::path& folder) {
    if (!fs::is_directory(folder)) return;
    fs::permissions(folder, fs::perms::owner_all);
    // The paths are collected before anything is moved, since renaming files while a
    // directory_iterator runs may or may not show in it.
    std::vector<fs::path> files;
    for (const auto& entry : fs::directory_iterator(folder))
        if (entry.path().extension() == ".json") files.push_back(entry.path());
    for (const fs::path& file : files) importFile(file);
    store_.save();
    // The files may leave their place only when the store has written the accounts; otherwise a
    // crash in between could leave an account in neither.
    store_.waitUntilSaved();
    fs::create_directories(folder / "imported");
    for (const fs::path& file : files)
        if (find(std::atoll(file.stem().c_str()))) fs::rename(file, folder / "imported" / file.filename());
}

}  // namespace server
