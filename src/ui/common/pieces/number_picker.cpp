#include "ui/common/pieces/number_picker.h"

#include <algorithm>
#include <cmath>

#include "core/log.h"
#include "engine/layout/ui.h"
#include "engine/widget/label.h"

namespace {

constexpr float jq_numlist_width = 75;
constexpr float smaller = 1 / 1.5f;           // than the one in the middle
constexpr float slowest = 200, brake = 3000;  // a fling loses 50 points a second with each frame, and stops below 200

}  // namespace

JQNumberList::JQNumberList(Ui& ui, int maximum, Size size) : ScrollView(ui), maxNum_(std::max(maximum, 0)) {
    setAcross(true);
    setBox("inset");
    setSize(size);
    Panel& slot = make<Panel>(ui);
    slot.setBox("row_on");
    slot.setSize({jq_numlist_width, size.height - 16});
    slot.setPosition({size.width / 2, size.height / 2});
    content().setDepth(1);  // numbers pass above it
    if (maxNum_ == 0) addCell(0, 0);
    for (int i = 0; i < maxNum_; ++i) addCell(i, i + 1);
    setContentSize({size.width + jq_numlist_width * static_cast<float>(std::max(maxNum_, 1) - 1), size.height});
    touch().enabled = maxNum_ > 1;
}

void JQNumberList::addCell(int index, int number) {
    TextStyle style = ui_.textStyle("number");
    style.size = 45;
    auto& label = content().make<Label>(ui_, style);
    label.setNumber(number);
    label.setPosition({size().width / 2 + jq_numlist_width * static_cast<float>(index), size().height / 2});
    cells_.push_back(&label);
}

void JQNumberList::setSelectNum(int number) {
    if (number > maxNum_) return devLog("The number picker goes up to {}, not {}.", maxNum_, number);
    silent_ = true;
    scrollTo(jq_numlist_width * static_cast<float>(std::max(number, 1) - 1));
    silent_ = false;
}

// Numbers grow on their way to the middle; the one nearest to it is chosen.
void JQNumberList::moved() {
    const float slotsAside = 2 * jq_numlist_width / size().width;  // faded out at the frame
    for (std::size_t i = 0; i < cells_.size(); ++i) {
        const float away = std::abs(scrolled() / jq_numlist_width - static_cast<float>(i));
        cells_[i]->setScale(smaller + (1 - smaller) * std::max(0.0f, 1 - away));
        cells_[i]->setOpacity(std::clamp(1.2f - away * slotsAside, 0.0f, 1.0f));
    }
    const int nearest =
        std::clamp(static_cast<int>(std::lround(scrolled() / jq_numlist_width)) + 1, 1, std::max(maxNum_, 1));
    if (std::exchange(chooseNum_, nearest) == nearest || silent_) return;
    if (const auto call = callBack) call();
}

// The list comes to rest on the next number in the direction of the drag, or on one that is in the middle already.
float JQNumberList::restFrom(float place, float speed) const {
    const float direction = speed != 0 ? speed : place - dragStart();
    const float run = std::max(0.0f, speed * speed - slowest * slowest) / (2 * brake);
    const float cell = (place + std::copysign(run, direction)) / jq_numlist_width;
    const float next = direction > 0 ? std::ceil(cell - 0.01f) : std::floor(cell + 0.01f);
    return std::clamp(next * jq_numlist_width, 0.0f, furthest());
}

float JQNumberList::restSeconds(float distance) const { return 0.2f + std::abs(distance) / 1500; }

float JQNumberList::notch() const { return jq_numlist_width; }
