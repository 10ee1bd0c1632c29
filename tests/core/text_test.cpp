#include "core/text.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/time_text.h"

using testing::ElementsAre;

TEST(Text, ComesOutAsUtf8WhateverItsCodePage) {
    for (const auto& [bytes, text] :
         std::vector<std::pair<std::string, std::string>>{{"村庄 1", "村庄 1"},
                                                          {"\xEF\xBB\xBFid,Name", "id,Name"},
                                                          {"\xB4\xE5\xD7\xAF 1", "村庄 1"},  // GB18030
                                                          {"\x95\x32\x82\x36", "𠀀"},  // four bytes in both encodings
                                                          {"\xB4\xE5\xFF|\xD7\xAF\xD7", "村?|庄?"},
                                                          {"", ""}})
        EXPECT_EQ(toUtf8(bytes), text);
}

TEST(Text, RefusesWhatIsNoUtf8) {
    for (const std::string_view broken :
         {"\xC0\xAF", "\xE0\x80\x80", "\xED\xA0\x80", "\xF4\x90\x80\x80", "\xE6\x9D", "\x80"})
        EXPECT_FALSE(isUtf8(broken));
    EXPECT_TRUE(isUtf8("a é 村 𠀀"));
    EXPECT_THAT(characters("a村\xFF"), ElementsAre("a", "村", "\xFF"));
}

TEST(Text, WidthCountsHanCharactersTwice) {
    for (auto [text, width] :
         std::vector<std::pair<std::string, int>>{{"", 0}, {"abc", 3}, {"村庄a", 5}, {"𠀀", 2}, {"a\xE6", 3}})
        EXPECT_EQ(utf8_strlen(text), width) << text;
}

TEST(Text, SplitsWithAndWithoutEmptyPieces) {
    EXPECT_THAT(split("a,,b,", ","), ElementsAre("a", "b"));
    EXPECT_THAT(split("\r\none\r\ntwo", "\n\r"), ElementsAre("one", "two"));
    EXPECT_THAT(split("", ","), ElementsAre());
    EXPECT_THAT(getStrTableByString("1,,2", ','), ElementsAre("1", "", "2"));
    EXPECT_THAT(getStrTableByString("", ','), ElementsAre(""));
    EXPECT_EQ(trimmed(" \t村 庄\r\n"), "村 庄");
}

TEST(Text, FillerKnowsOnlyItsOwnPlaceholders) {
    EXPECT_EQ(fillText("%s升到%d级，成功率：%d%%", "城墙%d", 3, 12.9), "城墙%d升到3级，成功率：12%");
    EXPECT_EQ(fillText("%n%x {} 5%", 1), "%n%x {} 5%");
    EXPECT_EQ(fillText("%s和%s", "一个"), "一个和%s");
}

TEST(TimeText, NamesTheUnitsThatCount) {
    struct Case {
        double seconds;
        const char *all, *largest;
    };
    for (const auto& [seconds, all, largest] : std::initializer_list<Case>{{-1, "", "无"},
                                                                           {0, "无", "0秒"},
                                                                           {59.9, "59秒", "59秒"},
                                                                           {61, "1分钟1秒", "1分1秒"},
                                                                           {3600, "1小时", "1小时0分"},
                                                                           {90061, "1天1小时1分钟1秒", "1天1小时"}}) {
        EXPECT_EQ(convertTimeAsDHMS(seconds), all) << seconds;
        EXPECT_EQ(getFormatTimeStrBySec(seconds), largest) << seconds;
    }
    EXPECT_EQ(getSecByDHMS(1, 1, 1, 1), 90061);
}

TEST(TimeText, TellsHowLongAgo) {
    for (auto [ago, text] : std::vector<std::pair<int, std::string>>{
             {-5, "刚刚"}, {59, "刚刚"}, {60, "1分钟之前"}, {3600, "1小时0分钟之前"}, {90000, "1天1小时0分钟之前"}})
        EXPECT_EQ(getTimeElapsedString(1'750'000'000, 1'750'000'000 - ago), text);
}
