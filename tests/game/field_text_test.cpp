#include "devtools/scenes/field_text.h"

#include <gmock/gmock.h>

#include "config/csv_rows.h"
#include "config/tables.h"

using testing::ElementsAre;

namespace {
const std::vector<YardBuilding> field{
    {18, {{12, 36}}}, {28, {{5, 2}}}, {25, {{20, 20}}}, {911, {{4, 4}, 2}}, {901, {{9, 1}}}};
}

TEST(FieldText, NamesStartWavesAndScenery) {
    EXPECT_THAT(fieldLines({}), ElementsAre("兵的位置", "", "[101] = { },", "建筑Id,建筑等级,建筑位置", "[101] = {},"));
    EXPECT_THAT(fieldLines(field), ElementsAre("兵的位置", "[101] = 1412,", "[101] = { {780,99},{45,99}},",
                                               "建筑Id,建筑等级,建筑位置", "[101] = {{911,124},{901,9}},"));
}

TEST(FieldText, IsReadBackAsARowOfTheTable) {
    CsvFile file("card_field.csv",
                 "id,jq_start_pos,jq_card_battle_obs_pos,jq_card_battle_build,jq_card_battle_pos\n"
                 "number,number,number,dyadic,dyadic\n" +
                     fieldRow(field));
    const CardFieldRow row = readRows<CardFieldRow>(file).at(0);
    EXPECT_EQ(row.jq_start_pos, 1412);
    EXPECT_THAT(row.jq_card_battle_obs_pos, testing::UnorderedElementsAre(124, 123, 84, 83, 9));
    EXPECT_THAT(row.jq_card_battle_build, ElementsAre(std::array{911, 124}, std::array{901, 9}));
    EXPECT_THAT(row.jq_card_battle_pos, ElementsAre(std::array{780, 1, 0}, std::array{45, 1, 0}));
}
