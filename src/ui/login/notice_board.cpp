/*
 * Builds the notice board on a parent node and opens or closes it. Update replaces the list's rows
 * with one for each line of the notice. setVisible keeps touches, the back key and the window
 * effect in step, and both the button and the back key close the board through it.
 */
#include "ui/login/notice_board.h"

#include "engine/layout/bind.h"
#include "engine/node/stage.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "ui/common/window_effects.h"

namespace {

constexpr const char* kLayout = "res/ui/update/news.json";

TextStyle styleOf(const NoticeLine& line) {
    TextStyle style;
    style.size = line.size;
    style.color = line.color;
    return style;
}

std::shared_ptr<Widget> makeRow(Ui& ui, const NoticeLine& line, float width) {
    constexpr Align sides[] = {Align::Start, Align::Center, Align::End};
    const auto text = std::make_shared<Label>(ui, styleOf(line));
    text->setRoom({.width = width, .align = sides[line.align]});
    text->setText(line.text);
    text->setAnchor({});
    const auto row = std::make_shared<Widget>();
    // The height is read after the width and the text are set, since it depends on both. A text 20
    // high with blankf 5 and blankb 10 makes a row of 35.
    row->setSize({width, text->size().height + line.blankf + line.blankb});
    row->add(text);
    return row;
}

}  // namespace

// The list is a reference into the loaded panel, so the panel has to be declared, and thus made,
// before it.
VynNoticeUI::VynNoticeUI(Game& game, Node& parent)
    : game_(game),
      _uiMainPanel(game.host.ui.load(kLayout)),
      _lvNotice(Bind(game.host.ui, *_uiMainPanel, kLayout)("ListView_22")) {
    parent.add(_uiMainPanel, 10);
    _uiMainPanel->setPosition(_uiMainPanel->position() + Vec2{0, 56});  // clear of the login button
    Button& _btnOk = Bind(game.host.ui, *_uiMainPanel, kLayout)("Button_20");
    _btnOk.onTap = [this] { setVisible(false); };
}

void VynNoticeUI::Update(const NoticeContent& notice) {
    _lvNotice.clear();
    _lvNotice.setGap({0, 3});
    for (const NoticeLine& line : notice) _lvNotice.append(makeRow(game_.host.ui, line, _lvNotice.size().width));
}

void VynNoticeUI::setVisible(bool visible) {
    Widget& board = *_uiMainPanel;
    board.pauseTouches(!visible);
    // Dropped in both cases: showing the board twice leaves one handler, and a closed board no
    // longer takes the back key.
    backKey_.disconnect();
    if (!visible) return closeWindowAction(board);
    backKey_ = game_.host.stage.onBack([this] {
        setVisible(false);
        return true;
    });
    board.setVisible(true);
    openWindowAction(board);
}
