/*
 * Puts the small pieces that windows are built from on one board: unit cells, prices, marks, a
 * countdown, awards and a menu. PiecesDemo has a window registry of its own, in which it registers
 * the board, a troop picker, a letter and the clan pages before it opens the board. The board's
 * buttons then open the others through the same page constants under which they were registered.
 * Nothing is sent from here: the picker counts in its own fields and the letter shows its text as
 * a tip.
 */
#include <map>

#include "devtools/scenes/test_scene.h"
#include "engine/node/stage.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "game.h"
#include "item/award_cell.h"
#include "item/gained_items.h"
#include "player/player.h"
#include "ui/clan/pages.h"
#include "ui/common/pieces/countdown.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/one_by_one.h"
#include "ui/common/pieces/popup_menu.h"
#include "ui/common/pieces/tab_group.h"
#include "ui/common/pieces/text_popup.h"
#include "ui/common/pieces/troop_picker.h"
#include "ui/common/pieces/unit_cells.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"

namespace {

constexpr Page<> board_ui{"demo_board_ui"};
constexpr Page<> picker_ui{"demo_picker_ui", Lies::Above}, letter_ui{"demo_letter_ui", Lies::Above};

constexpr TroopLook troops[] = {{1, 3, 120}, {9, 1, 2}, {103, 5}, {5001, 2, 1}, {4, 0, 0, true}, {}};
constexpr Award awards[] = {{1, 125000}, {4011, 1}, {4012, 2}, {4013, 1}, {4, 50}, {51, 1, true}};

// The overrides heading() and choice() tell what to show, and pick() changes the counts that both
// of them read.
class DemoPicker : public TroopPicker {
public:
    explicit DemoPicker(const WindowSetup& setup) : TroopPicker(setup) {}

private:
    static constexpr int limit = 5;

    Heading heading() const override { return {"增援", "已增援", total_, limit, "点击士兵，每次送出一个"}; }
    Choice choice(int type) const override {
        // Types below 6 start with a stock of 12, others with none. After three of type 2, given
        // is 3 and left is 9, and the type stays enabled until five troops of whatever type have
        // gone. The lookup uses at() because operator[] could add an entry and is not allowed in a
        // const method.
        const int given = given_.contains(type) ? given_.at(type) : 0, left = (type < 6 ? 12 : 0) - given;
        return {.level = type < 9 ? 2 : 0, .left = left, .given = given, .enabled = left > 0 && total_ < limit};
    }
    // Checks neither stock nor limit itself, but relies on choice() to tell which types are
    // enabled.
    void pick(int type) override {
        ++given_[type];
        ++total_;
    }

    std::map<int, int> given_;
    int total_ = 0;
};

class DemoLetter : public TextPopup {
public:
    explicit DemoLetter(const WindowSetup& setup) : TextPopup(setup, "联盟邮件", "你好!") {}

private:
    bool send(const std::string& text) override {
        game.tips->showTips(0, text);
        return true;
    }
};

class DemoBoard : public Window {
public:
    explicit DemoBoard(const WindowSetup& setup) : Window(setup, "res/ui/newui/demo_pieces.json") {
        showUnits();
        showMarks();
        revealAwards();
        wireButtons();
    }

private:
    void showUnits() {
        int number = 0;
        // The place in the list decides the cell: the first look goes to troop_1. One more entry
        // in troops therefore needs one more widget in the layout.
        for (const TroopLook& troop : troops) showTroop(bind(numbered("troop_", ++number)), troop);
        showHero(bind("hero_1"), {.type = 50, .color = 4, .level = 45, .stars = 7, .chosen = true});
        showHero(bind("hero_2"), {.type = 51, .color = 3, .level = 8, .stars = 2, .state = "驻守中"});
        showHero(bind("hero_3"), {.type = 52, .color = 5, .level = 1, .news = 3});
        showHero(bind("hero_4"), {.type = 53, .state = "未激活"});
    }

    void showMarks() {
        tabs_.setNews(1, 12);
        showPrice(bind("price_1"), {GOLD, 100}, player());
        showPrice(bind("price_2"), {GEM, 99999}, player());
        showClanFlag(bind("clan"), 3, "天下第一联盟");
        showLeague(bind("league"), 1500);
        showStars(bind("stars_1"), 2);
        showStars(bind("stars_2"), 4);
        // The end is fixed once, 200 ahead of the present server tick. Each query subtracts the
        // tick of that moment, so the label follows the server's time and not a counter of its
        // own.
        const std::int64_t end = player().serverTick + 200;
        countDown(bind("Label_Time"), {.secondsLeft = [this, end] { return end - player().serverTick; }});
    }

    void revealAwards() {
        // Awards count from 0 and widgets from 1, so index 0 fills award_1. The callback captures
        // nothing but the window, as it may still be called after this method has returned.
        const auto reveal = [this](std::size_t index) {
            Widget& cell = bind(numbered("award_", static_cast<int>(index) + 1));
            setInfo(game, cell, awards[index], AWARD_ITEM_COLOR_LEVEL::GREEN);
            stampIn(cell);
        };
        revealOneByOne(root(), {.count = std::size(awards), .reveal = reveal});
    }

    void wireButtons() {
        bind.button("btn_picker").onTap = [this] { windows.openPage(picker_ui); };
        bind.button("btn_letter").onTap = [this] { windows.openPage(letter_ui); };
        bind.button("btn_war").onTap = [this] { windows.openPage(warPages(1, true)); };
        bind.button("btn_gain").onTap = [this] { game.gain_item_ui->openWindow({{4013, 1}, {1, 5000}}); };
        // This local name hides the method player() and means the button, whose middle is where
        // the menu opens.
        Button& player = bind("btn_player");
        player.onTap = [this, &player] {
            menu_.open("夜雨声烦", {{"参观"}, {.text = "私聊", .enabled = false}, {.text = "踢出联盟", .danger = true}},
                       player.worldBox().centre());
        };
    }

    // Both members are ready before the constructor's body runs, which showMarks() needs for its
    // news on a tab. They can use bind and root() because the Window base is made before them.
    TabGroup tabs_{{{bind("tab_1")}, {bind("tab_2")}, {bind("tab_3")}}};
    PopupMenu menu_{ui(), root()};
};

class PiecesDemo : public Node {
public:
    explicit PiecesDemo(Game& game) : windows_(game, makeLayer()) {
        setAnchor({});
        setSize(designSize);
        // The registry goes on holding the layer; shared_from_this() makes this node a second
        // owner, so that the layer hangs in the scene's tree.
        addChild(windows_.layer().shared_from_this());
        windows_.add<DemoBoard>(board_ui);
        windows_.add<DemoPicker>(picker_ui);
        windows_.add<DemoLetter>(letter_ui);
        registerClanFramework(windows_);
        // Comes last, since the board has to be registered before it can be opened.
        windows_.openPage(board_ui);
    }

private:
    WindowRegistry windows_;
};

}  // namespace

std::unique_ptr<SceneView> testPieces(Game& game) { return std::make_unique<NodeScene<PiecesDemo>>(game); }
