/*
 * Converts between UTF-8 and code points and cuts texts into lines. wrapText() walks through the
 * text once, remembers the last place where a line may end and goes back to it when a character no
 * longer fits. Lines are ranges into the caller's text, with widths summed from the given advance
 * function. A paragraph's last line may afterwards take one character from the line before.
 */
#include "engine/text/text_wrap.h"

namespace {

constexpr char32_t broken = 0xFFFD;
constexpr std::u32string_view staysBehind = U"，。！？）》、；：”’】」』〉…—％,.!?;:)]}%~·/";
constexpr std::u32string_view staysBefore = U"（《“‘【「『〈([{/";

// 0 marks bytes that cannot begin a character: continuation bytes, 0xC0 and 0xC1, and those from
// 0xF5 up.
int lengthOf(unsigned char first) {
    if (first < 0x80) return 1;
    if (first >= 0xC2 && first < 0xE0) return 2;
    if (first >= 0xE0 && first < 0xF0) return 3;
    return first >= 0xF0 && first < 0xF5 ? 4 : 0;
}

// The character at `at`, which moves on; a broken one costs a single byte.
char32_t nextCharacter(std::string_view text, std::size_t& at) {
    const auto first = static_cast<unsigned char>(text[at++]);
    const int length = lengthOf(first);
    if (length == 1) return first;
    if (length == 0 || at + length - 1 > text.size()) return broken;
    // Keeps the payload bits of the first byte: for three bytes the mask is 0xFF >> 4 = 0x0F.
    char32_t code = first & (0xFF >> (length + 1));
    for (int i = 0; i < length - 1; ++i) {
        const auto next = static_cast<unsigned char>(text[at + i]);
        // `at` still stands just after the first byte, so the byte that broke the sequence is read
        // again as a possible start.
        if ((next & 0xC0) != 0x80) return broken;
        code = code << 6 | (next & 0x3F);
    }
    // The least code that needs each length. E0 80 80 would give 0, which is below 0x800, so it
    // counts as broken, as do surrogates.
    constexpr char32_t least[] = {0, 0, 0x80, 0x800, 0x10000};
    if (code < least[length] || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) return broken;
    at += length - 1;
    return code;
}

bool isIn(std::u32string_view set, char32_t code) { return set.find(code) != std::u32string_view::npos; }
bool isBlank(char32_t code) { return code == U' ' || code == U'\t' || code == U'\u3000'; }
bool isWordPart(char32_t code) { return code < 0x2E80 && !isBlank(code); }

// The punctuation rules come before the general one, or a Chinese comma could start a line, as it
// is no word part.
bool mayBreakBetween(char32_t before, char32_t after) {
    if (isBlank(after)) return false;  // blanks hang over the end of their line
    if (isIn(staysBehind, after) || isIn(staysBefore, before)) return false;
    return isBlank(before) || !isWordPart(before) || !isWordPart(after);
}

std::size_t withoutBlanks(std::u32string_view text, std::size_t from, std::size_t to) {
    while (to > from && isBlank(text[to - 1])) --to;
    return to;
}

// Closing punctuation does not count as company: 好。 is still alone.
bool isLoneCharacter(std::u32string_view line) {
    return !line.empty() && !isWordPart(line[0]) && line.find_first_not_of(staysBehind, 1) == line.npos;
}

// One character alone in a paragraph's last line looks lost: the line before hands it its last one.
void avoidLoneCharacter(std::u32string_view text, TextLine& before, TextLine& last, float width,
                        const std::function<float(char32_t)>& advance) {
    constexpr std::size_t shortestGiver = 4;
    // The ranges touch only if no line break or dropped blank lies between them; otherwise the
    // character handed over would not directly precede the last line.
    if (before.to != last.from || before.to - before.from < shortestGiver) return;
    if (!isLoneCharacter(text.substr(last.from, last.to - last.from))) return;
    const std::size_t given = before.to - 1;
    const float step = advance(text[given]);
    // The new cut must obey the same rules, and the longer last line must still fit. 今天天气 followed
    // by 好 becomes 今天天 and 气好.
    if (isBlank(text[given - 1]) || !mayBreakBetween(text[given - 1], text[given]) || last.width + step > width) return;
    before.to = last.from = given;
    before.width -= step;
    last.width += step;
}

}  // namespace

std::u32string decodeUtf8(std::string_view text) {
    std::u32string result;
    result.reserve(text.size());
    for (std::size_t at = 0; at < text.size();) result += nextCharacter(text, at);
    return result;
}

std::string encodeUtf8(std::u32string_view text) {
    std::string result;
    for (const char32_t code : text) {
        if (code < 0x80) {
            result += static_cast<char>(code);
            continue;
        }
        // The number of bytes after the first. U+4E2D needs two: the lead byte is 0xE0 | 4 = 0xE4,
        // then come 0xB8 and 0xAD.
        const int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
        constexpr int lead[] = {0, 0xC0, 0xE0, 0xF0};
        result += static_cast<char>(lead[more] | code >> (6 * more));
        for (int i = more - 1; i >= 0; --i) result += static_cast<char>(0x80 | (code >> (6 * i) & 0x3F));
    }
    return result;
}

std::vector<TextLine> wrapText(std::u32string_view text, float width, const std::function<float(char32_t)>& advance) {
    std::vector<TextLine> lines;
    std::size_t from = 0, breakAt = 0;  // breakAt: the last place where this line may end
    float used = 0, usedAtBreak = 0;
    const auto endLine = [&](std::size_t to, float lineWidth, bool wrapped) {
        // Blanks are dropped only where the text was wrapped; before a line break or the end they
        // stay and count in the width.
        const std::size_t end = wrapped ? withoutBlanks(text, from, to) : to;
        for (std::size_t i = end; i < to; ++i) lineWidth -= advance(text[i]);
        lines.push_back({from, end, lineWidth});
        if (!wrapped && lines.size() > 1)
            avoidLoneCharacter(text, lines[lines.size() - 2], lines.back(), width, advance);
    };

    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == U'\n') {
            endLine(i, used, false);
            // The line break itself belongs to no line.
            from = breakAt = i + 1;
            used = usedAtBreak = 0;
            continue;
        }
        if (i > from && mayBreakBetween(text[i - 1], text[i])) {
            breakAt = i;
            usedAtBreak = used;
        }
        const float step = advance(text[i]);
        // The small allowance absorbs rounding in the summed widths. `i > from` leaves at least
        // one character on each line, so even a tiny width makes progress.
        if (width > 0 && used + step > width + 0.01f && i > from && !isBlank(text[i])) {
            if (breakAt == from) {  // one long word
                breakAt = i;
                usedAtBreak = used;
            }
            endLine(breakAt, usedAtBreak, true);
            from = breakAt;
            // What follows the break moves to the new line with its width: 95 used and 60 at the
            // break leave 35.
            used -= usedAtBreak;
            usedAtBreak = 0;
        }
        used += step;
    }
    // Runs for an empty text too, so there is at least one line in the result.
    endLine(text.size(), used, false);
    return lines;
}
