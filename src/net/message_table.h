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

    bool fromClient() const { return form != MessageForm::Push; }
    bool fromServer() const { return form != MessageForm::Request; }
};

std::span<const MessageEntry> msgTable();
const MessageEntry* findMessage(std::string_view key);

// "role_info" of s2c_role_info.
template <class M>
constexpr std::string_view keyOf() {
    return std::string_view(M::messageName).substr(4);
}
