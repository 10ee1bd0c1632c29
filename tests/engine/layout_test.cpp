#include <gmock/gmock.h>

#include "engine/layout/bind.h"
#include "engine/tools/text_check.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "ui_fixture.h"

using Layouts = UiTest;

TEST_F(Layouts, ResolveRowsColumnsAndGridsToPlaces) {
    Widget& root = show(R"({ "size": [400, 300], "pad": 10, "gap": 10, "column": [
        { "name": "Panel_Top", "height": 50 },                                       // comments are allowed
        { "name": "Panel_Grid", "grow": 1, "grid": [2, 2], "gap": 20, "repeat": 4, "each": { "name": "btn_#", "style": "card" } },
        { "gap": 10, "row": [{ "name": "Image_A", "size": [40, 40] }, { "name": "Panel_Rest", "grow": 1 }] }] })");
    const auto box = [&](const char* name) {
        const Node& node = *root.find(name);
        return Rect{node.position() - Vec2{node.anchor().x * node.size().width, node.anchor().y * node.size().height},
                    node.size()};
    };
    EXPECT_EQ(box("Panel_Top"), (Rect{{10, 240}, {380, 50}}));
    EXPECT_EQ(box("Panel_Grid"), (Rect{{10, 60}, {380, 170}}));
    EXPECT_EQ(box("btn_2"), (Rect{{200, 95}, {180, 75}}));
    EXPECT_EQ(box("btn_3"), (Rect{{0, 0}, {180, 75}}));
    EXPECT_EQ(box("Panel_Rest"), (Rect{{50, 0}, {330, 40}}));
    EXPECT_EQ(root.position(), (Vec2{640, 360}));
}

TEST_F(Layouts, PartsTakeNamesTextsAndContent) {
    Widget& root = show(
        R"({ "use": "window", "title": "兵营", "names": { "frame": "Panel_Frame", "close": "BTN_close", "title": "Label_Title" },
        "column": [{ "name": "Label_Text", "text": "你好" }] })");
    const Bind bind(ui, root, "test.json");
    struct {
        Button& close;
        Label& title;
        Label& missing;
        Button* help;
    } widgets{bind("BTN_close"), bind("Label_Title"), bind("Label_Missing"), bind("btn_help")};
    EXPECT_EQ(root.name, "Panel_Frame");
    EXPECT_EQ(widgets.title.text(), "兵营");
    EXPECT_EQ(widgets.help, nullptr);
    EXPECT_EQ(log.count("Layout test.json: Label_Missing is missing"), 1);
    EXPECT_TRUE(root.find("Label_Text")->isBelow(root));
}

TEST_F(Layouts, FaultsCostOneLineAndLeaveAStandIn) {
    for (const auto& [layout, reason] : std::vector<std::pair<const char*, const char*>>{
             {"{ \"name\": ", "parse error"},
             {R"({ "row": [{ "name": "btn_x", "colour": "red" }] })", "btn_x: nobody knows the key \"colour\""},
             {R"({ "row": [{ "name": "btn_x", "style": "loud" }] })", "no style \"loud\""},
             {R"({ "use": "nothing" })", "there is no part \"nothing\""}}) {
        Ui fresh(files, pictures);
        files.writeWhole("test.json", layout);
        const int before = log.count("Layout test.json");
        const auto root = fresh.load("test.json");
        EXPECT_NE(fresh.load("test.json"), nullptr);
        EXPECT_GT(root->size().width, 0);
        EXPECT_EQ(log.count("Layout test.json"), before + 1) << layout;
        EXPECT_GE(log.count(reason), 1) << reason;
    }
    files.writeWhole("res/ui/parts.json", "{ \"panel\": ");
    Ui plain(files, pictures);
    EXPECT_NE(plain.box("panel_dark"), nullptr);
    EXPECT_EQ(log.count("parts.json"), 1);
}

TEST_F(Layouts, TextsOutOfTheirBoxAreFound) {
    ui.showSamples(true);
    const Widget& root = show(R"({ "size": [640, 200], "column": [
        { "name": "Panel_Tight", "size": [200, 40], "stack": [{ "name": "Label_Long", "sample": "一个非常非常长的名字" }] },
        { "name": "Panel_Fit", "size": [200, 40], "stack": [{ "name": "Label_Fit", "fit": 190, "sample": "一个非常非常长的名字" }] },
        { "name": "Panel_Two", "size": [400, 40], "stack": [
            { "name": "Label_Left", "at": "left", "sample": "左边的文字" }, { "name": "Label_Near", "at": "left 50", "sample": "右边" }] }] })");
    EXPECT_THAT(misplacedTexts(root),
                testing::ElementsAre(testing::StartsWith("Label_Long"), testing::StartsWith("Label_Left")));
}

// Every layout of the game, filled with the longest texts that code will put there.
TEST_F(Layouts, OfTheGameAreSoundAndHaveTheirTextsInPlace) {
    ui.showSamples(true);
    const std::filesystem::path project = PROJECT_DIR;
    for (const auto& file : std::filesystem::recursive_directory_iterator(project / "res/ui")) {
        const std::string name = std::filesystem::relative(file, project);
        if (file.path().extension() != ".json" || file.path().filename() == "theme.json") continue;
        EXPECT_NE(ui.element(name), nullptr) << name;
        const auto root = ui.load(name);
        stage.scene()->add(root);
        frames(2);
        EXPECT_THAT(misplacedTexts(*root), testing::IsEmpty()) << name;
        root->removeFromParent();
    }
    for (const auto& line : log.lines())
        if (line.starts_with("Layout ")) ADD_FAILURE() << line;
}
