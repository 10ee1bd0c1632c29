#include "guideline/guide_talk.h"

#include <fmt/format.h>

#include "config/design_config.h"
#include "config/tables.h"
#include "engine/node/action.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "game.h"
#include "player/player.h"
#include "sound/sound_manager.h"

GuideTalkEntry newbieTalk(int row) {
    if (row < 1 || row > std::ssize(g_CSVConfig.newbiechat))
        return {"<未知人物>", fmt::format("参数错误，未找到对话({})", row), "", false};
    const NewbieChatRow& line = g_CSVConfig.newbiechat[static_cast<std::size_t>(row) - 1];
    if (line.name_a == "0") return {line.name_b, line.string, line.image_b, true};
    return {line.name_a, line.string, line.image_a, false};
}

GuideLineTalk::GuideLineTalk(Game& game, Node& parent)
    : game_(game),
      ui_(parent.add(game.host.ui.load(g_DesignConfig.guideline_chat_filename))),
      bind_(game.host.ui, ui_, g_DesignConfig.guideline_chat_filename),
      shield_(bind_("Panel_Box")) {
    ui_.setVisible(false);
    shield_.onTap = [this] {
        game_.sounds->PlayEffect_UI(EnumSoundEffectUI::btnClick);
        if (!ended()) entries_.pop_front();
        showFirst();
    };
    bind_.widget("Image_Next").run(repeatForever(sequence({moveBy(0.4f, {0, -8}), moveBy(0.4f, {0, 8})})));
}

void GuideLineTalk::talk_sequence(const std::vector<GuideTalkEntry>& entries) {
    entries_.assign(entries.begin(), entries.end());
    ui_.setOpacity(0);
    ui_.run(fadeIn(0.2f), "appear");
    showFirst();
}

std::optional<Rect> GuideLineTalk::box() const { return ended() ? std::nullopt : std::optional(shield_.worldBox()); }

void GuideLineTalk::showFirst() {
    ui_.setVisible(!ended());
    if (!ended()) talk(entries_.front());
}

void GuideLineTalk::talk(const GuideTalkEntry& entry) {
    bind_.label("Label_ChatWord").setText(entry.msg);
    for (const std::string side : {"A", "B"}) {
        const bool speaks = entry.myself == (side == "A");
        Label& name = bind_("Label_Sayer" + side + "Name");
        ImageView& portrait = bind_("Image_Part" + side);
        name.setText(entry.name.value_or(game_.MyPlayer->name));
        for (Node* part : std::initializer_list<Node*>{&name, name.parent(), &portrait}) part->setVisible(speaks);
        portrait.setPicture(speaks ? entry.icon : "");
    }
}
