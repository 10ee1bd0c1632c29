#include "player/user_steps.h"

#include <fmt/format.h>

#include <utility>

namespace {

constexpr std::size_t mostKept = 30;

bool isUrgent(EnumUserStep step) {
    return step == EnumUserStep::ServerError || step == EnumUserStep::Background || step == EnumUserStep::Error;
}

}  // namespace

UserSteps::UserSteps(const Clock& clock, std::function<std::optional<Account>()> account,
                     std::function<void(std::string)> sendHttpText)
    : clock_(clock), account_(std::move(account)), sendHttpText_(std::move(sendHttpText)) {}

void UserSteps::pushUserStep(EnumUserStep step, std::string_view argument) {
    records_.push_back({step, clock_.unixSeconds(), std::string(argument)});
    if (isUrgent(step) || records_.size() > mostKept) sendUserStep();
}

void UserSteps::sendUserStep() {
    const auto account = account_();
    if (!account) return;
    std::string report;
    for (const auto& record : std::exchange(records_, {}))
        report += fmt::format("{},{},{},{},{}|", account->id, account->name, static_cast<int>(record.step), record.time,
                              record.argument);
    sendHttpText_(std::move(report));
}
