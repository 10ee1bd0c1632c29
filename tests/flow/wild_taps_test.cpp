// Somebody taps, drags and presses Back at random in every scene, on good lines and bad ones, and now and then a device
// sleeps. Nothing breaks, and in the end the client holds the same account as one that has just logged in.
//     KPNX_WILD_SEEDS=100-199 build/dev/bin/flow_tests --gtest_filter='*WildTaps*'
// Also from outside: KPNX_WILD_LINE (0 to 3), KPNX_WILD_PLACE (its name), KPNX_WILD_ACTS (how many), KPNX_WILD_TOLD
// (any value: every act is printed).
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <cstdlib>
#include <iostream>
#include <numeric>

#include "common/user_config.h"
#include "core/log.h"
#include "engine/widget/label.h"
#include "guild/clan_requests.h"
#include "hero/equip_requests.h"
#include "hero/equipment.h"
#include "net/requests.h"
#include "player/army/spells.h"
#include "player/army/training.h"
#include "player/building/layouts.h"
#include "player/expedition/expeditions.h"
#include "scene/battle/battle_main_view.h"
#include "scene/map/map_targets.h"
#include "scene/scenes.h"
#include "server/expedition/expeditions.h"
#include "server/reward/grants.h"
#include "server/social/mail.h"
#include "server/social/vassals.h"
#include "support/far_line.h"
#include "support/places.h"
#include "support/played_game.h"
#include "support/told_account.h"
#include "ui/common/dialogs.h"
#include "ui/common/window_registry.h"

