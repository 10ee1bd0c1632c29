// One mail to all members of a clan, its writer among them.
#include <string>

#include "messages/mail.h"
#include "server/clan/clan.h"
#include "server/social/mail.h"
#include "server/social/typed_text.h"

namespace server {
namespace {

void writeToClan(Session& session, const c2s_send_mail& request) {
    const Account& writer = *session.account;
    const Clan* clan = clanOf(session.world, writer);
    if (request.type != mailToClan) return session.refuse(request, ERROR_UNKNOWN_REQUEST);
    if (!clan) return session.refuse(request, ERROR_NO_CLAN);
    if (!maySendClanMail(jobOf(*clan, writer.id))) return session.refuse(request, ERROR_RIGHT);
    const std::string text = tidied(request.content, longestClanText);
    for (const auto& [id, member] : clan->members) sendPlayerMail(session.world, id, writer, text);
    session.reply(s2c_send_mail{});
}

}  // namespace

void serveClanMail(Desk& desk) { desk.on<c2s_send_mail>(writeToClan); }

}  // namespace server
