#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/geometry.h"

// The server's notice, line by line. The news list of the settings shows it again.
struct NoticeLine {
    std::string text;
    Color color{255, 255, 255};
    int size = 18;
    int align = 0;                 // 0 left, 1 centre, 2 right
    float blankf = 0, blankb = 0;  // space before and after
    int type = 0;                  // 1 begins a titled entry
};
using NoticeContent = std::vector<NoticeLine>;

NoticeContent readNotice(std::string_view json);  // empty for a text that is no notice

struct NewsSection {
    std::string title, body;
    int titleSize = 18;
};

// The notice as a list: each titled line with what stands below it. The notice's own headline and titles without a text
// are left out.
std::vector<NewsSection> newsSections(const NoticeContent& notice);
