/*
 * Puts the resource updater on screen as a scene. The constructor wires the engine's callbacks to
 * a loading panel and starts the update after a short delay; from then on the callbacks move the
 * bar and change the tip. Their texts pass through one helper that also logs them. The name of the
 * file being downloaded is kept between callbacks, as both the progress line and the choice of
 * error text depend on it.
 */
#include <fmt/format.h>

#include "core/io/files.h"
#include "core/log.h"
#include "devtools/scenes/test_scene.h"
#include "game.h"
#include "login/res_update_engine.h"
#include "ui/common/depths.h"
#include "ui/login/cover.h"

namespace {

constexpr const char* folder = "test_download";  // the game's own files stay as they are
constexpr const char* testPicture = "test_download/res/test1.png";

// Runs the updater against a developer's update server and shows all that it reports.
class UpdateLayer : public TestScene {
public:
    explicit UpdateLayer(Game& game);

private:
    void onError(ResUpdateEngine::ErrorCode code);
    void onSuccess();
    void countUpToDate();
    void say(const std::string& text);

    LoadingPanel panel_{game.host.ui};
    ResUpdateEngine engine_{game.host.http, game.timers, developerUpdateAddresses(game.host),
                            game.host.files.writable() / folder};
    // Set when a download is announced. While it is empty no download has begun, so a network
    // failure must come from the version check.
    std::string file_;
};

UpdateLayer::UpdateLayer(Game& game) : TestScene(game) {
    root()->add(panel_.root, depths::map);
    showCover(game.host.ui, panel_.background, LoadingBGImage[0]);
    panel_.tip.setText("正在检查新版本，请稍等");
    engine_.setDelegate({.onError = [this](auto code) { onError(code); },
                         .onProgress =
                             [this](int percent) {
                                 say(fmt::format("正在下载文件:{}({}%)", file_, percent));
                                 panel_.bar.setPercent(static_cast<float>(percent));
                             },
                         .onSuccess = [this] { onSuccess(); },
                         .onDownload =
                             [this](const std::string& file) {
                                 file_ = file;
                                 say(fmt::format("正在下载文件:{}(0%)", file));
                             },
                         .onUnpack = [this](const std::string& file) { say("正在解压文件:" + file); }});
    // The first tip stays for 2.5 seconds before the engine starts.
    root()->after(2.5, [this] {
        panel_.bar.setPercent(1);
        engine_.updateRes();
    });
}

void UpdateLayer::say(const std::string& text) {
    devLog("{}", text);
    panel_.tip.setText(text);
}

void UpdateLayer::onError(ResUpdateEngine::ErrorCode code) {
    switch (code) {
        // Being up to date arrives as an error code although nothing failed, so it ends in a full
        // bar and a friendly text.
        case ResUpdateEngine::UP_TO_DATE: return countUpToDate();
        case ResUpdateEngine::NETWORK_FAILED:
            return say(file_.empty() ? "获取服务器版本失败，请检查您的网络" : "下载文件失败，请检查您的网络");
        case ResUpdateEngine::FILE_FAILED: return say("下载文件失败，请检查您的网络");
        case ResUpdateEngine::UNPACK_FAILED: return say("解压文件失败，请关闭程序重新更新");
        default: return;
    }
}

void UpdateLayer::countUpToDate() {
    // Adds 2 percent per tick. From the 1 percent set before the update, 50 ticks pass 100 after
    // about 2.5 seconds. The timer's name lets the callback stop it from inside.
    root()->every(
        0.05,
        [this] {
            panel_.bar.setPercent(panel_.bar.percent() + 2);
            if (panel_.bar.percent() < 100) return;
            say("当前版本已经最新，无需更新");
            root()->stop("count");
        },
        "count");
}

void UpdateLayer::onSuccess() {
    say((game.host.files.writable() / folder).string());
    // The background changes only if the picture can be found after the update; otherwise the
    // first cover stays.
    if (game.host.files.find(testPicture)) showCover(game.host.ui, panel_.background, testPicture);
}

}  // namespace

std::unique_ptr<SceneView> testUpdate(Game& game) { return std::make_unique<UpdateLayer>(game); }
