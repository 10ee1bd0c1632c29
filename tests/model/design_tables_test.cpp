#include "config/csv_export.h"
#include "config/csv_rows.h"

#include <gmock/gmock.h>

using namespace testing;

namespace {

struct SampleRow {
    int id = 0;
    std::string name;
    std::vector<int> list;
    std::vector<std::array<int, 2>> pairs;

    void read(auto& column) { column("id", id)("name", name)("list", list)("pairs", pairs); }
};

const std::string head = "id,name,list,pairs\nnumber,string,number,dyadic\n";

struct Table {
    explicit Table(const std::string& text) : file("t.csv", text), rows(readRows<SampleRow>(file)) {}
    CsvFile file;
    std::vector<SampleRow> rows;
};

}  // namespace

TEST(DesignTable, CellsBecomeNumbersTextsAndLists) {
    const Table table(head + "7,a|\\'b\\'\\nc,10||20,1&2|3&40\n8,x,5,9&9,beyond the columns\n");
    ASSERT_EQ(table.rows.size(), 2u);
    EXPECT_EQ(table.rows[0].name, "a|'b'\nc");
    EXPECT_THAT(table.rows[0].list, ElementsAre(10, 20));
    EXPECT_THAT(table.rows[0].pairs, ElementsAre(ElementsAre(1, 2), ElementsAre(3, 40)));
    EXPECT_THAT(table.rows[1].list, ElementsAre(5));
    EXPECT_THAT(table.file.problems(), IsEmpty());
}

TEST(DesignTable, LineEndsAndBlankLinesDontMatter) {
    for (const std::string end : {"\n", "\r\n", "\r", "\n\n\n", "\r\n\r\n", ",\n", ",,\r\n,,,,\r\n"}) {
        const Table table("\xEF\xBB\xBFid,name,list,pairs" + end + "number,string,number,dyadic" + end + "1,a,1,1&1" +
                          end + "2,b,1,1&1" + end);
        ASSERT_EQ(table.rows.size(), 2u);
        EXPECT_EQ(table.rows[1].name, "b");
    }
}

TEST(DesignTable, MayComeInTheCodePageOfItsAuthors) {
    const Table table(head + "1,\xBA\xDA\xCC\xFA,1,1&1\n");
    ASSERT_EQ(table.rows.size(), 1u);
    EXPECT_EQ(table.rows[0].name, "黑铁");
}

TEST(DesignTable, FaultyRowsAreNamedAndSkipped) {
    const std::pair<const char*, const char*> faults[] = {
        {"7,,5,1&1", "t.csv, line 3: nothing in column name"},
        {"7,a,5", "t.csv, line 3: nothing in column pairs"},
        {"x7,a,5,1&1", "t.csv, line 3: \"x7\" in column id is no number"},
        {"7,a,5|many,1&1", "t.csv, line 3: \"5|many\" in column list is no number"},
        {"7,a,5.5,1&1", "t.csv, line 3: \"5.5\" doesn't fit column list"},
        {"7,a,5,1&1&1", "t.csv, line 3: \"1&1&1\" doesn't fit column pairs"},
    };
    for (const auto& [line, problem] : faults) {
        const Table table(head + line + "\n8,good,1,1&1\n");
        EXPECT_THAT(table.file.problems(), ElementsAre(problem));
        ASSERT_EQ(table.rows.size(), 1u) << line;
        EXPECT_EQ(table.rows[0].name, "good");
    }
}

TEST(DesignTable, ConvertedTextsCannotEndTheirQuotes) {
    Table table(head + "1,it's \\n,1|2,3&4\n2,end\\,1,3&4\n");
    std::string text;
    exportTable("t", table.file, text);
    EXPECT_EQ(text,
              "t={{id=1,name='it\\'s \\n',list={1,2},pairs={{3,4}}},\n"
              "{id=2,name='end\\\\',list=1,pairs={{3,4}}},\n},\n");
}
