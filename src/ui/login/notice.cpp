/*
 * Turns the server's notice text into lines ready for layout, and those lines into titled news
 * entries. readNotice parses the text and hands the objects in its "line" array to readLine, which
 * gets its values through numberOf and colorOf. A missing field or one of the wrong kind falls
 * back to a default, so one bad field does not cost the whole notice. newsSections works on the
 * finished lines and needs no JSON.
 */
#include "ui/login/notice.h"

#include <algorithm>
#include <charconv>
#include <nlohmann/json.hpp>

#include "core/log.h"
#include "core/text.h"

using nlohmann::json;

namespace {

constexpr std::size_t mostLines = 200;  // each is laid out before the login screen shows them

// Numbers may come as texts.
double numberOf(const json& object, const char* key, double absent) {
    const auto found = object.find(key);
    if (found == object.end()) return absent;
    if (found->is_number()) return found->get<double>();
    if (!found->is_string()) return absent;
    const auto& text = found->get_ref<const std::string&>();
    double number = absent;
    // from_chars leaves number as it was if the text does not begin with one: "18px" gives 18,
    // "abc" gives absent.
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

std::uint8_t channelOf(const json& color, const char* key) {
    // Limited before the cast, as a double outside the byte's range has no defined result: 300
    // becomes 255, -5 becomes 0.
    return static_cast<std::uint8_t>(std::clamp(numberOf(color, key, 255), 0.0, 255.0));
}

Color colorOf(const json& notice, double number) {
    const auto colors = notice.find("color");
    // Colours are numbered from 1: in a list of three, 3 takes index 2, while 0 and 4 give the
    // default colour.
    if (colors == notice.end() || !colors->is_array() || number < 1 || number > static_cast<double>(colors->size()))
        return {};
    const json& color = (*colors)[static_cast<std::size_t>(number) - 1];
    return color.is_object() ? Color{channelOf(color, "r"), channelOf(color, "g"), channelOf(color, "b")} : Color{};
}

// The limits on align matter beyond looks: the notice board uses it as an index into a table of
// three sides.
NoticeLine readLine(const json& notice, const json& line) {
    const auto text = line.find("text");
    return {
        .text = text != line.end() && text->is_string() ? toUtf8(text->get<std::string>()) : "",
        .color = colorOf(notice, numberOf(line, "color", 1)),
        .size = static_cast<int>(std::clamp(numberOf(line, "size", 18), 8.0, 72.0)),
        .align = static_cast<int>(std::clamp(numberOf(line, "align", 0), 0.0, 2.0)),
        .blankf = static_cast<float>(std::clamp(numberOf(line, "blankf", 0), 0.0, 500.0)),
        .blankb = static_cast<float>(std::clamp(numberOf(line, "blankb", 0), 0.0, 500.0)),
        .type = static_cast<int>(std::clamp(numberOf(line, "type", 0), 0.0, 99.0)),
    };
}

}  // namespace

NoticeContent readNotice(std::string_view text) {
    // Texts may be in an older code page, which is no JSON before it is converted.
    const json notice = json::parse(toUtf8(text), nullptr, false);
    // With exceptions off, a failed parse gives a discarded value, which is no object, so broken
    // JSON ends here as a bare array does.
    if (!notice.is_object()) {
        devLog("the notice is no JSON");
        return {};
    }
    NoticeContent content;
    if (const auto lines = notice.find("line"); lines != notice.end() && lines->is_array())
        for (const json& line : *lines)
            if (line.is_object() && content.size() < mostLines) content.push_back(readLine(notice, line));
    return content;
}

std::vector<NewsSection> newsSections(const NoticeContent& notice) {
    constexpr int title = 1;
    std::vector<NewsSection> sections;
    // Starts behind the headline. After it, the lines title A, "x", "y", title B give one entry, A
    // with "x" and "y" on two lines; B has no body and is erased. Lines before the first title are
    // dropped.
    for (std::size_t i = 1; i < notice.size(); ++i) {
        const NoticeLine& line = notice[i];
        if (line.type == title)
            sections.push_back({.title = line.text, .body = {}, .titleSize = line.size});
        else if (!sections.empty())
            sections.back().body += (sections.back().body.empty() ? "" : "\n") + line.text;
    }
    std::erase_if(sections, [](const NewsSection& section) { return section.body.empty(); });
    return sections;
}
