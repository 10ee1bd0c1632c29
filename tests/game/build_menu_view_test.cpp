#include "support/design_tables.h"
#include "support/game_screen.h"
#include "ui/hud/build_menu.h"

class BuildMenuTest : public testing::Test, public GameScreen {
protected:
    BuildMenuTest() { loadDesignTables(); }
    void select(std::vector<BuildAction> actions, const std::string& title = "") {
        menu.show(
            [=] {
                BuildMenuContent content{.title = title};
                for (const BuildAction action : actions) content.buttons.push_back({.action = action});
                return content;
            },
            [this](BuildAction action) { tapped.push_back(action); });
    }
    bool stands(const char* action) { return shown(action); }

    std::vector<BuildAction> tapped;
    BuildMenu menu{ui, *stage.scene()};
};

TEST_F(BuildMenuTest, OneRowMakesWayForTheLastThatWasAskedFor) {
    select({BuildAction::Info, BuildAction::Upgrade});
    step(0.3);
    const Vec2 upgrade = menu.hud_getInfoBtnByIndex(2)->worldBox().centre();
    tap(upgrade);
    ASSERT_EQ(tapped, std::vector{BuildAction::Upgrade});

    select({BuildAction::Research});
    step(0.05);
    tap(upgrade);
    EXPECT_EQ(tapped.size(), 1u) << "a row on its way out takes no taps";
    select({BuildAction::Train});
    step(0.5);
    EXPECT_TRUE(stands("operation_9"));
    EXPECT_FALSE(stands("operation_8") || stands("operation_4"));

    select({BuildAction::Research});
    menu.hide();
    step(0.5);
    EXPECT_FALSE(stands("operation_8") || stands("operation_9"));
    EXPECT_EQ(menu.hud_getInfoBtnByIndex(1), nullptr);
}
