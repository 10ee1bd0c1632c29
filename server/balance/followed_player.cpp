/*
 * Keeps a whole server in this process for one player and books what his rewards bring. logIn
 * opens the link and sends the messages, then pass lets the server work on them. Only after that
 * is id_ known, which ask needs, so logIn has to come before any request.
 */
#include "server/balance/followed_player.h"

#include <algorithm>

#include "messages/account.h"
#include "messages/role.h"

namespace server::balance {

FollowedPlayer::FollowedPlayer(const std::filesystem::path& folder) : server_(clock_, Random(1), folder) {}

void FollowedPlayer::logIn() {
    const std::string device = "followed";
    link_ = server_.connect();
    link_->send(encode(message{.type = std::string(keyOf<c2s_account_connect>()),
                               .data = encode(c2s_account_connect{
                                   .agent = "game_agent_local", .sign = server_.desktopSign, .account = device})}));
    link_->send(
        encode(message{.type = std::string(keyOf<c2s_account_login>()), .data = encode(c2s_account_login{device})}));
    // The server has to step over both messages before the account is looked up by its device.
    pass(1);
    id_ = server_.accounts.idOfDevice(device);
    ask(c2s_role_new_guilde{{pastTheTutorial}});
    // Three defeats become one: he tries again, yet one more loss soon counts.
    for (auto& [id, count] : defeats) count = std::min(count, 1);  // he has new hope
}

void FollowedPlayer::logOut() {
    link_ = nullptr;
    pass(1);
}

void FollowedPlayer::pass(double seconds) {
    clock_.advance(seconds);
    server_.step();
    // What arrives on the link is drained and dropped; replies come back from ask.
    std::vector<std::string> unread;
    if (link_) link_->poll(unread);
}

std::vector<p_goods> goodsIn(const p_dungeon_gain& gain) {
    std::vector<p_goods> goods;
    for (const auto* list : {&gain.money, &gain.item})
        for (const p_id_num& one : *list) goods.push_back({one.id, one.num});
    return goods;
}

void FollowedPlayer::book(const char* from, std::span<const p_goods> goods, int purseBefore) {
    int given = 0;
    for (const p_goods& one : goods)
        if (one.type_id == GOLD || one.type_id == WATER) given += one.num;
    Gain& gain = gains[from];
    gain.given += given;
    // Given 500 while the purse grows from 900 to 1,000, 400 are lost.
    gain.lost += given - (purse() - purseBefore);
}

}  // namespace server::balance
