#include "ui/army/workshop_window.h"

#include <fmt/format.h>

#include "common/gem_price.h"
#include "core/time_text.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/progress_bar.h"
#include "game.h"
#include "player/army/training.h"
#include "player/player.h"
#include "ui/army/unit_sheet.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/remedy.h"

namespace {

std::string lockReason(Missing missing) {
    if (missing.what == Missing::Research) return "需到研究所研究";
    if (missing.what != Missing::Level) return "";
    return fmt::format("要求{}达到{}级", buildingName(missing.kind), missing.amount);
}

}  // namespace

WorkshopWindow::WorkshopWindow(const WindowSetup& setup, Names names) : Window(setup, names.layout), names_(names) {
    bind.button(names.previous).onTap = [this] { turnPage(-1); };
    bind.button(names.next).onTap = [this] { turnPage(1); };
    for (int number = 1; number <= names.cards; ++number)
        bind.below(card(number).name).button("btn_armyinfo").onTap = [this, number] {
            windows.openPage(army_info_ui, {.armyType = card(number).tag});
        };
    follow({Topic::Account, Topic::Army, Topic::Training, Topic::Spells, Topic::Research, Topic::Buildings});
    followSeconds();
}

Widget& WorkshopWindow::card(int number) const { return bind.widget(numbered(names_.card, number)); }

Widget& WorkshopWindow::slot(int number) const { return bind.widget(numbered(names_.slot, number)); }

std::vector<Workshop> WorkshopWindow::standing(Game& game, std::initializer_list<int> buildTypes) {
    std::vector<Workshop> workshops;
    for (const int type : buildTypes)
        if (const BuildRecord* record = game.MyPlayer->buildModel.firstOf(type))
            workshops.push_back({record->serverId});
    return workshops;
}

void WorkshopWindow::turnPage(int step) {
    const BuildRecord* next = player().buildModel.find(neighbourArmyBuild(player(), serverId, step));
    if (!next) return;
    const Page<Workshop>& page = next->bId == SPELL_FACTORY ? spell_factory_ui : barrack_ui;
    windows.replaceTop(page.with({next->serverId}).atOnce());
}

void WorkshopWindow::showCards(const std::vector<Card>& cards) {
    for (int number = 1; number <= names_.cards; ++number) {
        Widget& frame = card(number);
        const Card* shown = number <= std::ssize(cards) ? &cards[number - 1] : nullptr;
        frame.tag = shown ? shown->type : 0;
        frame.setVisible(shown && unitFacts(player().labMgr, shown->type));
        if (frame.visible()) showCard(bind.below(frame.name), *shown);
    }
}

void WorkshopWindow::showCard(const Bind& part, const Card& card) {
    const UnitFacts unit = *unitFacts(player().labMgr, card.type);
    const std::string reason = lockReason(card.missing);
    const bool isActive = unit.level > 0;
    part.widget("Panel_face").setGray(!reason.empty());
    part.image("img_head").setPicture(unit.icon);
    part.label("Label_name").setText(reason.empty() ? unit.name : "");
    part.label("label_num").setText(card.queued);
    part.widget("Image_level").setVisible(isActive);
    part.label("Label_level").setNumber(unit.level);
    part.widget("Panel_require").setVisible(!reason.empty());
    part.label("label_require").setText(reason);

    ImageView& costType = part.image("image_costtype");
    costType.setVisible(isActive);
    costType.setPicture(getResourceIcon(unit.price.type));
    Label& cost = part.label("label_costnum");
    cost.setText(isActive ? std::to_string(unit.price.amount) : "未激活");
    cost.setTextColor(card.missing.what == Missing::Resource ? lackingColor : Color{});
}

void WorkshopWindow::showQueue(const std::vector<Slot>& slots, const std::optional<ProductionStatus>& head) {
    bind.widget("Label_idle").setVisible(slots.empty());
    for (int number = 1; number <= slotsShown; ++number) {
        Widget& frame = slot(number);
        const auto unit =
            number <= std::ssize(slots) ? unitFacts(player().labMgr, slots[number - 1].type) : std::nullopt;
        frame.setVisible(unit.has_value());
        if (!unit) continue;
        frame.tag = unit->type;
        const Bind part = bind.below(frame.name);
        part.image("img_head").setPicture(unit->icon);
        part.label("label_num").setText(slots[number - 1].count);
    }
    showHead(head);
}

void WorkshopWindow::showHead(const std::optional<ProductionStatus>& head) {
    const Bind part = bind.below(slot(1).name);
    part.widget("img_progress").setVisible(head && !head->isCompleted);
    Label& state = part.label("label_state");
    state.setVisible(head.has_value());
    if (!head) return;
    ProgressBar& bar = part("progress_bar");
    bar.setPercent(static_cast<float>(head->progress));
    state.setText(head->isCompleted ? "已暂停" : convertTimeAsDHMS(static_cast<int>(head->remainTime / 1000)));
}

void WorkshopWindow::showFinish(int seconds, bool possible) {
    Button& finish = bind.button("btn_complete");
    finish.setEnabled(possible);
    finish.setGray(!possible);
    bind.label("label_cost").setNumber(countTimeNeedGem(seconds));
    bind.label("label_remain_time").setText(convertTimeAsDHMS(seconds));
}

void WorkshopWindow::offer(const char* title, Missing missing) {
    if (missing.what == Missing::Resource) offerResource(game, title, missing, [] { return Missing{}; });
    if (missing.what == Missing::Unanswered) remedy(game, missing, {});
}
