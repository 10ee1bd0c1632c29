/*
 * Brings outside text into UTF-8 and takes text apart. toUtf8() keeps what isUtf8() accepts and
 * converts the rest from GB18030. characterLength() judges what a valid character is, for isUtf8()
 * and characters() and through the latter for shortened(). Returned views point into the caller's
 * text, which must outlive them.
 */
#include "core/text.h"

#include <iconv.h>

#include <algorithm>
#include <charconv>

#include "core/log.h"

namespace {
constexpr std::string_view kWhiteSpace = " \t\n\r\v\f";
constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";

// Bytes of the character at the front; 0 when it is broken, too long for its value, or no character at all.
std::size_t characterLength(std::string_view text) {
    const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned lead = byte(0);
    if (lead < 0x80) return 1;
    const std::size_t length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
    // 0x80 to 0xBF only continue a character, 0xC0 and 0xC1 could only start one that is too long,
    // and leads above 0xF4 lie past U+10FFFF.
    if (lead < 0xC2 || lead > 0xF4 || text.size() < length) return 0;
    for (std::size_t i = 1; i < length; ++i)
        if ((byte(i) & 0xC0) != 0x80) return 0;
    // After 0xE0 and 0xF0 a low second byte means a form too long, after 0xED a high one means a
    // surrogate, after 0xF4 a value past U+10FFFF. So E0 80 80 is refused, and E0 A0 80 is not.
    const unsigned second = byte(1);
    const bool refused = (lead == 0xE0 && second < 0xA0) || (lead == 0xED && second > 0x9F) ||
                         (lead == 0xF0 && second < 0x90) || (lead == 0xF4 && second > 0x8F);
    return refused ? 0 : length;
}

class Converter {
public:
    Converter() : handle_(iconv_open("UTF-8", "GB18030")) {}
    ~Converter() {
        if (works()) iconv_close(handle_);
    }
    Converter(const Converter&) = delete;
    Converter& operator=(const Converter&) = delete;
    bool works() const { return handle_ != reinterpret_cast<iconv_t>(-1); }

    std::string operator()(std::string_view text) const {
        std::string result(text.size() * 2 + 4, '\0');  // two bytes of GB18030 become three of UTF-8, four stay four
        char* from = const_cast<char*>(text.data());    // iconv doesn't write there
        char* to = result.data();
        std::size_t left = text.size(), room = result.size();
        // iconv() stops at a byte it can't convert, with pointers and counts moved up to there.
        // That byte becomes '?' and the rest is tried again; a character cut off at the end goes
        // the same way.
        while (left > 0 && iconv(handle_, &from, &left, &to, &room) == static_cast<std::size_t>(-1) && left > 0) {
            *to++ = '?';
            --room;
            ++from;
            --left;
        }
        result.resize(result.size() - room);
        return result;
    }

private:
    iconv_t handle_;
};
}  // namespace

bool isUtf8(std::string_view text) {
    while (!text.empty()) {
        const std::size_t length = characterLength(text);
        if (length == 0) return false;
        text.remove_prefix(length);
    }
    return true;
}

std::string toUtf8(std::string_view text) {
    if (text.starts_with(kByteOrderMark)) text.remove_prefix(kByteOrderMark.size());
    // Checked first, since UTF-8 read as GB18030 would turn into other characters.
    if (isUtf8(text)) return std::string(text);
    const Converter convert;
    if (convert.works()) return convert(text);
    logOnce("GB18030", "this device can't convert texts from GB18030");
    std::string ascii(text);
    std::ranges::replace_if(ascii, [](char c) { return static_cast<unsigned char>(c) >= 0x80; }, '?');
    return ascii;
}

std::vector<std::string_view> characters(std::string_view text) {
    std::vector<std::string_view> all;
    // A broken byte makes a piece of its own, so the loop moves on and the pieces joined give the
    // text again.
    for (std::size_t at = 0; at < text.size(); at += all.back().size())
        all.push_back(text.substr(at, std::max<std::size_t>(1, characterLength(text.substr(at)))));
    return all;
}

// Counts 1 for a character of one byte and 2 for a longer one, by the first byte alone: "aé" gives
// 3.
int utf8_strlen(std::string_view text) {
    int width = 0;
    for (std::size_t at = 0; at < text.size();) {
        const auto lead = static_cast<unsigned char>(text[at]);
        at += lead < 0xC0 ? 1 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
        width += lead < 0xC0 ? 1 : 2;
    }
    return width;
}

// Runs of separators count as one: "a,,b" gives "a" and "b", and separators alone give nothing.
std::vector<std::string_view> split(std::string_view text, std::string_view separators) {
    std::vector<std::string_view> pieces;
    for (std::size_t start = text.find_first_not_of(separators); start != text.npos;) {
        const std::size_t end = std::min(text.find_first_of(separators, start), text.size());
        pieces.push_back(text.substr(start, end - start));
        start = text.find_first_not_of(separators, end);
    }
    return pieces;
}

// Keeps empty pieces, unlike split(): "a,,b" gives three, and an empty text gives one.
std::vector<std::string_view> getStrTableByString(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    pieces.reserve(static_cast<std::size_t>(std::ranges::count(text, separator)) + 1);
    for (std::size_t end = 0; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
        pieces.push_back(text.substr(0, end));
    pieces.push_back(text);
    return pieces;
}

std::string_view trimmed(std::string_view text) {
    const std::size_t start = text.find_first_not_of(kWhiteSpace);
    return start == text.npos ? std::string_view() : text.substr(start, text.find_last_not_of(kWhiteSpace) + 1 - start);
}

// Only A to Z change, so the bytes of longer UTF-8 characters stay as they are.
std::string lowerCase(std::string_view text) {
    std::string small(text);
    for (char& letter : small)
        if (letter >= 'A' && letter <= 'Z') letter = static_cast<char>(letter - 'A' + 'a');
    return small;
}

// The dots come on top of mostBytes: with 3, "abcde" becomes "abc...". A character that doesn't
// fit is left out whole.
std::string shortened(std::string_view text, std::size_t mostBytes) {
    if (text.size() <= mostBytes) return std::string(text);
    std::string start;
    for (const std::string_view character : characters(text)) {
        if (start.size() + character.size() > mostBytes) break;
        start += character;
    }
    return start + "...";
}

// The number must fill the text: "12a", " 12", "+12", an empty text and a number too large for 64
// bits give none; "-12" is taken.
std::optional<std::int64_t> wholeNumberOf(std::string_view text) {
    std::int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

// %s and %d both take the next value, and a placeholder without one stays: "%d of %s, 5%%" with
// the single value "2" gives "2 of %s, 5%". Inserted values aren't searched for placeholders.
std::string fillWith(std::string_view text, const std::string* values, std::size_t count) {
    std::string filled;
    std::size_t next = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char kind = text[i] == '%' && i + 1 < text.size() ? text[i + 1] : '\0';
        if (kind == '%') {
            filled += '%';
            ++i;
        } else if ((kind == 's' || kind == 'd') && next < count) {
            filled += values[next++];
            ++i;
        } else {
            filled += text[i];
        }
    }
    return filled;
}