namespace {

// The fallback counts only when the variable isn't set at all. One that is set to nothing gives an
// empty string.
std::string outside(const char* name, const char* otherwise = "") {
    const char* value = std::getenv(name);
    return value ? value : otherwise;
}

// How a run's connection behaves. The delay is split between the two directions when the test
// applies it, and the chance is drawn anew at each act.
struct Line {
    const char* name;
    double delay;        // seconds, there and back
    double stallChance;  // at each act
};
constexpr Line lines[]{{"Near", 0, 0}, {"Far", 0.3, 0}, {"Slow", 3, 0}, {"Stalling", 0.3, 0.02}};

// Leaves the account something to build, upgrade, train and brew, and gives it what heroes and their pieces grow by.
void leaveWork(server::Account& account) {
    Village& village = account.village;
    BuildList& buildings = village.buildModel.buildList;
    // Thins the village by id, so that the same buildings go in each run: a cannon with id 8 is
    // removed, one with id 9 stays. What is missing can then be built again.
    std::erase_if(buildings, [](const auto& entry) {
        const auto& [id, record] = entry;
        return id % 4 == 0 && (record.bId == GOLD_MINE || record.bId >= CANNON) && record.bId != BUILDER_HUT;
    });
    // Level 1 is the lowest a building is left at, and the town hall keeps its level.
    for (auto& [id, record] : buildings)
        if (id % 3 == 0 && record.bId != TOWN_HALL && record.lev > 1) --record.lev;
    // Rounds up, so that a kind of troop the account has doesn't vanish: 5 becomes 3, and 1 stays
    // 1.
    for (p_troop_info& troop : village.armyCampMgr.troopList) troop.num = (troop.num + 1) / 2;
    if (!village.spellFactory.spellCompletedList.empty()) village.spellFactory.spellCompletedList.pop_back();
    // One of each piece, but 20 of everything else in the table.
    for (const EquipRow& row : g_CSVConfig.equip) server::grant(account, {row.id, isPiece(row.id) ? 1 : 20});
}

// A beginner who can pay for little, and one who can pay for all.
const std::array whoPlays{
    traveller, LocalPlayOptions{.account = PreparedAccount{.townHall = 3, .army = true, .gems = 60}},
    LocalPlayOptions{.account =
                         PreparedAccount{.townHall = 9, .army = true, .spells = true, .heroes = true, .gems = 50'000}}};

// All that sets one run apart. The seed alone decides the rest, unless a variable from outside
// replaces the line or the place.
struct Run {
    int seed = 0;
    Place place;
    Line line{};
    LocalPlayOptions who;

    // GoogleTest finds this by argument lookup and prints the seed for a failed run instead of the
    // object's bytes.
    friend void PrintTo(const Run& run, std::ostream* out) { *out << run.seed; }
};

// Splits the seed into a place and a round. With 10 places, seed 23 means place 3 in round 2: the
// line is (3 + 2) % 4 = 1, Far, and the player is 2 % 3 = 2, the one who can pay for all.
Run runOf(int seed) {
    const auto places = everyPlace();
    const int count = static_cast<int>(places.size()), place = seed % count;
    const auto round = static_cast<std::size_t>(seed / count);
    Run run{seed, places[static_cast<std::size_t>(place)],
            lines[(static_cast<std::size_t>(place) + round) % std::size(lines)], whoPlays[round % whoPlays.size()]};
    run.who.developer = true;
    // account is dereferenced unchecked, so each entry of whoPlays must have one.
    run.who.account->then = leaveWork;
    if (const std::string line = outside("KPNX_WILD_LINE"); !line.empty()) run.line = lines[std::stoi(line)];
    // A name that matches no place leaves the one the seed has chosen.
    for (const Place& named : places)
        if (named.name == outside("KPNX_WILD_PLACE")) run.place = named;
    return run;
}

// One run for each place, on lines of all kinds and by players of all kinds.
std::vector<Run> runs() {
    const int places = static_cast<int>(everyPlace().size()), players = static_cast<int>(whoPlays.size());
    std::vector<int> seeds;
    // Place p gets round p % players, so neighbouring places get different players. With 10 places
    // and 3 players, place 4 gets seed 4 + 10 * 1 = 14, which runOf splits back into place 4 and
    // round 1.
    for (int place = 0; place < places; ++place) seeds.push_back(place + places * (place % players));
    int first = 0, last = 0;
    // The defaults stay unless both numbers can be read. Both ends belong to the range, so 100-199
    // gives 100 seeds, and a range that runs backwards gives none.
    if (std::sscanf(outside("KPNX_WILD_SEEDS").c_str(), "%d-%d", &first, &last) == 2) {
        seeds.resize(static_cast<std::size_t>(std::max(last - first + 1, 0)));
        std::iota(seeds.begin(), seeds.end(), first);
    }
    std::vector<Run> all;
    std::ranges::transform(seeds, std::back_inserter(all), runOf);
    return all;
}

// openSomething draws from this list half of the time, so these windows come up far more often
// than the rest of worthAVisit.
const std::vector<std::string_view> dailyWork{"barrack_ui",    "spell_factory_ui", "lab_ui",  "build_info_ui",
                                              "shop_goods_ui", "ui_HeroDevelop",   "equip_ui"};
// Windows with what matters to an account. One that shows only what it is given, such as a result, isn't worth a visit.
const std::vector<std::string_view> worthAVisit{"barrack_ui",        "barrack_ui",
                                                "spell_factory_ui",  "lab_ui",
                                                "army_info_ui",      "build_info_ui",
                                                "build_info_ui",     "ui_Framework",
                                                "reinforce_ui",      "donate_ui",
                                                "dungeon_map_ui",    "expedition_launch_ui",
                                                "ui_HeroOperate",    "ui_HeroDevelop",
                                                "ui_Equip",          "equip_ui",
                                                "role_ui",           "expedition_strafe_ui",
                                                "message_ui",        "achieve_ui",
                                                "active_sign_ui",    "activity_ui",
                                                "wheel_ui",          "dungeon_section_award_ui",
                                                "search_ui",         "shop_goods_ui",
                                                "shop_goods_ui",     "shop_random_ui",
                                                "friend_ui",         "slave_ui",
                                                "main_attack_ui",    "pvp_start_ui",
                                                "lottery_ui",        "vip_ui",
                                                "hero_select_ui",    "ui_HeroFramework",
                                                "active_dungeon_ui", "first_charge_ui",
                                                "slave_troops_ui"};

}  // namespace

// Plays one Run: random acts first, then a comparison of the client's account with a fresh login.
// Of the bases, UnderWeather is built first and destroyed last, so it is still there while
// PlayedGame is taken down. Nearly all helpers expect a logged-in game, and act() and goHome() see
// to that by logging in when there is no Manager.
class WildTaps : public testing::TestWithParam<Run>, protected UnderWeather, protected PlayedGame {
protected:
    WildTaps() : PlayedGame(GetParam().who) {
        // Every connection the client makes goes through a FarLine. The client owns it, and line
        // only points to the newest one, so it has to be set again at each reconnect.
        tour.client->host.connect = [this] {
            auto link = std::make_unique<FarLine>(tour.play.server.connect(), tour.play.clock, weather);
            line = link.get();
            return link;
        };
        if (!outside("KPNX_WILD_TOLD").empty())
            weather.overhears = [this](const char* way, const std::string& packet) { note(way, packet); };
    }
    Stage& stage() { return tour.client->stage; }
    // Without a Manager nobody is logged in, and both questions are answered with no.
    bool inVillage() { return game().Manager && game().Manager->currentSceneType() == ENUM_SCENE_TYPE::Village; }
    bool isChanging() { return game().Manager && (game().Manager->changingScene() || game().Manager->awaitsScene()); }
    void note(std::string act) {
        if (!outside("KPNX_WILD_TOLD").empty())
            std::cout << fmt::format("{} at {:.2f}: {}\n", acts, tour.play.clock.steady(), act);
    }

    // Prints one packet heard on the line. Heartbeats and packets that can't be decoded are left
    // out, and a refusal is unpacked once more to show which request failed and with what code.
    void note(const char* way, const std::string& packet) {
        message sent;
        s2c_message_err error;
        if (!decode(packet, sent) || sent.type == "heart_beat") return;
        const bool refused = sent.type == "message_err" && decode(sent.data, error);
        note(fmt::format("  {} {} {}", way, sent.type, refused ? fmt::format("{} {}", error.type, error.errcode) : ""));
    }

    // Gathers, parents before children, the widgets that react to a tap and have a place to be
    // tapped at. A hidden node ends the search for its whole branch, so a visible child of a
    // hidden window isn't found.
    static void collect(Node& node, std::vector<Widget*>& controls) {
        if (!node.visible()) return;
        if (auto* widget = dynamic_cast<Widget*>(&node); widget && widget->onTap && targetOf(*widget).box())
            controls.push_back(widget);
        for (const auto& child : node.children()) collect(*child, controls);
    }
    Vec2 anywhere() {
        return {static_cast<float>(random.between(0, 1279)), static_cast<float>(random.between(0, 719))};
    }
    // Mostly the player answers what is asked, uses the window that is open, and gives the chosen building its orders.
    std::vector<Widget*> controlsInFront() {
        // Looks from front to back: dialogs, then the top page, then the scene. The first layer
        // with any control wins, so while a question is open nothing behind it is offered.
        std::vector<Widget*> controls;
        const Dialogs& dialogs = *game().dialogs;
        for (const auto& dialog : {dialogs.mBoxPanel(), dialogs.popupPanel(), dialogs.shoppingPanel()})
            if (dialog) collect(*dialog, controls);
        if (controls.empty() && game().g_UIMgr)
            if (const auto page = game().g_UIMgr->topPage(); !page.empty())
                collect(game().g_UIMgr->find(page)->root(), controls);
        if (!controls.empty()) return controls;
        collect(*stage().scene(), controls);
        std::vector<Widget*> orders;
        std::ranges::copy_if(controls, std::back_inserter(orders), [](const Widget* each) {
            const bool isOrder = each->parent() && each->parent()->name.starts_with("operation_");
            return isOrder || each->name == "btn_confirm_build" || each->name.starts_with("Army_") ||
                   each->name.starts_with("Hero_");
        });
        // With no orders on show, everything in the scene is open to choice.
        return orders.empty() ? controls : orders;
    }
    static bool leadsOut(const std::string& name) {
        // The first letters are missing so that both spellings match: "lose" is found in Close as
        // well as in close.
        return std::ranges::any_of(std::array{"lose", "ack", "ancel"},
                                   [&](const char* out) { return name.find(out) != name.npos; });
    }
    // Chooses by name first, so that thirty rows of a list are no more tempting than one button.
    Widget* someControl() {
        std::vector<Widget*> controls;
        // One time in five the whole scene is searched, whatever lies in front.
        if (random.chance(0.8))
            controls = controlsInFront();
        else
            collect(*stage().scene(), controls);
        std::map<std::string, std::vector<Widget*>> byName;
        for (Widget* each : controls) byName[each->name].push_back(each);
        // The caller then taps some random spot instead.
        if (byName.empty()) return nullptr;
        auto* chosen = &random.pick(byName);
        // Drawn again only once, so leaving stays possible but rare. If one name in ten leads out,
        // its chance falls from 0.1 to 0.1 * 0.2 + 0.1 * 0.8 * 0.1 = 0.028.
        if (leadsOut(chosen->first) && random.chance(0.8)) chosen = &random.pick(byName);
        return random.pick(chosen->second);
    }

    void tap(Vec2 place) {
        // Mostly a single or double tap, but one time in twenty ten taps in a row, as from an
        // impatient finger. Each touch and each release gets a step of its own, so that the game
        // sees the finger down before it is lifted.
        for (int times = random.chance(0.05) ? 10 : random.between(1, 2); times > 0; --times) {
            stage().touchDown(0, place);
            tour.play.step();
            // The finger slides off before it is lifted, which turns the tap into a drag.
            if (random.chance(0.05)) stage().touchMove(0, anywhere());
            stage().touchUp(0);
            tour.play.step();
        }
    }
    void tapSomething() {
        // In a fight half of the taps go to random spots, where units can be put down. Elsewhere
        // only one in ten or so does.
        const bool fights = game().Manager->sceneAs<BattleMainView>();
        Widget* control = random.chance(fights ? 0.5 : 0.9) ? someControl() : nullptr;
        // box() needs no check here, because collect takes only widgets that have one.
        const Vec2 place = control ? targetOf(*control).box()->centre() : anywhere();
        note(control ? control->name : fmt::format("({:.0f} {:.0f})", place.x, place.y));
        tap(place);
        // Comes after the tap, so that a text field just opened by it can take the input.
        if (random.chance(0.05)) stage().textTyped("2041");
    }
    void openSomething() {
        WindowRegistry& windows = *game().g_UIMgr;
        // worthAVisit names some windows twice, barrack_ui for one, which doubles their chance in
        // the draw.
        const std::string_view key = random.pick(random.chance(0.5) ? dailyWork : worthAVisit);
        const auto ways = windows.examples(key);
        // A window without an example to open uses up the act without doing anything.
        if (ways.empty()) return;
        note(fmt::format("opens {}", key));
        windows.openPage(random.pick(ways));
    }
    // What takes several taps in the right order.
    void doSomethingRare() {
        Player& player = *game().MyPlayer;
        const auto& mails = player.of<Mailbox>().mails;
        // With no hero or piece the id is 0, and the equip requests are sent all the same.
        const std::int64_t hero = player.heroes.empty() ? 0 : random.pick(player.heroes).first;
        const std::int64_t piece = player.equips.empty() ? 0 : random.pick(player.equips).first;
        // Both numbers are drawn whichever deed follows, so the deed chosen doesn't change how
        // many draws this line takes.
        const int deed = random.between(0, 5), expedition = random.between(101, 103);
        note(fmt::format("rare deed {}", deed));
        if (deed == 0 && !mails.empty()) claimAttachments(player, random.pick(mails).id);
        if (deed == 1 && expeditions(player).canTrust(expedition, 1) == CAN_ENTER_DUNGEON::CAN_ENTER)
            RequireDungeonTrust(player, expedition, 1, TRUST_FOR_GEMS, [](const auto&) {});
        if (deed == 2) request_equip_load(player, hero, piece);
        if (deed == 3) request_equip_unload(player, hero, piece);
        if (deed == 4) requestWarTroops(player, "来人");
        if (deed == 5) donateWarTroop(player, 2007, 1);
    }
    void selectBuilding() {
        // Grouped by type first, so that a type with many buildings is no likelier than one with a
        // single building. All from OBSTACLE_CATEGORY upwards count as one type.
        std::map<int, std::vector<int>> byType;
        for (const auto& [id, record] : game().MyPlayer->buildModel.buildList)
            byType[std::min(record.bId, int{OBSTACLE_CATEGORY})].push_back(id);
        const auto& [type, ids] = random.pick(byType);
        const int id = random.pick(ids);
        note(fmt::format("building {}, of type {}", id, type));
        // A building without a box is skipped.
        if (const auto box = buildingTarget(*game().Manager, id).box()) tap(box->centre());
    }
    // The client sleeps while the server goes on, or both sleep.
    void sleep() {
        const double seconds = random.pick(std::array{5, 20, 240, 1800, 36000});
        const bool serverToo = random.chance(0.3);
        note(fmt::format("sleeps for {} s{}", seconds, serverToo ? ", as the server does" : ""));
        // The client isn't stepped in this loop. If the server sleeps too, one leap takes the
        // whole time; otherwise the time is cut into 200 leaps of at least a second, so 36000 s go
        // by in steps of 180 s and 20 s in steps of 1 s. The last leap is cut to what is left.
        for (double left = seconds, leap = serverToo ? seconds : std::max(seconds / 200, 1.0); left > 0; left -= leap) {
            tour.play.clock.advance(std::min(leap, left));
            line->carry();
            tour.play.server.step();
        }
    }
    // The checks run in order, and each chance is drawn only if no earlier one ended the act. A
    // stall doesn't end it: the player goes on acting while the line is dead.
    void act() {
        if (!game().Manager) return logIn();  // the last act was a button that logs out
        if (random.chance(GetParam().line.stallChance)) {
            weather.stalledUntil = tour.play.clock.steady() + random.between(5, 40);
            note(fmt::format("the line stalls until {:.2f}", weather.stalledUntil));
        }
        if (random.chance(0.01)) return sleep();
        // Unlike sleep(), this lets the whole game run on while nobody touches it.
        if (random.chance(0.01)) return tour.play.pass(random.between(10, 300));
        if (random.chance(0.04)) return stage().pressBack();
        if (random.chance(0.04) && inVillage()) return game().g_UIMgr->closeAll();
        if (inVillage() && random.chance(0.1)) return doSomethingRare();
        // Only when the village is at rest with no window open. 30% choose a building, 0.7 * 0.3 =
        // 21% open a window, and the remaining 49% tap something.
        if (inVillage() && !isChanging() && game().g_UIMgr->topPage().empty()) {
            if (random.chance(0.3)) return selectBuilding();
            if (random.chance(0.3)) return openSomething();
        }
        tapSomething();
    }
    // Friends, a clan, gifts and a few wins, so that there is something to do with them.
    void makeFriends() {
        Player& player = *game().MyPlayer;
        for (const std::int64_t id : {2007, 2013, 2019}) player.requests.request(c2s_friend_operation{id, FRIEND_ADD});
        // Asked only of a player without a clan, as the way to some places may already have led
        // into one.
        if (!player.clanData) request_guild_join(player, 1);
        for (const char* gift : {"pay 100", "monthcard", "give 10100 3", "give 10101 2"})
            player.requests.request(c2s_gm_cmd{gift});
        server::World& world = tour.play.server;
        // Done on the server directly, within the player's session, since the client has no
        // request for gifts like these. tellExpeditions must follow the wins, so that it reports
        // them.
        world.workFor(player.pId, [&](server::Session& session) {
            server::enthral(world, player.pId, 2002, 0);
            for (const int expedition : {101, 102, 103}) server::winExpedition(session, expedition, 3, {});
            server::tellExpeditions(session);
            for (const int gems : {1, 20, 300}) server::sendSystemMail(world, player.pId, "礼物", "", {{GEM, gems}});
        });
        // Gives the requests above time to be answered before the random acts begin.
        tour.play.pass(1);
    }
    void logIn() {
        note("logs in");
        ASSERT_TRUE(tour.play.logIn());
    }

    // False as well when the label isn't shown, since casting a null pointer gives null again.
    bool says(const char* words) {
        const auto* label = dynamic_cast<Label*>(shownWidget(stage(), "Label_PromptText"));
        return label && label->text().find(words) != std::string::npos;
    }
    // Fights are left by their own buttons, other scenes at once. In the village, Back closes one thing after the
    // other, and in the end asks whether to leave the game. Two questions must be confirmed: Back leaves the line down,
    // or the window open whose choice isn't saved.
    void goHome() {
        // At most 100 rounds with half a second of play after each, also after those cut short by
        // continue. That leaves time for a scene to change or a window to close.
        for (int times = 0; times < 100; ++times, tour.play.pass(0.5)) {
            if (!game().Manager) logIn();
            if (isChanging()) continue;
            // The question whether to leave shows that nothing else is open. Back answers it with
            // no, and the player is home.
            if (inVillage() && says("离开游戏")) return stage().pressBack();
            const bool mustConfirm = says("9999") || says("继续关闭界面");
            if (inVillage() && !mustConfirm) {
                stage().pressBack();
                continue;
            }
            // Tried in this order, so a finished fight is left by Button_Backhome, an open
            // question is confirmed next, and only then is the exit pressed.
            const std::array buttons{"Button_Backhome", "Button_Confirm", "Button_Exit"};
            const auto shown = std::ranges::find_if(buttons, [&](auto name) { return shownWidget(stage(), name); });
            const auto type = game().Manager->currentSceneType();
            if (type != ENUM_SCENE_TYPE::Battle && type != ENUM_SCENE_TYPE::Expedition && !mustConfirm)
                game().Manager->runScene(village_scene);
            else if (shown != buttons.end())
                shownWidget(stage(), *shown)->press();
            else
                stage().pressBack();
        }
        // A fatal failure ends only this method, so the caller has to wrap it in
        // ASSERT_NO_FATAL_FAILURE to stop as well.
        FAIL() << "no way leads home from scene " << static_cast<int>(game().Manager->currentSceneType());
    }
    void drain() {
        // Clears both the delay and a running stall, so that the packets still under way arrive
        // within the next 5 seconds.
        weather.delay = weather.stalledUntil = 0;
        tour.play.pass(5);
    }

    // What is done within moments would stand on one side only: the two clocks may be seconds apart.
    void awaitUnits() {
        const Player& player = *game().MyPlayer;
        const auto comesSoon = [](const std::optional<ProductionStatus>& head) {
            constexpr double apart = 4000;  // milliseconds
            // A unit that ends in 3000 ms is waited for, one that ends in 5000 ms isn't. A
            // finished one at the head of the queue doesn't count, or the wait would go on for
            // nothing.
            return head && !head->isCompleted && head->endsIn < apart;
        };
        const auto any = [&] {
            return comesSoon(getCurCreatingSpell(player)) ||
                   std::ranges::any_of(player.barrackMgr.barrackList, [&](const auto& barrack) {
                       return comesSoon(getCurTrainSoldier(player, barrack.second));
                   });
        };
        // Asked anew each second, as the next unit in the queue may be a quick one too. After 60
        // seconds the comparison goes ahead anyway.
        for (int seconds = 0; seconds < 60 && any(); ++seconds) tour.play.pass(1);
    }

    // All that server and client have to say to each other in this very moment.
    void exchange(Client& client) {
        // Several rounds, because an answer may make the client ask again. HTTP requests are
        // polled until none is open, so no round ends with one half done.
        for (int frames = 0; frames < 20; ++frames) {
            tour.play.server.step();
            client.step(0.1);
            while (client.http.busy()) client.http.poll();
        }
    }
    // The client's account, with what it asks for anew whenever the player looks at it.
    ToldAccount accountOf(Client& client) {
        Player& player = *client.game->MyPlayer;
        // Both clients pass through these same requests, so a difference between them can't come
        // from one having asked for more.
        send_get_data(player);
        requestArenaTeam(player);
        RequireDungeonCardPull(player);
        RequireActiveDungeonList(player);
        requestMissingRosters(player, player.of<QorClanWarDataManager>().GetCurClanWarID());
        exchange(client);
        return ToldAccount(player);
    }
    // Logs the account in on another device.
    ToldAccount freshAccount(Client& other) {
        // The name must be set before the button is pressed, or the device would log in to some
        // other account.
        PlayerConfig(other.settings).setAccountName(tour.play.accountOf(*tour.client).account);
        const auto entered = [&] { return other.game->Manager && other.game->Manager->currentScene(); };
        for (int times = 0; times < 50 && !entered(); ++times) {
            if (Widget* button = shownWidget(other.stage, "Button_LoginGame")) button->press();
            exchange(other);
        }
        // Not an ASSERT, which can't be used in a method that returns a value.
        EXPECT_TRUE(entered());
        exchange(other);
        return accountOf(other);
    }

    LogCapture log;
    FarLine* line = nullptr;
    // Every choice in this class is drawn from here, so the same seed makes the same draws again.
    // The order and number of draws matter: one more in any helper changes all that follows in a
    // run.
    Random random{static_cast<std::uint64_t>(GetParam().seed) + 1};
    // Counted up by the test's loop, and shown in notes and failures to tell which act it was.
    int acts = 0;
};

TEST_P(WildTaps, BreakNothingAndLeaveOneAccount) {
    play(GetParam().place.wayThere);
    makeFriends();
    // Half for each direction: Far has 0.3 s there and back, so 0.15 s one way. It is set only
    // after makeFriends(), whose requests still go over a line without delay.
    weather.delay = GetParam().line.delay / 2;
    // Ends early if an act has closed the game.
    for (const int last = std::stoi(outside("KPNX_WILD_ACTS", "100")); acts < last && !tour.client->over(); ++acts) {
        act();
        // At most 0.6 s passes between acts, so on a slow line the player acts many times before
        // the first answer comes.
        for (int frames = random.between(1, 6); frames > 0; --frames) tour.play.step(0.1);
        // Checked after each act, so that a failure names the act at which it came up.
        ASSERT_THAT(tour.play.errors, testing::IsEmpty()) << "act " << acts;
    }
    drain();
    ASSERT_NO_FATAL_FAILURE(goHome());
    Client& other = tour.play.addClient({.account = std::nullopt});  // waits at the login screen
    // Once more, for what goHome() has sent and for a line that may have been opened anew.
    drain();
    awaitUnits();
    // Taken before the other device logs in, so that nothing the second login does can get into
    // it.
    const ToldAccount ours = accountOf(*tour.client);
    const auto apart = ours.differencesFrom(freshAccount(other));
    EXPECT_TRUE(apart.empty()) << fmt::format("{}", fmt::join(apart, "\n"));
    // Catches failures that were only logged and so left no trace in play.errors.
    EXPECT_EQ(log.count(" failed: "), 0) << testing::PrintToString(log.lines());
}

// Names each run by seed, place and line. GoogleTest wants these names unique and made of letters,
// digits and underscores, which binds the names of places and lines too.
INSTANTIATE_TEST_SUITE_P(Runs, WildTaps, testing::ValuesIn(runs()), [](const auto& info) {
    return fmt::format("{}_{}_{}", info.param.seed, info.param.place.name, info.param.line.name);
});
