#include "player/user_steps.h"

#include <fmt/format.h>

#include <utility>

#include "core/text.h"

namespace {

constexpr std::size_t mostKept = 30;
// A report travels in an address, where a byte may take three, and servers drop addresses over 8 kB. What is longer
// goes in several reports, and a long argument in several records.
constexpr std::size_t longestReport = 2600, longestArgument = 2400;

bool isUrgent(EnumUserStep step) {
    return step == EnumUserStep::ServerError || step == EnumUserStep::Background || step == EnumUserStep::Error;
}

}  // namespace

UserSteps::UserSteps(const Clock& clock, std::function<std::optional<Account>()> account,
                     std::function<void(std::string)> sendHttpText)
    : clock_(clock), account_(std::move(account)), sendHttpText_(std::move(sendHttpText)) {}

void UserSteps::pushUserStep(EnumUserStep step, std::string_view argument) {
    records_.push_back({step, clock_.unixSeconds(), ""});
    for (const std::string_view character : characters(argument)) {
        if (records_.back().argument.size() >= longestArgument) records_.push_back({step, clock_.unixSeconds(), ""});
        records_.back().argument += character;
    }
    if (isUrgent(step) || records_.size() > mostKept) sendUserStep();
}

void UserSteps::sendUserStep() {
    const auto account = account_();
    if (!account) return;
    std::string report;
    for (const auto& record : std::exchange(records_, {})) {
        const std::string line = fmt::format("{},{},{},{},{}|", account->id, account->name,
                                             static_cast<int>(record.step), record.time, record.argument);
        if (!report.empty() && report.size() + line.size() > longestReport) sendHttpText_(std::exchange(report, {}));
        report += line;
    }
    sendHttpText_(std::move(report));
}
