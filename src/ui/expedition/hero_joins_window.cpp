#include <fmt/format.h>

#include "config/tables.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "game.h"
#include "sound/sound_manager.h"
#include "ui/common/pieces/one_by_one.h"
#include "ui/common/window_effects.h"
#include "ui/common/window_registry.h"
#include "ui/expedition/pages.h"

namespace {

// A hero whom an expedition has freed.
class HeroJoinsWindow : public Window {
public:
    explicit HeroJoinsWindow(const WindowSetup& setup) : Window(setup, "res/ui/newui/hero_joins.json") {
        closeWith({"Button_welcome", "Panel_close"});
        highlight(game, bind("Panel_light"), HighlightKind::Gift, 10);
    }

    void opened(const JoiningHero& hero) {
        const HeroRow* row = g_CSVHashConfig.hero.find(hero.type);
        if (!row) return leave();
        bind.image("Image_hero").setPicture(row->image);
        bind.label("Label_name").setText(fmt::format("{}加入了！", row->name));
        stampIn(bind.widget("Panel_name"));
        game.sounds->PlayEffect_UI(EnumSoundEffectUI::reward);
    }

    static std::vector<JoiningHero> examples(Game&) { return {{51}}; }
};

}  // namespace

void registerHeroJoinsWindow(WindowRegistry& windows) { windows.add<HeroJoinsWindow>(hero_joins_ui); }
