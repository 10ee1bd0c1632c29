/*
 * Builds one broadcast and pushes it to each listed account that has a session online, without
 * leaving out the player himself.
 */
#include "server/role/news.h"

#include "messages/chat.h"
#include "server/store/accounts.h"

void tellEverybody(Session& session, BroadcastType type, int item, int count) {
    const s2c_chat_broadcast news{.type = type,
                                  .params = {session.account->name, std::to_string(item), std::to_string(count)}};
    for (const Account* account : session.accounts.all())
        if (Session* other = session.online(account->id)) other->push(news);
}
