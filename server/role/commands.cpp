// The commands of developers: "gm_cmd" carries a name and whole numbers. Features add theirs with Desk::onCommand.
#include <charconv>
#include <optional>
#include <span>

#include "core/text.h"
#include "hero/equipment.h"
#include "server/reward/grants.h"
#include "server/world.h"

namespace server {
namespace {

// Fails as a whole if one word isn't a number that fits an int. No words give an empty list, which
// is no failure.
std::optional<std::vector<int>> numbersOf(std::span<const std::string_view> words) {
    std::vector<int> numbers;
    for (const std::string_view word : words) {
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), numbers.emplace_back());
        // from_chars stops at the first character it can't use, so "12x" reads as 12 without an
        // error; only the end pointer shows that something was left over.
        if (error != std::errc{} || end != word.data() + word.size()) return std::nullopt;
    }
    return numbers;
}

void obey(Session& session, const c2s_gm_cmd& request) {
    if (!session.world.developer) return session.refuse(request, ERROR_RIGHT);
    const auto words = split(request.cmd, " \t");
    const Desk::Command* command = words.empty() ? nullptr : session.world.desk.command(words.front());
    if (!command) return session.refuse(request, ERROR_UNKNOWN_REQUEST);
    const auto numbers = numbersOf(std::span(words).subspan(1));
    // Only a failure is answered here. A command that returns false gets the same error as a word
    // that isn't a number.
    if (!numbers || !(*command)(session, *numbers)) session.refuse(request, ERROR_NOT_FOUND);
}

// "give ITEM [COUNT]": anything that an award can hold.
bool give(Session& session, const std::vector<int>& numbers) {
    constexpr int mostPieces = 100, mostOfAnythingElse = 10'000'000;
    if (numbers.empty() || numbers.size() > 2) return false;
    const p_goods goods{numbers[0], numbers.size() == 2 ? numbers[1] : 1};
    if (!canBeGranted(goods.type_id) || goods.num < 1) return false;
    // The limit depends on the kind of item: 101 of a piece is refused, while 101 of anything else
    // passes.
    if (goods.num > (isPiece(goods.type_id) ? mostPieces : mostOfAnythingElse)) return false;
    grant(*session.account, goods);
    return true;
}

}  // namespace

void serveCommands(Desk& desk) {
    desk.on<c2s_gm_cmd>(obey);
    desk.onCommand("give", give);
}

}  // namespace server
