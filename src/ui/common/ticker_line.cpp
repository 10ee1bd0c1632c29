/*
 * Turns a broadcast into coloured pieces of text. Its kind picks the set of words, and its
 * parameters fill the gaps: a player's name first, then an item's number or a level, and for two
 * kinds a number that is added to the item's name.
 */
#include <charconv>

#include "common/constants_texts.h"
#include "config/tables.h"
#include "ui/common/ticker.h"

namespace {

constexpr Color systemTextColor{255, 248, 37}, commonTextColor{255, 255, 200};

std::string parameter(const Broadcast& entry, std::size_t index) {
    // A missing parameter becomes an empty string, so a short broadcast still gives a line unless
    // it needs an item.
    return index < entry.params.size() ? entry.params[index] : std::string();
}

const EquipRow* itemOf(const Broadcast& entry) {
    const std::string id = parameter(entry, 1);
    int number = 0;
    // Text that doesn't start with a number leaves 0, which is looked up like any other.
    std::from_chars(id.data(), id.data() + id.size(), number);
    return g_CSVHashConfig.equip.find(number);
}

std::vector<TextPiece> aboutItem(const Broadcast& entry, const auto& words, const std::string& added) {
    const EquipRow* item = itemOf(entry);
    // An empty result makes the ticker skip the broadcast.
    if (!item) return {};
    return {{words[0], commonTextColor},
            {parameter(entry, 0), playerColor},
            {words[1], commonTextColor},
            {item->name + added, qualityColor(item->color)},
            {words[2], commonTextColor}};
}

std::vector<TextPiece> aboutLevel(const Broadcast& entry, const auto& words) {
    return {{words[0], commonTextColor},
            {parameter(entry, 0), playerColor},
            {words[1], commonTextColor},
            {parameter(entry, 1) + words[2], commonTextColor}};
}

}  // namespace

Color qualityColor(int quality) {
    // The colour is packed as 0xRRGGBB and each cast keeps the lowest byte: 0xFF8000 gives 255,
    // 128, 0.
    const int rgb = jq_goods_color_value[quality];
    return {static_cast<unsigned char>(rgb >> 16), static_cast<unsigned char>(rgb >> 8),
            static_cast<unsigned char>(rgb)};
}

std::vector<TextPiece> tickerLine(const Broadcast& entry) {
    switch (entry.type) {
        case announcement: return {{entry.text, systemTextColor}};
        case 2: return aboutItem(entry, jq_system_text_1, "x" + parameter(entry, 2));
        case 3: return aboutItem(entry, jq_system_text_2, "+" + parameter(entry, 2));
        case 4: return aboutItem(entry, jq_system_text_3, "");
        case 5: return aboutLevel(entry, jq_system_text_4);
        case 6:
            return {{jq_system_text_5[0], commonTextColor},
                    {parameter(entry, 0), playerColor},
                    {jq_system_text_5[1], commonTextColor}};
        case 7: return aboutLevel(entry, jq_system_text_6);
        default: return {};
    }
}
