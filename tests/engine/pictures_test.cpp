#include "engine/draw/pictures.h"

#include <gtest/gtest.h>

#include "core/io/files.h"
#include "core/log.h"
#include "core/scratch_folder.h"
#include "engine/draw/stand_in.h"

#include <SDL_image.h>

namespace {
struct PictureFiles : testing::Test {
    ScratchFolder scratch;
    Files files{scratch.path, {}};
    LogCapture log;

    void sheet(const std::string& name, const std::string& frames) {
        files.writeWhole(name + ".plist", "<plist><dict><key>frames</key><dict>" + frames + "</dict></dict></plist>");
        IMG_SavePNG(standInPicture({100, 80}, name).get(), (scratch.path / (name + ".png")).string().c_str());
    }
    static std::string frame(const std::string& name, const std::string& place) {
        return "<key>" + name + "</key><dict><key>frame</key><string>" + place +
               "</string><key>offset</key>"
               "<string>{2,-3}</string><key>sourceSize</key><string>{40,50}</string></dict>";
    }
};
}  // namespace

TEST_F(PictureFiles, GiveFramesWithTheRoomAroundThem) {
    sheet("sheet", frame("a", "{{10,20},{30,40}}"));
    Pictures pictures(files);
    const auto held = pictures.sheet("sheet.plist");
    ASSERT_TRUE(held);
    const Picture a = pictures.find("a");
    EXPECT_EQ(a.size, (Size{40, 50}));
    EXPECT_EQ(a.source, (Rect{{10, 20}, {30, 40}}));
    EXPECT_EQ(a.part, (Rect{{7, 2}, {30, 40}}));
}

TEST_F(PictureFiles, ShowAFineFrameSmallerThanItsPixels) {
    std::string fine = frame("a", "{{10,20},{30,40}}");
    fine.insert(fine.rfind("</dict>"), "<key>scale</key><real>0.5</real>");
    sheet("sheet", fine);
    Pictures pictures(files);
    const auto held = pictures.sheet("sheet");
    const Picture a = pictures.find("a");
    EXPECT_EQ(a.size, (Size{20, 25}));
    EXPECT_EQ(a.source, (Rect{{10, 20}, {30, 40}}));
    EXPECT_EQ(a.part, (Rect{{3.5f, 1}, {15, 20}}));
}

TEST_F(PictureFiles, LeaveTheMemoryWithTheirLastUser) {
    sheet("sheet", frame("a", "{{10,20},{30,40}}"));
    files.writeWhole("res/frames.json", R"({"a": "sheet"})");
    Pictures pictures(files);
    Picture shown = pictures.find("a");  // its sheet is found through the list of all frames
    const std::weak_ptr<const Texture> texture = shown.texture;
    EXPECT_FALSE(texture.expired());
    shown = {};
    EXPECT_TRUE(texture.expired());
    EXPECT_TRUE(pictures.find("a"));
}

TEST_F(PictureFiles, ThatAreMissingOrDamagedGiveStandIns) {
    sheet("partly", frame("good", "{{0,0},{10,10}}") + frame("outside", "{{90,0},{30,10}}") + frame("words", "none"));
    sheet("broken", "<key>a");
    files.writeWhole("broken.png", "not a picture");
    files.writeWhole("res/frames.json", "[broken");
    Pictures pictures(files);
    const auto held = pictures.sheet("partly");
    EXPECT_TRUE(pictures.find("good"));
    EXPECT_FALSE(pictures.find("outside"));
    EXPECT_FALSE(pictures.find("words"));
    EXPECT_FALSE(pictures.sheet("broken"));
    EXPECT_FALSE(pictures.sheet("missing"));
    EXPECT_TRUE(pictures.find("broken.png"));  // a shape in place of its content
    EXPECT_EQ(pictures.get("gone.png", {30, 20}).size, (Size{30, 20}));
    EXPECT_EQ(pictures.get("gone.png", {30, 20}).texture, pictures.get("gone.png").texture);
    EXPECT_EQ(log.count("gone.png"), 1);
}
