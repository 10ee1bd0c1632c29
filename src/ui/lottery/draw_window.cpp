/*
 * Offers one gem chest or ten, or lays out an exhibition of goods in place of the offers. A tap on
 * a buy button calls drawChests; the result comes back as a ChestsOpened event, which opens the
 * chest window. refresh reads the wait for a free chest and the count of draws from the player and
 * keeps no copy of them.
 */
#include <fmt/format.h>

#include "config/tables.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "item/item_icon.h"
#include "player/player.h"
#include "player/reward/lottery.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/window_registry.h"
#include "ui/lottery/pages.h"

namespace {

constexpr int exhibitionPlaces = 18;

// Heroes and items have separate tables. A hero missing from the table gives an empty name, as an
// unused place does.
std::string iconOf(const p_lottery_good& good) {
    if (good.type != heroGood) return getItemIcon(good.type_id);
    const HeroRow* hero = g_CSVHashConfig.hero.find(good.type_id);
    return hero ? hero->icon : "";
}

// One chest or ten, and how long it is until a free one and a rare one.
class VynLotteryUI : public Window {
public:
    explicit VynLotteryUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/shop_luck.json") {
        closeWith({"btn_close", "Panel_close"});
        btnBuy1.onTap = [this] { drawChests(player(), Chests::One); };
        btnBuy10.onTap = [this] { drawChests(player(), Chests::Ten); };
        hear<ChestsOpened>([this](const ChestsOpened& opened) {
            // The event may come after the window has been closed; the chest must not open then.
            if (isOpen()) windows.openPage(lottery_show_one_ui, opened.reply);
        });
        follow({Topic::Lottery, Topic::Account});
        // The countdown changes without any news from the topics, so the window follows the
        // seconds as well.
        followSeconds();
        // An empty list brings the offers back.
        exhibition_.onTap = [this] { startExhibition({}); };
    }
    static std::vector<LotteryPage> examples(Game&) { return {{}, {{{1, 4014, 1, 4}, {heroGood, 50, 1, 1}}}}; }
    void opened(const LotteryPage& page) { startExhibition(page.exhibition); }

private:
    void startExhibition(const std::vector<p_lottery_good>& goods) {
        exhibition_.setVisible(!goods.empty());
        bind.widget("Panel_Offers").setVisible(goods.empty());
        // Goes through all places, not just the goods, so that pictures of an earlier exhibition
        // are cleared. Places count from 1 and goods from 0: two goods fill places 1 and 2, and a
        // nineteenth would not be shown.
        for (int place = 1; place <= exhibitionPlaces; ++place)
            bind.image(numbered("Image_Good", place))
                .setPicture(place <= std::ssize(goods) ? iconOf(goods[place - 1]) : "");
    }
    void refresh() override {
        const int wait = lotteryCDTime(player());
        bind.label("Label_CDTime").setVisible(wait > 0);
        // The wait is in seconds and its parts are not padded: 3725 reads 1:2:5.
        bind.label("Label_CDTime").setText(fmt::format("{}:{}:{}后免费", wait / 3600, wait / 60 % 60, wait % 60));
        bind.label("Label_Free").setVisible(wait == 0);
        btnBuy1.setTitle(wait > 0 ? "购买一个" : "免费");
        showOffer(btnBuy1, "Label_Cost1", Chests::One);
        bind.widget("Label_Cost1").setVisible(wait > 0);
        showOffer(btnBuy10, "Label_Cost10", Chests::Ten);

        // If drawsToRare were 10, a count of 23 would give 3 and the label would say 7 to go. At 0
        // or a full multiple the counter gives way to Label_2.
        const int sinceRare = player().of<Lottery>().lotteryCount % drawsToRare;
        bind.widget("Panel_Counter").setVisible(sinceRare != 0);
        bind.label("Label_28").setText(fmt::format("{}次", drawsToRare - sinceRare));
        bind.widget("Label_2").setVisible(sinceRare == 0);
    }
    void showOffer(Button& button, std::string_view price, Chests chests) {
        // Despite its name, canDraw tests true when the draw is not possible, hence the negation.
        const bool possible = !canDraw(player(), chests);
        button.setEnabled(possible);
        button.setGray(!possible);
        showPrice(bind(price), {GEM, chestPrice(chests)}, player());
    }

    Widget& exhibition_ = bind("Panel_Exhibition");
    Button &btnBuy1 = bind("Button_Buy1"), &btnBuy10 = bind("Button_Buy10");
};

}  // namespace

void registerDrawWindow(WindowRegistry& windows) { windows.add<VynLotteryUI>(lottery_ui); }
