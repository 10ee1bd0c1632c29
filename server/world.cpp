#include "server/world.h"

#include <algorithm>
#include <cmath>
#include <exception>
#include <utility>

#include "config/tables.h"
#include "core/log.h"
#include "server/village/village_work.h"

namespace server {
namespace {

// The tables come before the store: the purses of a saved account are worked out from them.
Files withTables(const std::filesystem::path& folder) {
    Files files(folder);
    RegisterPBFile(files);
    if (g_CSVConfig.build.empty()) InitCSVRead(files);
    return files;
}

class ListeningSession : public Session {
public:
    using Session::Session;
    void deliver(std::string_view key, std::string data) override {
        heard.push_back({std::string(key), std::move(data)});
    }
    std::vector<message> heard;
};

}  // namespace

World::World(const Clock& clock, Random random, const std::filesystem::path& folder)
    : clock(clock),
      random(random),
      files(withTables(folder)),
      store(folder / "world.sqlite"),
      accounts(store, [this](Account& account) { letTimePass(account); }) {
    runOnFrom(clock.unixSeconds());
}

// The steady clock leads, as it does for the players' countdowns: the calendar only says when a second turns. When
// somebody has set the calendar, GameServer follows it once no player is here.
std::int64_t World::now() const {
    const std::int64_t runsOn = runsFrom_ + static_cast<std::int64_t>(clock.steady() - runsSince_);
    return clock.unixSeconds() == runsOn + 1 ? runsOn + 1 : runsOn;
}

void World::runOnFrom(std::int64_t second) {
    runsFrom_ = second;
    runsSince_ = clock.steady();
}

Session* World::online(std::int64_t roleId) {
    if (!isOnline(roleId)) return nullptr;
    accounts.change(roleId);
    return online_.at(roleId);
}

bool World::work(const std::function<void()>& change) {
    store.begin();
    units_.emplace_back();
    bool failed = false;
    try {
        change();
    } catch (const std::exception& error) {
        devLog("a unit of work failed: {}", error.what());
        failed = true;
    }
    Unit unit = std::move(units_.back());
    units_.pop_back();
    if (!failed && !unit.refusedTo) {
        commit(std::move(unit));
        return true;
    }
    store.undo();
    for (Letter& letter : unit.letters)
        if (letter.to == unit.refusedTo) post(*letter.to, letter.key, std::move(letter.data));
    return false;
}

void World::commit(Unit unit) {
    const Store::Journal journal = store.commit();
    (units_.empty() ? scheduled_ : units_.back().scheduled).merge(unit.scheduled);
    for (Letter& letter : unit.letters) post(*letter.to, letter.key, std::move(letter.data));
    for (const auto& [key, touched] : journal) {
        if (!accounts.isTable(key.first) || !touched.before) continue;
        const auto& before = *static_cast<const Account*>(touched.before.get());
        if (isTutorialTarget(before.id)) *static_cast<Account*>(touched.place.get()) = before;
        if (isOnline(before.id)) tellChanges(*online_.at(before.id), before);
    }
}

// A session without a connection may be gone before the unit ends, so it hears everything at once.
void World::post(Session& to, std::string_view key, std::string data) {
    if (units_.empty() || !to.isConnected()) return to.deliver(key, std::move(data));
    units_.back().letters.push_back({&to, std::string(key), std::move(data)});
}

bool World::hasPostFor(const Session& session) const {
    const auto& letters = units_.back().letters;
    return std::ranges::find(letters, &session, &Letter::to) != letters.end();
}

void World::refuseWork(Session& asker) {
    if (units_.empty()) return;
    units_.back().letters.clear();
    units_.back().refusedTo = &asker;
}

void World::withSession(Account& account, const std::function<void(Session&)>& change) {
    Session away(*this, &account);
    change(isOnline(account.id) ? *online_.at(account.id) : away);
}

bool World::workFor(std::int64_t roleId, const std::function<void(Session&)>& change) {
    return accounts.current(roleId) && work([&] { withSession(*accounts.change(roleId), change); });
}

// The asker's time passes first, on its own: a refusal doesn't take that back.
bool World::serve(Session& session, std::string_view key, std::string_view data) {
    if (session.account) accounts.current(session.account->id);
    session.serving = key;
    const bool accepted = work([&] { desk.serve(session, key, data); });
    session.serving.clear();
    return accepted;
}

Answer World::act(std::int64_t roleId, std::string_view key, std::string_view data) {
    ListeningSession session(*this, const_cast<Account*>(accounts.find(roleId)));
    const bool accepted = serve(session, key, data);
    return {accepted, std::move(session.heard)};
}

void World::later(int seconds, std::function<void(World&)> change) {
    (units_.empty() ? scheduled_ : units_.back().scheduled)
        .emplace(std::floor(clock.steady()) + seconds, std::move(change));
}

void World::runDue(double until) {
    std::vector<std::function<void(World&)>> due;
    while (!scheduled_.empty() && scheduled_.begin()->first <= until)
        due.push_back(std::move(scheduled_.extract(scheduled_.begin()).mapped()));
    for (const auto& change : due) work([&] { change(*this); });
}

void World::letTimePass(Account& account) {
    if (now() <= account.village.serverTick || !passingTime_.insert(account.id).second) return;
    work([&] {
        store.touch(store.table(recordType<Account>), account.id, Store::Saving::No);
        Random before = random;
        const auto changes = store.changesAsked();
        withSession(account, [this](Session& session) { passTimeOf(session); });
        const bool drewChance = before() != Random(random)();
        if (drewChance || store.changesAsked() != changes) accounts.change(account.id);
    });
    passingTime_.erase(account.id);
}

void World::passTimeOf(Session& session) {
    const Span span{session.account->village.serverTick, now()};
    if (const auto day = dayThatBegins(session.account->daysBegun, span))
        for (const auto& hook : desk.hooks.dayBegins) hook(session, *day);
    letVillageWork(session, span.now);
    for (const auto& hook : desk.hooks.timePasses) hook(session, span);
}

void World::arrive(Session& session, std::int64_t roleId) {
    session.account = const_cast<Account*>(accounts.current(roleId));
    session.state = Session::State::In;
    online_[roleId] = &session;
}

void World::logOut(Session& session) {
    session.state = Session::State::Leaving;
    if (!session.account) return;
    const std::int64_t id = std::exchange(session.account, nullptr)->id;
    online_.erase(id);
    for (const auto& hook : desk.hooks.logout) workFor(id, hook);
    workFor(id, [](Session& away) { away.account->last_logout_time = away.now(); });
}

}  // namespace server
