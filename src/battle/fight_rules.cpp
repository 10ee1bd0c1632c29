#include "battle/fight_rules.h"

#include <string>
#include <string_view>

#include "battle/state_hash.h"
#include "config/tables.h"

namespace {

// What it costs and takes to have something. It decides no fight, and is tuned too often to end all replays each time.
bool isPrice(std::string_view column) {
    return column.starts_with("Cost") || column.starts_with("Need") || column.starts_with("cost_") ||
           column == "repaire" || column == "train_sec";
}

// Reads the numbers of a table as columns are read. Names and pictures decide no fight.
class Figures {
public:
    Figures& operator()(std::string_view column, const auto& field) {
        if (!isPrice(column)) add(field);
        return *this;
    }
    template <class Row>
    void addTable(const std::vector<Row>& rows) {
        for (Row row : rows) row.read(*this);
    }

    StateHash hash;

private:
    void add(const std::string&) {}
    void add(int number) { hash(number); }
    void add(double number) { hash(number); }
    void add(const auto& list) {
        for (const auto& item : list) add(item);
    }
};

}  // namespace

std::uint32_t fightRules() {
    constexpr std::uint64_t smallerThanADate = 1'000'000'000;  // a server whose clock was set finds dates by their size
    static const std::uint32_t rules = [] {
        Figures figures;
        figures.hash(greatFight);
        figures.addTable(g_CSVConfig.build);
        figures.addTable(g_CSVConfig.soldier);
        figures.addTable(g_CSVConfig.spell);
        figures.addTable(g_CSVConfig.hero);
        figures.addTable(g_CSVConfig.heroSkill);
        figures.addTable(g_CSVConfig.hero_command);
        return static_cast<std::uint32_t>(figures.hash.value() % smallerThanADate);
    }();
    return rules;
}
