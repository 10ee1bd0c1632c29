#include <fmt/format.h>

#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "player/army/army_requests.h"
#include "player/player.h"
#include "ui/army/workshop_window.h"
#include "ui/common/pieces/unit_cells.h"
#include "ui/common/remedy.h"
#include "ui/common/window_registry.h"

namespace {

constexpr int cardsShown = 5, readyCells = 8;

// Brews spells, one a tap, and shows those that are ready.
class QoRSpellFactoryUI : public WorkshopWindow {
public:
    explicit QoRSpellFactoryUI(const WindowSetup& setup);
    void opened(const Workshop& workshop) { serverId = workshop.serverId; }
    static std::vector<Workshop> examples(Game& game) { return standing(game, {SPELL_FACTORY}); }

private:
    void refresh() override;
    void setCreateSpellTroop();
    void setCreatingSpellTroop();
    void setCreatedSpellTroop();
};

QoRSpellFactoryUI::QoRSpellFactoryUI(const WindowSetup& setup)
    : WorkshopWindow(setup, {"res/ui/newui/spellfactory.json", "Button_forward", "Button_next",
                             "Button_unprotectedspell", "btn_spell", cardsShown}) {
    closeWith({"Button_close", "Panel_close"});
    for (int number = 1; number <= cardsShown; ++number)
        card(number).onTap = [this, number] { offer("生产法术", addCreateSpell(player(), card(number).tag)); };
    for (int number = 1; number <= slotsShown; ++number)
        slot(number).onTap = [this, number] { offer("生产法术", removeCreateSpell(player(), slot(number).tag)); };
    bind.button("btn_complete").onTap = [this] { remedy(game, quickCompletedSpells(player()), {}); };
}

void QoRSpellFactoryUI::refresh() {
    setCreateSpellTroop();
    setCreatingSpellTroop();
    setCreatedSpellTroop();
    const int held = getCurCapacity(player().spellFactory), room = getTotalCapacity(player());
    bind.label("Label_factorytitle").setText(fmt::format("巫术小屋({}/{})", held, room));
    bind.label("Label_idle").setText(held < room ? "点一下法术，开始调制" : "法术已满，在战斗中用掉后才能继续调制");
}

void QoRSpellFactoryUI::setCreateSpellTroop() {
    std::vector<Card> cards;
    for (int type = firstSpell; type < firstSpell + cardsShown; ++type) {
        const int count = player().spellFactory.spellCreatingList.numOf(type);
        cards.push_back({type, canCreateSpell(player(), type, 1), count ? std::to_string(count) : ""});
    }
    showCards(cards);
}

void QoRSpellFactoryUI::setCreatingSpellTroop() {
    std::vector<Slot> slots;
    for (const auto& entry : player().spellFactory.spellCreatingList.entries)
        slots.push_back({entry.type, std::to_string(entry.num)});
    const auto head = getCurCreatingSpell(player());
    showQueue(slots, head);
    bind.widget("panel_quick_complete").setVisible(head.has_value());
    showFinish(getRemainTime(player()), true);
}

void QoRSpellFactoryUI::setCreatedSpellTroop() {
    const Troops& ready = player().spellFactory.spellCompletedList;
    int total = 0;
    for (int number = 1; number <= readyCells; ++number) {
        const p_troop_info spell = number <= std::ssize(ready) ? ready[number - 1] : p_troop_info{};
        showTroop(bind(numbered("Panel_readyspell", number)),
                  {.type = spell.type, .level = spell.level, .count = spell.num});
        total += spell.num;
    }
    bind.label("Label_readyspellnum").setText(fmt::format("准备好的法术: {}/{}", total, getTotalCapacity(player())));
}

}  // namespace

void registerSpellFactoryWindow(WindowRegistry& windows) { windows.add<QoRSpellFactoryUI>(spell_factory_ui); }
