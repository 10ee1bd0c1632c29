#include "server/role/visits.h"

#include "server/role/role_info.h"
#include "server/store/accounts.h"

namespace {

void visit(Session& session, const c2s_role_visit& request, const Desk& desk) {
    Accounts& accounts = session.accounts;
    Account* host = request.id ? accounts.find(request.id) : accounts.findName(request.name);
    if (!host) return session.refuse(request, ERROR_NO_PLAYER);
    desk.letTimePass(*host, session.online(host->id), session.now());
    session.reply(roleVisit(*host));
}

}  // namespace

void serveVisits(Desk& desk) {
    desk.on<c2s_role_visit>([&desk](Session& session, const auto& request) { visit(session, request, desk); });
}
