/*
 * Holds which function serves which request key and which handles which command name, and tells
 * when an account or the world enters a new day. Features fill both maps through add and
 * onCommand, which throw if a key or name is taken. For a request, serve looks up the message and
 * its service, checks that the session may send it, runs the service and turns a failure into a
 * refusal.
 */
#include "server/desk.h"

#include <algorithm>
#include <exception>
#include <stdexcept>

#include "common/calendar.h"
#include "core/log.h"
#include "messages/account.h"
#include "server/world.h"

namespace server {

// `days` must stay sorted and free of duplicates, as both searches rely on it. An empty list
// starts with the day of span.from, so an account made today gets no new day until tomorrow. With
// {100, 101} and today 103, 103 is added and one NewDay is returned for both missed days; a second
// call on 103 returns nothing.
std::optional<NewDay> dayThatBegins(DaysBegun& days, Span span) {
    constexpr std::size_t daysKept = 31;
    constexpr int farAhead = 30 * secondsADay;
    if (days.empty()) days.push_back(dayOf(span.from));
    const int today = dayOf(span.now);
    if (std::ranges::binary_search(days, today)) return std::nullopt;

    // A day that began by a clock far ahead is forgotten: when it comes, nobody would know why its gifts don't.
    std::erase_if(days, [last = dayOf(span.now + farAhead)](int day) { return day > last; });
    const auto place = days.insert(std::ranges::upper_bound(days, today), today);
    const bool isFirst = place == days.begin();  // the clock or the time zone has gone back to before the account
    const NewDay day{.newMonth = !isFirst && !areInOneMonth(place[-1], today)};
    // This erase makes `place` invalid, so isFirst and the month are worked out before it.
    if (days.size() > daysKept) days.erase(days.begin());
    return isFirst ? std::nullopt : std::optional(day);
}

void Desk::add(std::string_view key, Service service) {
    if (!lineOf(key).fromClient()) throw std::logic_error("no client sends " + std::string(key));
    if (!services_.emplace(key, std::move(service)).second)
        throw std::logic_error("two services for " + std::string(key));
}

void Desk::onCommand(const std::string& name, Command command) {
    if (!commands_.emplace(name, std::move(command)).second) throw std::logic_error("two commands are named " + name);
}

const Desk::Command* Desk::command(std::string_view name) const {
    const auto found = commands_.find(name);
    return found == commands_.end() ? nullptr : &found->second;
}

void Desk::serve(Session& session, std::string_view key, std::string_view data) const {
    const MessageEntry* entry = findMessage(key);
    const auto service = services_.find(key);
    if (!entry || service == services_.end()) return session.refuse(key, ERROR_UNKNOWN_REQUEST);
    if (!session.account && entry->phase == MessagePhase::LoggedIn) return session.refuse(key, ERROR_RIGHT);
    if (session.account && key != keyOf<c2s_heart_beat>()) session.accounts.change(session.account->id);
    try {
        // False means that the data didn't decode into the request type, see Desk::on.
        if (!service->second(session, data)) session.refuse(key, ERROR_UNKNOWN_REQUEST);
        const bool owesReply = entry->form == MessageForm::Answered && entry->phase == MessagePhase::LoggedIn;
        if (owesReply && session.isConnected() && !session.world.hasPostFor(session))
            devLog("{} failed: its reply is missing", key);
    } catch (const std::exception& error) {
        devLog("{} failed: {}", key, error.what());
        session.refuse(key, ERROR_OTHER);
    }
}

}  // namespace server
