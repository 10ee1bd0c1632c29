#pragma once

#include <string>
#include <vector>

#include "ui/login/notice.h"

struct NewsSection {
    std::string title, body;
    int titleSize = 18;
};

// The notice as a list: each titled line with what stands below it. The notice's own headline and titles without a text
// are left out.
std::vector<NewsSection> newsSections(const NoticeContent& notice);
