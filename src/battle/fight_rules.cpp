#include "battle/fight_rules.h"

#include <string>

#include "battle/state_hash.h"
#include "config/tables.h"

namespace {

// Reads the numbers of a table as columns are read. Names and pictures decide no fight.
class Figures {
public:
    Figures& operator()(const char* /*column*/, const auto& field) {
        add(field);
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
