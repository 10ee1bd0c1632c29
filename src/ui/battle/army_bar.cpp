#include "ui/battle/army_bar.h"

#include <algorithm>

#include "engine/layout/bind.h"
#include "engine/node/action.h"
#include "engine/widget/list_view.h"
#include "engine/widget/progress_bar.h"
#include "guideline/guide_line.h"
#include "player/battle_record.h"

namespace {

constexpr std::string_view cellLayouts = "of an army cell";
constexpr float restingScale = 0.86f;  // the chosen cell stands out

}  // namespace

ArmyBar::ArmyBar(Ui& ui, ListView& list, const BattleRecord& attacker, int clanFlag) : ui_(ui), list_(list) {
    for (const auto& [id, hero] : attacker.heroes) {
        add(tagOfHero(id), getHeroItemUI(ui, hero));
        addSkillMarker(cells_.at(tagOfHero(id)));
    }
    for (const Troops* group : {&attacker.troops, &attacker.spells})
        for (const p_troop_info& kind : *group)
            if (kind.num > 0) add(kind.type, getSoldierItemUI(ui, kind));
    if (!attacker.clanTroops.empty()) add(clanTroopsTag, getClanTroopItemUI(ui, clanFlag));
}

// Each cell has a row of its own around it, so that it may grow without moving the others.
void ArmyBar::add(ArmyTag tag, std::shared_ptr<Widget> cell) {
    auto row = std::make_shared<Widget>();
    row->name = isHeroTag(tag) ? numbered("Hero_", static_cast<int>(tags_.size()) + 1)
                               : numbered("Army_", static_cast<int>(tag));
    row->setSize({cell->size().width + 6, list_.size().height});
    row->onTap = [this, tag] {
        if (ui_.clicked) ui_.clicked();
        tapped(tag);
    };
    cell->setAnchor({0.5f, 0.5f});
    cell->setPosition({row->size().width / 2, row->size().height / 2});
    cell->setScale(restingScale);
    cells_[tag].root = &row->add(std::move(cell));
    tags_.push_back(tag);
    list_.append(std::move(row));
}

void ArmyBar::addSkillMarker(Cell& cell) {
    Widget& marker = cell.root->add(ui_.load("res/ui/newui/scene_tagitem4.json"));
    marker.name = "Panel_SkillReady";
    marker.setAnchor({0.5f, 0.5f});
    marker.setPosition({cell.root->size().width / 2, 42});
    marker.run(repeatForever(sequence({scaleTo(0.35f, 1.08f), scaleTo(0.35f, 0.96f)})));
    cell.skillMarker = &marker;
}

void ArmyBar::show(ArmyTag tag, const CellState& state, bool chosen) {
    Cell& cell = cells_.at(tag);
    if (cell.shown != state) showState(tag, cell, state);
    if (cell.chosen != chosen) showChosen(cell, chosen);
}

void ArmyBar::showState(ArmyTag tag, Cell& cell, const CellState& state) {
    cell.shown = state;
    const Bind bind(ui_, *cell.root, cellLayouts);
    bind.widget("Panel_armycell").setGray(!state.mayChoose());
    if (isHeroTag(tag)) {
        ProgressBar& life = bind("PBar_Life");
        life.setVisible(state.onField);
        life.setPercent(static_cast<float>(state.lifePercent));
        bind.widget("Panel_Warning").setVisible(state.noRoom);
        cell.skillMarker->setVisible(state.skillIsReady);
    } else if (tag != clanTroopsTag) {
        showCount(*cell.root, state.left);
    }
}

void ArmyBar::showChosen(Cell& cell, bool chosen) {
    cell.chosen = chosen;
    Bind(ui_, *cell.root, cellLayouts).widget("Image_137").setVisible(chosen);
    cell.root->run(scaleTo(0.15f, chosen ? 1 : restingScale).eased(Ease::BackOut), "choice");
}

void ArmyBar::uiTX(ArmyTag tag) {
    Widget& caution = Bind(ui_, *cells_.at(tag).root, cellLayouts)("Image_Caution");
    caution.run(sequence({::show(), delay(0.1f), hide()}), "flash");
}

Target ArmyBar::targetOf(ArmyTag tag) {
    return ::targetOf(list_, static_cast<std::size_t>(std::ranges::find(tags_, tag) - tags_.begin()));
}

void ArmyBar::nameForGuide(GuideLine& guide) {
    int heroes = 0, troops = 0;
    for (const ArmyTag tag : tags_) {
        if (isHeroTag(tag)) guide.setKeyNode(numbered("HeroHead", ++heroes), targetOf(tag));
        if (isTroopTag(tag)) guide.setKeyNode(numbered("Soldier", ++troops), targetOf(tag));
    }
}
