#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "messages/role.h"
#include "server/session.h"
#include "server/store/dates.h"

namespace server {

// The time that has passed: after `from`, up to and with `now`. A second, or all that was missed.
struct Span {
    std::int64_t from = 0, now = 0;
};

struct NewDay {
    bool newMonth = false;
};
// Begins the day of `span.now`, unless it has begun before.
std::optional<NewDay> dayThatBegins(DaysBegun& days, Span span);

// Who serves which request, and who wants to hear of what. A feature signs up in its `serveX(Desk&)`; no hook may
// count on running before or after another of its kind. All run inside a unit of work (see World::work).
class Desk {
public:
    // on<c2s_x>([](Session& session, const c2s_x& request) { ... }); one for each key. Other keys are refused.
    template <class M>
    void on(std::function<void(Session&, const M&)> serve) {
        add(keyOf<M>(), [serve = std::move(serve)](Session& session, std::string_view data) {
            M request;
            const bool fits = decode(data, request);
            if (fits) serve(session, request);
            return fits;
        });
    }
    // A command of "gm_cmd", for developers only: its name, then whole numbers. False: these numbers don't fit.
    using Command = std::function<bool(Session&, const std::vector<int>& numbers)>;
    void onCommand(const std::string& name, Command command);

    // The time of an account: once a second while the player is here, else when somebody needs the account. First the
    // day begins (once, however many were missed), then the village works, then asTimePasses. What time alone has
    // changed isn't saved, as it can be worked out again, unless a hook has drawn chance or changed a record.
    void whenDayBegins(std::function<void(Session&, NewDay)> hook) { hooks.dayBegins.push_back(std::move(hook)); }
    void asTimePasses(std::function<void(Session&, Span)> hook) { hooks.timePasses.push_back(std::move(hook)); }
    // The time of the world: once a second, and after a start for all that was missed.
    void asWorldTimePasses(std::function<void(World&, Span)> hook) { hooks.worldTime.push_back(std::move(hook)); }
    // Once, however many days were missed. For an account's own day, see whenDayBegins.
    void whenWorldsDayBegins(std::function<void(World&, NewDay)> hook) { hooks.worldsDay.push_back(std::move(hook)); }
    // At every start of the server, when the neighbours are there and nobody else is.
    void atStart(std::function<void(World&)> hook) { hooks.start.push_back(std::move(hook)); }

    // A login, in this order. Until addToRoleInfo the player still counts as away, and hears nothing.
    void whenAccountIsMade(std::function<void(Session&)> hook) { hooks.accountMade.push_back(std::move(hook)); }
    // While one says true, the login waits in the queue.
    void holdLoginWhile(std::function<bool(World&, const Account&)> hook) { hooks.holds.push_back(std::move(hook)); }
    void beforeLogin(std::function<void(Session&)> hook) { hooks.beforeLogin.push_back(std::move(hook)); }
    void addToRoleInfo(std::function<void(Session&, s2c_role_info&)> hook) {
        hooks.roleInfo.push_back(std::move(hook));
    }
    void afterLogin(std::function<void(Session&)> hook) { hooks.afterLogin.push_back(std::move(hook)); }
    // A logout, a lost line, a login elsewhere, the server's end. The player already counts as away.
    void atLogout(std::function<void(Session&)> hook) { hooks.logout.push_back(std::move(hook)); }

    // Called by the world.
    void serve(Session& session, std::string_view key, std::string_view data) const;
    bool serves(std::string_view key) const { return services_.contains(key); }
    const Command* command(std::string_view name) const;
    struct Hooks {
        std::vector<std::function<void(Session&, NewDay)>> dayBegins;
        std::vector<std::function<void(Session&, Span)>> timePasses;
        std::vector<std::function<void(World&, Span)>> worldTime;
        std::vector<std::function<void(World&, NewDay)>> worldsDay;
        std::vector<std::function<void(World&)>> start;
        std::vector<std::function<bool(World&, const Account&)>> holds;
        std::vector<std::function<void(Session&, s2c_role_info&)>> roleInfo;
        std::vector<std::function<void(Session&)>> accountMade, beforeLogin, afterLogin, logout;
    } hooks;

private:
    using Service = std::function<bool(Session&, std::string_view data)>;
    void add(std::string_view key, Service service);

    std::map<std::string, Service, std::less<>> services_;
    std::map<std::string, Command, std::less<>> commands_;
};

}  // namespace server
