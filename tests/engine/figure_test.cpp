#include "engine/figure/figure.h"

#include <SDL_image.h>

#include "canvas.h"

#include "core/io/files.h"
#include "core/log.h"
#include "core/scratch_folder.h"

namespace {
struct FigureFiles : Canvas {
    ScratchFolder scratch;
    Files files{scratch.path, {}};
    Pictures pictures{files};
    Figures figures{files, pictures};
    LogCapture log;
    std::string told;

    FigureFiles() {
        files.writeWhole("unit.ExportJson", R"({"sheets": [], "figures": {"unit": {"size": [60, 80], "movements": {
            "run1": {"fps": 10, "frames": ["a", "b", "c"], "events": {"2": "RunEnd"}},
            "run3": {"frames": ["up"]}, "run7": {"frames": ["down"]},
            "act1": {"fps": 10, "loop": false, "frames": ["x", "y"], "events": {"1": "ActEnd"}}}}}})");
        figures.load("unit.ExportJson");
    }

    Figure& add(std::string_view name) {
        Figure& figure = stage.scene()->add(figures.make(name));
        figure.onEvent = [this](std::string_view event) { told += std::string(event) + " "; };
        figure.onComplete = [this](std::string_view movement) { told += std::string(movement) + "! "; };
        return figure;
    }
};
}  // namespace

TEST_F(FigureFiles, TellEventsAndEnds) {
    Figure& figure = add("unit");
    EXPECT_EQ(figure.size(), (Size{60, 80}));
    figure.play("run1");
    for (int i = 0; i < 6; ++i) stage.step(0.1);
    EXPECT_EQ(told, "RunEnd RunEnd ");
    figure.play("act1");
    for (int i = 0; i < 6; ++i) stage.step(0.1);
    EXPECT_EQ(told, "RunEnd RunEnd ActEnd act1! ");
    figure.play("act1");
    figure.showFrame(1);
    stage.step(1);
    EXPECT_EQ(told, "RunEnd RunEnd ActEnd act1! ");
}

TEST_F(FigureFiles, HandlersMayPlayOnAndDestroyThem) {
    Figure& figure = add("unit");
    figure.onEvent = [&](std::string_view event) {
        told += std::string(event) + " ";
        if (event == "ActEnd")
            stage.scene()->removeAllChildren();
        else
            figure.play("act1");
    };
    figure.play("run1");
    for (int i = 0; i < 9; ++i) stage.step(0.1);
    EXPECT_EQ(told, "RunEnd ActEnd ");
}

TEST_F(FigureFiles, ShowTheNearestFacingThatTheArtHas) {
    FigureArt art = FigureArt("unit", std::make_shared<const FigurePlan>([] {
                                  FigurePlan plan;
                                  for (const char* name : {"run1", "run2", "run3", "run7"})
                                      plan.movements[name].frames = {name};
                                  plan.movements["turn10"].frames = {"turn10"};
                                  plan.movements["turn35"].frames = {"turn35"};
                                  plan.movements["stand0"].frames = {"stand0"};
                                  return plan;
                              }()),
                              pictures);
    struct Case {
        const char* asked;
        const char* shown;
        bool mirrored;
    };
    for (const auto& [asked, shown, mirrored] : std::initializer_list<Case>{{"run2", "run2", false},
                                                                            {"run5", "run1", true},
                                                                            {"run4", "run2", true},
                                                                            {"run6", "run7", false},
                                                                            {"run8", "run1", false},
                                                                            {"turn2", "turn35", false},
                                                                            {"turn12", "turn10", false},
                                                                            {"stand7", "stand0", false}}) {
        const FigureMovement& movement = art.movement(asked);
        ASSERT_FALSE(movement.plan->frames.empty()) << asked;
        EXPECT_EQ(movement.plan->frames[0], shown) << asked;
        EXPECT_EQ(movement.mirrored, mirrored) << asked;
    }
}

TEST_F(FigureFiles, WithoutArtStillEndWhatTheyBegin) {
    files.writeWhole("broken.ExportJson", R"({"figures": {"half": {"size": [1]}}})");
    EXPECT_FALSE(figures.load("broken.ExportJson"));
    EXPECT_FALSE(figures.load("missing.ExportJson"));
    Figure& figure = add("half");
    figure.play("act1");
    for (int i = 0; i < 9; ++i) stage.step(0.1);
    EXPECT_NE(told.find("ActEnd"), std::string::npos);
    EXPECT_NE(told.find("act1!"), std::string::npos);
}

TEST_F(FigureFiles, StandOnTheirFoot) {
    const Surface page(SDL_CreateRGBSurfaceWithFormat(0, 20, 20, 32, SDL_PIXELFORMAT_RGBA32));
    SDL_FillRect(page.get(), nullptr, red);
    IMG_SavePNG(page.get(), (scratch.path / "page.png").string().c_str());
    files.writeWhole("page.plist", R"(<plist><dict><key>frames</key><dict><key>right half</key><dict>
        <key>frame</key><string>{{0,0},{20,20}}</string><key>offset</key><string>{10,-5}</string>
        <key>sourceSize</key><string>{40,30}</string></dict><key>left half</key><dict>
        <key>frame</key><string>{{0,0},{20,20}}</string><key>offset</key><string>{-10,-5}</string>
        <key>sourceSize</key><string>{40,30}</string></dict></dict></dict></plist>)");
    files.writeWhole("post.ExportJson", R"({"sheets": ["page"], "scale": 2, "figures": {"post": {"size": [100, 100],
        "movements": {"run1": {"frames": ["right half"], "at": [[0, -10]]},
        "gun": {"frames": ["left half"], "under": "right half", "at": [[0, -10]]}}}}})");
    const auto sheets = figures.preload("post.ExportJson");
    Figure& figure = add("post");
    figure.setPosition({400, 300});
    for (const auto& [movement, left, right] :
         {std::tuple{"run1", black, red}, {"run5", red, black}, {"gun", red, red}}) {
        figure.play(movement);
        draw();
        EXPECT_EQ(at({380, 290}), left) << movement;
        EXPECT_EQ(at({420, 290}), right) << movement;
        EXPECT_EQ(at({420, 330}), black) << movement;
        EXPECT_EQ(at({420, 270}), black) << movement;
    }
}
