#include "scene/account_scene.h"

#include <fmt/format.h>

#include "engine/label.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "game.h"
#include "game_manager.h"
#include "player/player.h"

namespace {

std::string wordsOf(const Player& player) {
    return fmt::format("{}\n等级 {}   奖杯 {}\n黑铁 {}   金币 {}   魔金 {}   宝石 {}\n建筑 {}", player.name, player.lev,
                       player.trophy, player.gold, player.water, player.oil, player.gem,
                       player.buildModel.buildList.size());
}

class AccountScene : public SceneView {
public:
    explicit AccountScene(Game& game) : root_(std::make_shared<Node>()) {
        root_->setAnchor({});
        root_->setSize(designSize);
        root_->make<ColorBox>(designSize, Color{92, 128, 62}).setAnchor({});
        auto& words = root_->make<Label>(game.host.ui, "heading");
        words.setRoom({.width = 1000, .align = Align::Center});
        words.setPosition({designSize.width / 2, designSize.height / 2});
        words.setText(wordsOf(*game.MyPlayer));
    }
    std::shared_ptr<Node> root() override { return root_; }

private:
    std::shared_ptr<Node> root_;
};

}  // namespace

void registerAccountScene(GameManager& manager) {
    manager.registerScene(ENUM_SCENE_TYPE::Village,
                          [](Game& game, const std::any&) { return std::make_unique<AccountScene>(game); });
}
