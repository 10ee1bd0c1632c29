/*
 * Wraps another link and edits the traffic in both directions, so that a client meets a server
 * without certain extras. The type of a message picks an entry in one of two tables, and that
 * entry decodes the payload, strips some fields and encodes it again. Outgoing packets pass
 * through asked_ in send; incoming ones are first filtered and then pass through heard_ in poll.
 */
#pragma once

#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "messages/all.h"
#include "net/codec.h"
#include "net/link.h"
#include "net/message_table.h"

// A line to a server that sends and answers only what every server does: whatever our own one adds is taken away.
class PlainServer : public Link {
public:
    enum class Manner { Ignores, Refuses };  // what becomes of requests that only our own server knows
    PlainServer(std::unique_ptr<Link> link, Manner manner) : link_(std::move(link)), manner_(manner) {}

private:
    using Edit = std::function<void(std::string& data)>;
    // M has to be named at the call, since a generic lambda offers no parameter type to deduce it
    // from. The lambdas must stay without captures, or they no longer convert to this function
    // pointer.
    template <class M>
    static std::pair<const std::string_view, Edit> without(void (*strip)(M&)) {
        return {keyOf<M>(), [strip](std::string& data) {
                    M content;
                    // A payload that doesn't decode as M is left as it came.
                    if (!decode(data, content)) return;
                    strip(content);
                    data = encode(content);
                }};
    }

    // ---- What is taken away ----
    static bool isOurs(std::string_view key) { return key == "heart_beat" || key == "clan_war_reward"; }

    // Replies that only confirm.
    static bool isIdle(const message& answer) {
        // A type without an entry in the table is not idle, so it gets through.
        const MessageEntry* line = findMessage(answer.type);
        return line && line->form == MessageForm::Confirmed && answer.cause == answer.type;
    }
    // What a client has to ask for.
    static bool isUnasked(const message& answer) {
        constexpr std::array<std::string_view, 7> replies{
            "activity_info",  "clan_basic_info", "dungeon_activity_list", "dungeon_boss_revive", "dungeon_info",
            "dungeon_stance", "friend_info"};
        // A "friend_info" whose cause is "friend_info" passes; one set off by another request, or
        // without a cause, is dropped.
        return answer.cause != answer.type && std::ranges::count(replies, answer.type) > 0;
    }
    const std::map<std::string_view, Edit> heard_{
        without<s2c_card_pvp_shop>([](auto& shop) { shop.honor.reset(); }),
        without<s2c_clan_request_troops>([](auto& call) { call.troop_lst.clear(); }),
        without<s2c_dungeon_fight>([](auto& fight) { fight.key.reset(); }),
        without<s2c_fight_data>([](auto& fight) { fight.open_seconds.reset(); }),
        without<s2c_message_err>([](auto& refusal) { refusal = {.errcode = refusal.errcode}; }),  // of what?
        without<s2c_role_info>([](auto& account) { account.pvplvl = 0; }),
        without<s2c_role_attr_change>([](auto& totals) {
            constexpr int lastKey = 16;
            // Key 16 stays, 17 goes.
            std::erase_if(totals.kvs, [](const p_key_value& total) { return total.key > lastKey; });
        }),
    };
    const std::map<std::string_view, Edit> asked_{
        without<c2s_dungeon_exit>([](auto& exit) { exit.key.reset(); }),
        without<c2s_dungeon_fight_op>([](auto& deed) { deed.key.reset(); }),
        without<c2s_dungeon_fight_result>([](auto& result) { result.key.reset(); }),
        without<c2s_fight_begin>([](auto& beginning) { beginning.key.reset(); }),
        without<c2s_fight_op>([](auto& deed) { deed.key.reset(); }),
        without<c2s_fight_result2>([](auto& retreat) { retreat.key.reset(); }),
    };
    // ----------------------------

public:
    void send(std::string packet) override {
        message asked;
        // What isn't a message has no type to look up, so it goes on unchanged.
        if (!decode(packet, asked)) return link_->send(std::move(packet));
        if (isOurs(asked.type) && manner_ == Manner::Ignores) return;
        // Assigning a whole new message drops the data as well as the type.
        if (isOurs(asked.type)) asked = {.type = "a word that no server knows"};
        edit(asked_, asked);
        link_->send(encode(asked));
    }
    void poll(std::vector<std::string>& packets) override {
        std::vector<std::string> heard;
        // Polled into a list of its own, so that what the caller already has in `packets` is not
        // filtered.
        link_->poll(heard);
        for (const std::string& packet : heard) {
            message answer;
            if (!decode(packet, answer) || isOurs(answer.type) || isIdle(answer) || isUnasked(answer)) continue;
            edit(heard_, answer);
            // Cleared only after the filters, because isIdle and isUnasked compare it with the
            // type.
            answer.cause.reset();
            packets.push_back(encode(answer));
        }
    }
    State state() const override { return link_->state(); }
    void close() override { link_->close(); }

private:
    static void edit(const std::map<std::string_view, Edit>& edits, message& each) {
        if (const auto found = edits.find(each.type); found != edits.end()) found->second(each.data);
    }

    std::unique_ptr<Link> link_;
    const Manner manner_;
};
