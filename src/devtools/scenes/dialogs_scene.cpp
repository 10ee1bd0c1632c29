/*
 * Shows dialogs, tips, a popup menu, a number picker, a strip of cards and a running log on one
 * panel. The constructor loads the panel from its layout, and each group then finds its widgets
 * there by name, so the names in the code and in the layout must agree. Dialogs and tips are those
 * of the Game object, while the menu, picker, strip and log are made here. The button for the
 * pieces leaves for another developer scene.
 */
#include "devtools/scenes/test_scene.h"
#include "engine/layout/bind.h"
#include "engine/node/sprite.h"
#include "engine/node/stage.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "game.h"
#include "game_manager.h"
#include "ui/common/dialogs.h"
#include "ui/common/pieces/number_picker.h"
#include "ui/common/pieces/popup_menu.h"
#include "ui/common/strips.h"
#include "ui/common/tips.h"

namespace {

constexpr std::string_view file = "res/ui/newui/demo_dialogs.json";
constexpr Color meadow{92, 128, 62};

class DialogsDemo : public Node {
public:
    explicit DialogsDemo(Game& game)
        : game_(game), ui_(game.host.ui), panel_(add(ui_.load(file))), bind_(ui_, panel_, file) {
        setAnchor({});
        setSize(designSize);
        // The initialiser list has already added the panel, so the ground needs depth -1 to lie
        // behind it.
        auto& ground = add(std::make_shared<ColorBox>(designSize, meadow), -1);
        ground.setAnchor({});
        wireDialogs();
        wireTips();
        addNumbers();
        addStrip();
        addLog();
    }

private:
    void on(std::string_view button, std::function<void()> tap) {
        Button& found = bind_(button);
        found.onTap = std::move(tap);
    }

    void wireDialogs() {
        // The callbacks below outlive this method. They may capture by reference only because
        // dialogs is itself a reference, so they refer to the game's object; a plain local value
        // captured this way would be gone by the first tap.
        Dialogs& dialogs = *game_.dialogs;
        on("btn_box", [&] { dialogs.showMBox(popupText::hint, popupText::noArmy); });
        on("btn_question", [&] {
            dialogs.showPopup({popupText::heroGrowthTitle, popupText::aptitudeSplitPending, "确定关闭", "再看看"});
        });
        on("btn_offer", [&] {
            dialogs.showShoppingDialogue(
                {.title = "资源不足", .text = "确定购买125000黑铁吗?", .kind = 1, .amount = 125000}, {});
        });
        on("btn_word", [&] {
            dialogs.showShoppingDialogue(
                {.title = "宝箱", .text = "今天的宝箱还没有打开，要现在打开吗？", .caption = "免费"}, {});
        });
        on("btn_error", [&] { dialogs.jq_logout([] {}); });
        on("btn_pieces", [this] { game_.Manager->runScene(developer_scene, testPieces); });
        on("btn_busy", [&] { dialogs.showProgress(panel_); });
    }

    void wireTips() {
        // Goes through five tips with neighbouring numbers, from dropAtTheEdge to dropAtTheEdge +
        // 4, and then starts over.
        on("btn_tip", [this] { game_.tips->showTips(tipText::dropAtTheEdge + tip_++ % 5); });
        on("btn_news", [this] {
            // The ticker is set up on this node only while it isn't shown. Further taps just queue
            // their two messages behind the others.
            if (!game_.tips->ticker.shown()) game_.tips->ticker.sys_msg_init(*this);
            game_.tips->ticker.sys_msg_pushData({.type = 5, .params = {"夜雨声烦", "8"}});
            game_.tips->ticker.sys_msg_pushData(
                {.type = 1, .text = "亲爱的指挥官，今晚22:00至24:00将进行停服维护，请提前安排好您的村庄。"});
        });
        menu_ = std::make_unique<PopupMenu>(ui_, *this, "夜雨声烦",
                                            std::vector<MenuItem>{{"私聊", {}}, {"参观", {}}, {"查看联盟", {}}});
        menu_->enableItem(2, false);
        on("btn_menu", [this] { menu_->showAndPointTo({200, 60}); });
    }

    void addNumbers() {
        Widget& place = bind_("Panel_Number");
        auto& picker = place.add(std::make_shared<JQNumberList>(ui_, 12, place.size()));
        picker.name = "Picker";
        picker.setAnchor({});
        picker.setSelectNum(5);
    }

    void addStrip() {
        Widget& place = bind_("Panel_Strip");
        auto& strip = place.add(std::make_shared<JQTableView>(ui_));
        strip.name = "Strip";
        strip.setAnchor({});
        strip.setPosition({15, 15});
        strip.setSize({place.size().width - 30, 120});
        for (int i = 1; i <= 12; ++i) {
            auto item = std::make_shared<Button>(ui_);
            item->setSize({110, 120});
            item->setBoxes("card");
            item->setTitleStyle(ui_.textStyle("number"));
            item->setTitle(std::to_string(i));
            // The strip's callbacks speak of a card by this number, and removeChildByTag() finds
            // it by the same one.
            item->tag = i;
            strip.appendItem(item);
        }
        strip.touchCallBack = [this](int tag) { game_.tips->showTips(fmt::format("选中了{}", tag)); };
        // The strip owns this callback, so the reference to the strip holds as long as the
        // callback does.
        strip.pulledOut = [this, &strip](int tag, const Touch& touch) {
            game_.tips->showTips(fmt::format("取出了{}", tag));
            // The touch goes over to this node before the card is removed, so that it isn't left
            // with a button that has been taken out of the strip.
            stage()->handOver(touch.id, *this);
            strip.removeChildByTag(tag);
        };
    }

    void addLog() {
        Widget& place = bind_("Panel_Log");
        auto& log = place.add(std::make_shared<JQListView>(ui_));
        log.setAnchor({});
        log.setPosition({16, 16});
        log.setSize({place.size().width - 32, place.size().height - 32});
        // The counter lives inside the callback, hence mutable. It is raised before use, so the
        // first line says x1. The timer belongs to the log, which keeps the captured reference
        // valid while it runs.
        log.every(1, [this, &log, i = 0]() mutable {
            auto line = std::make_shared<Label>(ui_, "ink");
            line->setAnchor({0, 0.5f});
            line->setText(fmt::format("{} 在抽奖中获得: 铁剑x{}", "夜雨声烦", ++i));
            log.appendItem(line);
        });
    }

    Game& game_;
    Ui& ui_;
    // Members are made in the order of declaration: panel_ is loaded through ui_, and bind_
    // searches in panel_. Keep this order.
    Widget& panel_;
    const Bind bind_;
    std::unique_ptr<PopupMenu> menu_;
    int tip_ = 0;
};

}  // namespace

std::unique_ptr<SceneView> testDialogs(Game& game) { return std::make_unique<NodeScene<DialogsDemo>>(game); }
