/*
 * Turns pairs of numbers into texts and percentages, and lays them on a fixed row of slots that is
 * bound once from the layout. `shareBar` and `growthBar` make the figures; `show` fills one slot
 * for each, hides the rest and shifts the panel.
 */
#include "ui/common/pieces/figure_bars.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/progress_bar.h"

double percentOf(long long part, long long whole) {
    return whole > 0 ? 100.0 * static_cast<double>(part) / static_cast<double>(whole) : 0;
}

FigureBar shareBar(std::string_view label, long long held, long long limit, std::string icon) {
    return {fmt::format("{}{}/{}", label, held, limit), percentOf(held, limit), {}, std::move(icon)};
}

// The text gives the gain, while both bars are measured against `top`: now 20, next 25 and top 50
// give "20+5", with bars at 40 and 50 per cent.
FigureBar growthBar(std::string_view label, long long now, long long next, long long top, std::string icon) {
    return {fmt::format("{}{}+{}", label, now, next - now), percentOf(now, top), percentOf(next, top), std::move(icon)};
}

FigureBars::FigureBars(const Bind& bind, std::string_view panel, int count)
    : panel_(bind(panel)), top_(panel_.position()) {
    for (int i = 1; i <= count; ++i) {
        const auto named = [&](const char* pattern) { return fmt::format(fmt::runtime(pattern), i); };
        slots_.push_back({bind(named("Image_info{}")), bind(named("logo{}")), bind(named("ProgressBar_{}")),
                          bind(named("ProgressBar_{}up")), bind(named("Label_value{}"))});
    }
}

void FigureBars::show(const std::vector<FigureBar>& figures) {
    // The share of slots left empty: 3 figures in 5 slots give 0.4, so the panel moves down by a
    // fifth of its height. Figures beyond the last slot aren't shown, and the share stays at 0.
    const float free = 1 - std::min(1.0f, static_cast<float>(figures.size()) / static_cast<float>(slots_.size()));
    // Reckoned from the place in the layout, so repeated calls don't add up.
    panel_.setPosition(top_ - Vec2{0, panel_.size().height * free / 2});
    for (std::size_t i = 0; i < slots_.size(); ++i) {
        const Slot& slot = slots_[i];
        slot.frame.setVisible(i < figures.size());
        if (i >= figures.size()) continue;
        const FigureBar& figure = figures[i];
        slot.icon.setPicture(figure.icon);
        slot.text.setText(figure.desc);
        slot.now.setPercent(static_cast<float>(figure.progress));
        slot.next.setVisible(figure.nextProgress.has_value());
        slot.next.setPercent(static_cast<float>(figure.nextProgress.value_or(0)));
    }
}
