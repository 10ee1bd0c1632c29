// What scripts of the console can call. A feature adds its own to the list at the end.
#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <stdexcept>

#include "config/csv_rows.h"
#include "config/tables.h"
#include "core/io/files.h"
#include "devtools/console.h"
#include "devtools/profiler.h"
#include "devtools/sample_fight.h"
#include "devtools/scenes/test_scene.h"
#include "engine/node/stage.h"
#include "game.h"
#include "game_manager.h"
#include "guideline/earlier_lists.h"
#include "guideline/guide_line.h"
#include "messages/role.h"
#include "net/net_mgr.h"
#include "resource_manager.h"
#include "scene/card/card_battle_view.h"
#include "scene/layout/layout_slots.h"
#include "scene/scenes.h"
#include "ui/clan_war/war_ways.h"
#include "ui/common/window_registry.h"

namespace {

using Arguments = std::vector<std::string>;

// What `call` throws is shown as the script's error. What it returns is shown when the script prints nothing itself.
struct ScriptFunction {
    const char* name;
    // Starts with the argument list in brackets, because listFunctions joins it directly to the
    // name: "close" and "()  ..." give "close()  ...".
    const char* help;
    std::string (*call)(Game& game, const Arguments& arguments);
};
// Declared early because listFunctions reads the list that contains it.
const std::vector<ScriptFunction>& scriptFunctions();

// Returns a reference into the arguments, so it must not be kept longer than they live.
const std::string& first(const Arguments& arguments) {
    if (arguments.empty()) throw std::runtime_error("缺少参数");
    return arguments.front();
}

// Prefers the windows of the current scene and falls back on the game's shared ones. A registry
// whose layer is on no stage could show nothing, so that becomes an error instead of a silent
// call.
WindowRegistry& shownWindows(Game& game) {
    SceneView* scene = game.Manager->currentScene();
    WindowRegistry* own = scene ? scene->ownWindows() : nullptr;
    WindowRegistry& windows = own ? *own : *game.g_UIMgr;
    if (!windows.layer().stage()) throw std::runtime_error("这个场景没有窗口");
    return windows;
}

std::string openWindow(Game& game, const Arguments& arguments) {
    WindowRegistry& windows = shownWindows(game);
    const std::string& key = first(arguments);
    // The key is checked before its examples are asked for, so a mistyped name gets its own
    // message.
    if (std::ranges::count(windows.keys(), key) == 0) throw std::runtime_error("没有这个窗口：" + key);
    const std::vector<Opening> examples = windows.examples(key);
    // Examples are counted from 1: a 2 opens the element at index 1, and leaving the number out
    // opens the first. Text that is no number becomes 0 and is refused by the range check.
    const int number = arguments.size() > 1 ? std::atoi(arguments[1].c_str()) : 1;
    if (number < 1 || number > std::ssize(examples))
        throw std::runtime_error(fmt::format("{}有{}个示例", key, examples.size()));
    windows.openPage(examples[static_cast<std::size_t>(number) - 1]);
    return "";
}

std::string closeWindows(Game& game, const Arguments&) {
    shownWindows(game).closeAll();
    return "";
}

std::string listWindows(Game& game, const Arguments&) {
    return fmt::format("{}", fmt::join(shownWindows(game).keys(), "  "));
}

std::string runScene(Game& game, const Arguments& arguments) {
    // Lambdas without captures turn into plain function pointers, so they can stand beside
    // openCurrentWar in one map.
    static const std::map<std::string, void (*)(Game&)> scenes{
        {"village", [](Game& shown) { shown.Manager->runScene(village_scene); }},
        {"clan_war", openCurrentWar},
        {"town_hub", [](Game& shown) { shown.Manager->runScene(town_hub_scene); }}};
    const auto scene = scenes.find(first(arguments));
    if (scene == scenes.end()) {
        std::string known;
        for (const auto& [name, key] : scenes) known += " " + name;
        throw std::runtime_error("没有这个场景，可用的有：" + known);
    }
    // Windows are closed after the lookup, so an unknown name leaves the screen as it was.
    game.g_UIMgr->closeAll();
    scene->second(game);
    return "";
}

std::string openLayouts(Game& game, const Arguments&) {
    game.g_UIMgr->closeAll();
    getDataFromServer(game, LayoutTab::Village);
    return "";
}

std::string visitPlayer(Game& game, const Arguments& arguments) {
    game.Manager->entries.send_watch_person(std::atoll(first(arguments).c_str()));
    return "";
}

std::string sendCommand(Game& game, const Arguments& arguments) {
    game.net->SendMsg(c2s_gm_cmd{first(arguments)});
    return "";
}

std::string findRaid(Game& game, const Arguments& arguments) {
    game.g_UIMgr->closeAll();
    // An empty id asks for a search instead of a certain player.
    game.Manager->entries.findMatch(arguments.empty() ? "" : arguments.front());
    return "";
}

std::string listGuides() {
    // The range is written by hand, while playGuide tests the limits of the enum; a change to one
    // needs a change to the other.
    std::string names = "2到13";
    for (const EarlierList& list : earlierLists()) names += fmt::format("  {}", list.name);
    return names;
}

// Plays a guide from its start, also when it has been played before.
std::string playGuide(Game& game, const Arguments& arguments) {
    if (arguments.empty()) return listGuides();
    GuideLine& guide = *game.g_GuideLine;
    // Handled before the check for a running guide, since this is the command that ends one.
    if (arguments.front() == "end") {
        guide.abandon();
        return "";
    }
    if (guide.isRunning()) throw std::runtime_error("另一个引导还没有结束：guide(\"end\")可以结束它");
    // Names are tried before numbers, because atoi would turn a name such as "GL_10" into 0.
    for (const EarlierList& list : earlierLists()) {
        if (list.name != arguments.front()) continue;
        game.g_UIMgr->closeAll();
        guide.runAsNextStep(list.make());
        return "";
    }
    const auto type = static_cast<EnumGuildType>(std::atoi(arguments.front().c_str()));
    if (type <= EnumGuildType::beginner || type > EnumGuildType::EquipDungeon) throw std::runtime_error("没有这个引导");
    game.g_UIMgr->closeAll();
    // Progress is put back before runOptional starts the guide; this is what lets a guide run that
    // was already played.
    guide.UpdateGuideStep(1, type);
    guide.FinishStep(false, type);
    guide.runOptional(type);
    return "";
}

std::string showFight(Game& game, const Arguments& arguments) {
    game.g_UIMgr->closeAll();
    // The level is kept within 1 to 10: "99" gives 10, and text that is no number becomes 0 and
    // then 1.
    const ReplayData fight = sampleFight(std::clamp(std::atoi(first(arguments).c_str()), 1, 10));
    game.ResManager->resStartBattle(&fight.attacker, fight.defender);
    game.Manager->runScene(replay_scene, fight);
    return "";
}

// The factory is a template argument, so each instance is an ordinary function that fits
// ScriptFunction::call. A lambda that captured the factory would not convert to that pointer.
template <std::unique_ptr<SceneView> (*make)(Game&)>
std::string runTestScene(Game& game, const Arguments&) {
    game.g_UIMgr->closeAll();
    game.Manager->runScene(developer_scene, make);
    return "";
}

// Reads the file into rows of its own, as others point at the rows of the tables in use.
std::string test_csvreader(Game& game, const Arguments& arguments) {
    const std::string id = arguments.empty() ? "10001" : arguments.front();
    // A file that cannot be read counts as empty text.
    CsvFile file("achievement.csv", game.host.files.read("res/data/achievement.csv").value_or(""));
    for (const AchieveRow& row : readRows<AchieveRow>(file))
        if (std::to_string(row.id) == id) return row.name;
    return "没有这一行：" + id;
}

std::string timeFrames(Game& game, const Arguments& arguments) {
    // The first argument is the number of seconds and must be given; the second is a label and may
    // be left out.
    profile(game.host.stage, game.host.clock, game.host.native, std::atof(first(arguments).c_str()),
            arguments.size() > 1 ? arguments[1] : "");
    return "";
}

std::string layFog(Game& game, const Arguments&) {
    // Null when the current scene is of another kind, so the fog is laid only on a card battle's
    // map.
    CardBattleView* battle = game.Manager->sceneAs<CardBattleView>();
    if (!battle) throw std::runtime_error("只能在卡牌战斗中使用");
    battle->map().initFog();
    return "";
}

std::string listFunctions(Game&, const Arguments&) {
    std::vector<std::string> lines;
    for (const ScriptFunction& function : scriptFunctions())
        lines.push_back(function.name + std::string(function.help));
    return fmt::format("{}", fmt::join(lines, "\n"));
}

const std::vector<ScriptFunction>& scriptFunctions() {
    // Built on the first call and kept, so the reference that is returned stays valid.
    static const std::vector<ScriptFunction> all{
        {"help", "()  列出这些函数", listFunctions},
        {"open", "(\"shop_goods_ui\", 2)  用第几个示例打开窗口", openWindow},
        {"close", "()  关闭所有窗口", closeWindows},
        {"windows", "()  列出所有窗口", listWindows},
        {"scene", "(\"village\")  进入不需要数据的场景", runScene},
        {"layouts", "()  打开阵型布局", openLayouts},
        {"visit", "(2001)  参观这个玩家的村庄", visitPlayer},
        {"raid", "(2001)  进攻这个玩家；不带参数则搜索对手", findRaid},
        {"fog", "()  给卡牌战斗的地图铺上迷雾", layFog},
        {"fight", "(10)  回放一场示例战斗：所有兵种、英雄和法术进攻这一级的村庄", showFight},
        {"guide",
         "(3)  播放一个可选引导，或者以前的一课：guide(\"GL_10\")；不带参数则列出它们；"
         "guide(\"end\")结束它",
         playGuide},
        {"gm", "(\"pay 6\")  向服务器发送GM命令", sendCommand},
        {"profile", "(5, \"村庄\")  测量接下来几秒里每一帧的时间", timeFrames},
        {"dialogs", "()  对话框和提示的测试场景", runTestScene<testDialogs>},
        {"editor", "()  卡牌战斗的地图编辑器", runTestScene<makeMapEditor>},
        {"testCreateBuilder", "()  摆放建筑的测试场景", runTestScene<testCreateBuilder>},
        {"testRandom", "()  随机数的测试场景", runTestScene<testRandom>},
        {"testSearchPath", "()  寻路的测试场景", runTestScene<testSearchPath>},
        {"testTouches", "()  拖动和缩放的测试场景", runTestScene<testTouches>},
        {"update", "()  资源更新的测试场景", runTestScene<testUpdate>},
        {"test_csvreader", "(11)  重读成就表，查这一行的名字", test_csvreader},
    };
    return all;
}

}  // namespace

Script::Result runScript(Game& game, std::string_view text) {
    // Most functions use the window manager without a check of their own, so scripts are refused
    // until it exists.
    if (!game.g_UIMgr) return {.error = "还没有进入游戏"};
    Script script;
    std::string answers;
    for (const ScriptFunction& function : scriptFunctions())
        script.offer(function.name, [&game, &answers, call = function.call](const Arguments& arguments) {
            const std::string answer = call(game, arguments);
            // Gathers the answers of all calls in order, one to a line. A call that throws leaves
            // before this and adds nothing.
            if (!answer.empty()) answers += answer + '\n';
            return answer;
        });
    Script::Result result = script.run(text);
    // With print(windows()) the script has output of its own and the gathered answers are dropped,
    // so the list is not shown twice.
    if (result.output.empty()) result.output = answers;  // `help()` needs no `print` around it
    return result;
}
