/*
 * Prepares what players type before others see it, and limits how fast they may write. tidied
 * trims and cuts the line, replaces control characters, turns down a line that shows nothing, and
 * only then masks forbidden words. writesTooFast counts lines for each player in the world's
 * shared table, so every feature that asks it draws on the same allowance.
 */
#include "server/social/typed_text.h"

#include <algorithm>
#include <array>
#include <utility>

#include "config/tables.h"
#include "core/text.h"
#include "server/figures.h"
#include "server/world.h"

namespace server {
namespace {

// Spaces, marks that need a letter, and signs that only steer others, in ranges that are compared by their bytes.
constexpr std::array<std::pair<std::string_view, std::string_view>, 17> unseen{{{" ", " "},
                                                                                {"\x7F", "\u00A0"},
                                                                                {"\u00AD", "\u00AD"},
                                                                                {"\u0300", "\u036F"},
                                                                                {"\u061C", "\u061C"},
                                                                                {"\u115F", "\u1160"},
                                                                                {"\u17B4", "\u17B5"},
                                                                                {"\u180B", "\u180F"},
                                                                                {"\u2000", "\u200F"},
                                                                                {"\u2028", "\u202F"},
                                                                                {"\u205F", "\u206F"},
                                                                                {"\u2800", "\u2800"},
                                                                                {"\u3000", "\u3000"},
                                                                                {"\u3164", "\u3164"},
                                                                                {"\uFE00", "\uFE0F"},
                                                                                {"\uFEFF", "\uFEFF"},
                                                                                {"\uFFA0", "\uFFA0"}}};

// Comparing bytes works because UTF-8 keeps the order of the code points. The range from 7F to
// U+00A0 thus also covers the two-byte control characters between them, while a plain letter such
// as "A" (41) lies in no range.
bool isUnseen(std::string_view character) {
    return std::ranges::any_of(
        unseen, [&](const auto& range) { return character >= range.first && character <= range.second; });
}

}  // namespace

std::string tidied(std::string_view typed, int mostCharacters) {
    std::string line;
    for (const std::string_view character : characters(trimmed(typed))) {
        // Counts whole characters, not bytes: with a limit of 3, four Chinese characters are cut
        // to three without splitting one.
        if (mostCharacters-- <= 0) break;
        // A line break becomes a space, which keeps the text on one line and the words apart.
        const bool isControl = static_cast<unsigned char>(character.front()) < ' ';
        line += isControl ? " " : character;
    }
    // Also true for a line without characters, so empty input ends here too. One visible character
    // is enough to keep the whole line, marks included.
    if (std::ranges::all_of(characters(line), isUnseen)) return {};
    return g_WordFilter.checkWord(line).text;
}

bool writesTooFast(Session& session) {
    LinesWritten& lines = session.world.linesWritten[session.account->id];
    // The steady clock isn't moved when the time of day is set, so such a change can't lengthen or
    // shorten the wait.
    const double now = session.world.clock.steady();
    // A new span begins with the first line after the old one has run out, and the count starts
    // again from 0. Refused lines raise the count but don't extend the span. With a limit of 5,
    // the sixth line in a span is the first to be refused.
    if (now - lines.since >= secondsOfAWhile) lines = {.since = now};
    return ++lines.count > mostLinesInAWhile;
}

}  // namespace server
