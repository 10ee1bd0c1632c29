#include "server/desk.h"

#include <exception>
#include <stdexcept>

#include "core/log.h"
#include "messages/base.h"
#include "server/changes.h"
#include "server/store/accounts.h"

ErrorCode errorOf(Missing missing) {
    switch (missing.what) {
        case Missing::Builder: return ERROR_BUILDER;
        case Missing::Resource: return ERROR_RESOURCE;
        case Missing::Gems: return ERROR_GEM;
        case Missing::Item: return ERROR_ITEM;
        case Missing::Place: return ERROR_PLACE;
        case Missing::Level:
        case Missing::Building: return ERROR_LEVEL;
        case Missing::Research: return ERROR_LOCKED;
        case Missing::Count:
        case Missing::TopLevel: return ERROR_COUNT;
        case Missing::Busy: return ERROR_BUSY;
        case Missing::Unknown: return ERROR_NOT_FOUND;
        default: return ERROR_OTHER;
    }
}

void Session::refuse(std::string_view key, ErrorCode code, std::string_view text) {
    refused = true;
    push(s2c_message_err{.type = std::string(key), .errcode = code, .errstr = std::string(text)});
}

void Desk::add(std::string_view key, Service service) {
    const MessageEntry* entry = findMessage(key);
    if (!entry || !entry->fromClient()) throw std::logic_error("no client sends " + std::string(key));
    if (!services_.emplace(key, std::move(service)).second)
        throw std::logic_error("two services for " + std::string(key));
}

void Desk::serve(Session& session, std::string_view key, std::string_view data) const {
    const MessageEntry* entry = findMessage(key);
    const auto service = services_.find(std::string(key));
    session.refused = false;
    if (!entry || service == services_.end()) return session.refuse(key, ERROR_UNKNOWN_REQUEST);
    if (!session.account && entry->phase == MessagePhase::LoggedIn) return session.refuse(key, ERROR_RIGHT);

    Account* const account = session.account;
    const Account before = account ? *account : Account{};
    try {
        if (!service->second(session, data)) session.refuse(key, ERROR_UNKNOWN_REQUEST);
    } catch (const std::exception& error) {
        devLog("{} failed: {}", key, error.what());
        session.refuse(key, ERROR_OTHER);
    }
    // To some requests no reply is due. They get an empty one, or a refusal of the next could be taken for one of this.
    if (!session.refused && entry->form == MessageForm::Request) session.send(key, "");
    if (!account) return;
    if (session.refused) {
        *account = before;
        return;
    }
    if (entry->phase == MessagePhase::LoggedIn) session.accounts.keep(*account);
    tellChanges(session, *account, before);
}

void Desk::letTimePass(Account& account, Session* session, std::int64_t now) const {
    if (now <= account.village.serverTick) return;
    const Account before = account;
    for (const auto& run : timers_) run(account, session, now);
    account.village.serverTick = now;
    if (session) tellChanges(*session, account, before);
}

void Desk::greet(Session& session) const {
    for (const auto& greet : greetings_) greet(session);
}
