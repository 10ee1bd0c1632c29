#pragma once

#include <span>
#include <string_view>

// What travels under a key: c2s_<key> from the client, s2c_<key> from the server.
enum class MessageForm {
    Answered,   // a request and its reply; the server may also send the reply unasked
    Request,    // what it brings about arrives under other keys
    Confirmed,  // a request that not every server replies to
    Push,       // only the server sends it
};

enum class MessagePhase { Connected, LoggedIn };  // from when on a message may come

struct MessageEntry {
    std::string_view key;
    MessageForm form;
    MessagePhase phase;
    // The requests whose answers this one waits for, so that nobody pays twice or for something else. Until then it is
    // refused without being sent, and the player is told to wait.
    std::span<const std::string_view> after;
    bool onlyTheSame;  // it waits for an equal request only, while others of its key may go

    bool waitsFor(std::string_view earlier) const;
    bool spends() const { return waitsFor(key) && !onlyTheSame; }
    bool fromClient() const { return form != MessageForm::Push; }
    bool fromServer() const { return form != MessageForm::Request; }
};

std::span<const MessageEntry> msgTable();
const MessageEntry* findMessage(std::string_view key);
const MessageEntry& lineOf(std::string_view key);  // of a message of our own; without one it is an error of the program

// "role_info" of s2c_role_info.
template <class M>
constexpr std::string_view keyOf() {
    return std::string_view(M::messageName).substr(4);
}
