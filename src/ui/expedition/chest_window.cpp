#include <fmt/format.h>

#include "config/design_config.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "game.h"
#include "hero/items.h"
#include "item/award_cell.h"
#include "item/gained_items.h"
#include "net/requests.h"
#include "player/expedition/expedition_awards.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "player/reward/arrivals.h"
#include "sound/sound_manager.h"
#include "ui/common/window_registry.h"
#include "ui/expedition/pages.h"
#include "ui/reward/claims.h"

namespace {

constexpr int slots = 5, firstSlotPanel = 5, firstSlotLabel = 10;
constexpr double chestOpensIn = 0.8;  // seconds; its contents are shown after that

// What a chapter's chest holds; with all stars of the chapter the player takes it here.
class DungeonSectionAwardUI : public Window {
public:
    explicit DungeonSectionAwardUI(const WindowSetup& setup);
    void opened(const ChestPage& page);
    static std::vector<ChestPage> examples(Game&) { return {{1}, {16}}; }

private:
    void refresh() override;
    void showSlots();
    void getAward();
    void celebrate(int chapterId, const std::vector<p_goods>& contents);

    int sectionid = 0;
    int openings_ = 0;                              // tells the preview of this opening from earlier ones
    std::optional<std::vector<p_goods>> item_list;  // none until the preview has come
    Button& take_ = bind("Button_take_award");
};

DungeonSectionAwardUI::DungeonSectionAwardUI(const WindowSetup& setup)
    : Window(setup, "res/ui/newui/chapter_award.json") {
    closeWith({"Button_close"});
    take_.onTap = [this] {
        if (item_list) claimGoods(game, *item_list, whileAlive(life, [this] { getAward(); }));
    };
    follow({Topic::Expeditions});
}

void DungeonSectionAwardUI::opened(const ChestPage& page) {
    sectionid = page.chapterId;
    item_list.reset();
    player()
        .requests.request(c2s_dungeon_section_reward_view{sectionid})
        .then(life, [this, opening = ++openings_](const s2c_dungeon_section_reward_view& preview) {
            if (opening != openings_) return;
            item_list = contentsOf(preview.result);
            markStale();
        });
}

void DungeonSectionAwardUI::refresh() {
    const ExpeditionRules rules = expeditions(player());
    const bool isTaken = rules.isSectionAwardTaken(sectionid);
    const bool mayTake = item_list && rules.canTakenSectionAward(sectionid) &&
                         !player().requests.mustWait(c2s_dungeon_section_reward{sectionid});
    take_.setEnabled(mayTake);
    take_.setGray(!mayTake);
    take_.setTitle(isTaken ? "已领取" : "领取");
    bind.image("Image_chest")
        .setPicture(isTaken ? g_DesignConfig.expedition_chest_open : g_DesignConfig.expedition_chest_close);
    const ExpeditionPageRow* page = pageOfChest(sectionid);
    const auto [gathered, total] = page ? rules.starsOf(*page) : ExpeditionRules::ChapterStars{};
    bind.label("Label_stars").setText(fmt::format("{}/{}", gathered, total));
    if (isTaken)
        bind.label("Label_state").setText("这个宝箱已经打开过了");
    else if (gathered < total)
        bind.label("Label_state").setText(fmt::format("本章再得{}颗星就能打开宝箱", total - gathered));
    else
        bind.label("Label_state").setText("本章全部三星，可以打开宝箱了！");
    showSlots();
}

void DungeonSectionAwardUI::showSlots() {
    for (int i = 0; i < slots; ++i) {
        const p_goods* goods =
            item_list && i < std::ssize(*item_list) ? &(*item_list)[static_cast<std::size_t>(i)] : nullptr;
        Widget& slot = bind(numbered("Panel_", firstSlotPanel + i));
        slot.setVisible(goods && GetItem(goods->type_id));
        if (!slot.visible()) continue;
        setItemInfo(game, bind.below(slot.name).widget("Button_item"), goods->type_id, 1);
        bind.label(numbered("Label_", firstSlotLabel + i)).setNumber(goods->num);
    }
}

void DungeonSectionAwardUI::getAward() {
    if (!item_list) return;
    player()
        .requests.request(c2s_dungeon_section_reward{sectionid})
        .holds(busy())
        .then(life,
              [this, contents = *item_list](const auto& reply) {
                  celebrate(reply.section, takeIn(roomWhenAsked(player()), contents).came);
              })
        .finally(life, [this] { markStale(); });
    markStale();
}

// The window makes way for the chest that opens on the map.
void DungeonSectionAwardUI::celebrate(int chapterId, const std::vector<p_goods>& contents) {
    if (!chapterId) return;
    if (chapterId == sectionid) leave();
    game.sounds->PlayEffect_UI(EnumSoundEffectUI::reward);
    root().after(chestOpensIn, [this, contents] { game.gain_item_ui->openWindow(contents); });
}

}  // namespace

void registerChestWindow(WindowRegistry& windows) { windows.add<DungeonSectionAwardUI>(dungeon_section_award_ui); }
