#include <SDL.h>

#include "engine/draw/renderer.h"
#include "engine/draw/texture.h"
#include "engine/text/text_wrap.h"
#include "ui_fixture.h"

namespace {
std::string wrapped(std::string_view text, float width) {
    const auto characters = decodeUtf8(text);
    const auto advance = [](char32_t code) { return code < 0x80 ? 1.0f : 2.0f; };
    std::string result;
    for (const auto& line : wrapText(characters, width, advance))
        result += (result.empty() ? "" : "|") +
                  encodeUtf8(std::u32string_view(characters).substr(line.from, line.to - line.from));
    return result;
}

std::vector<std::uint32_t> pixelsOf(Stage& stage, Size window) {
    const int width = static_cast<int>(window.width), height = static_cast<int>(window.height);
    std::vector<std::uint32_t> pixels(static_cast<std::size_t>(width) * height);
    const Surface surface(
        SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, height, 32, 4 * width, SDL_PIXELFORMAT_RGBA32));
    const std::unique_ptr<SDL_Renderer, decltype(&SDL_DestroyRenderer)> target(
        SDL_CreateSoftwareRenderer(surface.get()), SDL_DestroyRenderer);
    Renderer renderer(target.get());
    renderer.begin(window);
    stage.draw(renderer);
    renderer.end();
    SDL_RenderPresent(target.get());
    return pixels;
}
}  // namespace

TEST(TextWrap, BreaksWhereChineseAllowsIt) {
    struct Case {
        const char* text;
        float width;
        const char* lines;
    };
    for (const auto& [text, width, lines] :
         std::vector<Case>{{"金币不足", 0, "金币不足"},
                           {"金币不足", 4, "金币|不足"},
                           {"金币，不足", 4, "金|币，|不足"},          // never before a comma
                           {"获得（金币）！", 6, "获得|（金|币）！"},  // nor after a bracket that opens
                           {"现在对地/空", 9, "现在对|地/空"},         // nor beside a stroke
                           {"达到12000级", 8, "达到|12000级"},         // numbers stay whole
                           {"hello big world", 9, "hello big|world"},
                           {"abcdefgh", 3, "abc|def|gh"},              // unless one alone is too wide
                           {"是否取消进攻？", 10, "是否取消|进攻？"},  // no character alone in the last line
                           {"是否取消进\n攻？", 10, "是否取消进|攻？"},
                           {"升到了12级", 8, "升到了12|级"},
                           {"一\n二三", 4, "一|二三"},
                           {"一\n\n二", 4, "一||二"}})
        EXPECT_EQ(wrapped(text, width), lines) << text << " in " << width;
}

TEST(TextWrap, BrokenBytesBecomeVisibleCharacters) {
    EXPECT_EQ(encodeUtf8(decodeUtf8("好\xFF\xE5\xA5x\xC0\x80")), "好\uFFFD\uFFFD\uFFFDx\uFFFD\uFFFD");
    EXPECT_EQ(encodeUtf8(decodeUtf8("a😀é中")), "a😀é中");
}

TEST_F(UiTest, TextsOnTheScreenAreAsSharpInALargerWindowAsThoseThatWereMadeForIt) {
    constexpr Size larger{1920, 1080};
    const char* layout = R"({ "size": [600, 300], "column": [
        { "name": "Label_a", "text": "黑铁王国" }, { "name": "btn_a", "text": "进攻", "size": [200, 80] },
        { "name": "TextField_a", "placeholder": "点这里输入", "size": [300, 60] } ] })";
    show(layout);
    const auto blurred = pixelsOf(stage, larger);
    ui.setDensity(1.5f);
    const auto anew = pixelsOf(stage, larger);

    Ui made(files, pictures, 1.5f);
    stage.runScene(std::make_shared<Node>());
    stage.scene()->add(made.load("test.json"));
    EXPECT_TRUE(anew == pixelsOf(stage, larger));
    EXPECT_FALSE(anew == blurred);
}
