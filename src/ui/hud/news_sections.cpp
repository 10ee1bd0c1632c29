/*
 * Folds the flat lines of a notice into titled sections: after the headline, the lines title A,
 * "x", "y", title B give one section A with the body "x\ny", as B has no text.
 */
#include "ui/hud/news_sections.h"

std::vector<NewsSection> newsSections(const NoticeContent& notice) {
    constexpr int title = 1;
    std::vector<NewsSection> sections;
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
