/*
 * Lets a test speak to the server in single messages, with no account model behind it. Each send
 * steps the server once and adds what has arrived to `received`, where take looks for a kind of
 * message from the end and removes the one it finds. What nobody takes stays in the list.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "messages/account.h"
#include "messages/base.h"
#include "messages/role.h"
#include "server/game_server.h"

// A client reduced to its packets: sends anything, remembers everything.
class ServerClient {
public:
    explicit ServerClient(server::GameServer& server) : link(server.connect()), server_(server) {}

    template <class M>
    void send(const M& what) {
        sendRaw(std::string(keyOf<M>()), encode(what));
    }
    // Neither key nor data is checked, so unknown types and broken payloads can be sent too.
    void sendRaw(std::string key, std::string data) {
        link->send(encode(message{.type = std::move(key), .data = std::move(data)}));
        step();
    }
    void step() {
        server_.step();
        std::vector<std::string> packets;
        link->poll(packets);
        // The entry is added before decoding, so a packet that doesn't decode still leaves one.
        for (const auto& packet : packets) decode(packet, received.emplace_back());
    }
    // Takes the latest message of this kind out of `received`.
    template <class M>
    std::optional<M> take() {
        // Tests before it subtracts: three messages give 2, 1, 0, and an empty list gives no
        // round.
        for (auto i = received.size(); i-- > 0;) {
            M found;
            if (received[i].type != keyOf<M>() || !decode(received[i].data, found)) continue;
            received.erase(received.begin() + static_cast<std::ptrdiff_t>(i));
            return found;
        }
        return std::nullopt;
    }
    std::vector<std::string> keys() const {
        std::vector<std::string> keys;
        for (const auto& one : received) keys.push_back(one.type);
        return keys;
    }

    std::string connectAs(const std::string& account = "") {
        send(c2s_account_connect{
            .agent = "game_agent_local", .tick = 123, .version = 234, .sign = "4271", .account = account});
        const auto reply = take<s2c_account_connect>();
        return reply ? reply->account : "";
    }
    // Leaves what followed "role_info" in `received`.
    s2c_role_info logIn(const std::string& account = "") {
        send(c2s_account_login{connectAs(account)});
        // Without a "role_info" the result is an empty one, not a failure.
        return take<s2c_role_info>().value_or(s2c_role_info{});
    }

    std::unique_ptr<Link> link;
    std::vector<message> received;

private:
    server::GameServer& server_;
};
