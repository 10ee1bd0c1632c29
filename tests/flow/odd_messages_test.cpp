// Messages that decode but make no sense reach every handler of the client and every service of the server.
#include <gmock/gmock.h>

#include <filesystem>
#include <limits>
#include <map>
#include <set>

#include "core/io/whole_file.h"
#include "core/log.h"
#include "devtools/tours/local_play.h"
#include "messages/all.h"
#include "net/net_mgr.h"
#include "player/player.h"
#include "support/places.h"
#include "support/server_client.h"

namespace {

// Fills any message with values near enough to real ones to get past the first checks.
class Inventor {
public:
    explicit Inventor(std::vector<std::int64_t> specialNumbers) : special_(std::move(specialNumbers)) {
        // The schema's comments name the words that its text fields take.
        std::set<std::string> words{"", "%s%n", "#$\\\n", "阿青", std::string(300, 'x')};
        for (const auto& file : std::filesystem::directory_iterator(PROJECT_DIR "/proto"))
            addCommentWords(readWholeFile(file.path()).value(), words);
        // The set has sorted the words and dropped duplicates, so the choice doesn't depend on the
        // order in which the directory lists its files.
        words_.assign(words.begin(), words.end());
    }

    template <class M>
    M make() {
        M made;
        fill(made);
        return made;
    }
    template <class M>
    std::string invent() {
        return encode(make<M>());
    }

private:
    // Goes from one // to the next and takes the runs of small letters and underscores up to the
    // end of the line. Only those with an underscore are kept: a comment such as "either gold_mine
    // or nothing" adds just gold_mine.
    static void addCommentWords(const std::string& schema, std::set<std::string>& words) {
        constexpr const char* letters = "abcdefghijklmnopqrstuvwxyz_";
        for (std::size_t at = schema.find("//"); at != std::string::npos; at = schema.find("//", at)) {
            const std::size_t lineEnd = schema.find('\n', at);
            // A search that finds no further letter returns npos, the largest value, so the
            // comparison with lineEnd ends the loop in that case too. If the last line has no line
            // break, lineEnd is npos itself and the outer search stops there.
            for (at = schema.find_first_of(letters, at); at < lineEnd; at = schema.find_first_of(letters, at)) {
                const std::string word = schema.substr(at, schema.find_first_not_of(letters, at) - at);
                if (word.find('_') != std::string::npos) words.insert(word);
                at += word.size();
            }
            at = lineEnd;
        }
    }

    // The choices must not be empty, since a remainder by zero is undefined. The words have a few
    // fixed entries, but the special numbers have to be supplied by whoever creates the inventor.
    const auto& anyOf(const auto& choices) { return choices[random_() % choices.size()]; }

    // bool is an arithmetic type as well, but a plain function is preferred to an equally good
    // template, so flags come here and not to the numbers.
    void fill(bool& flag) { flag = random_.chance(0.5); }
    void fill(std::string& text) { text = anyOf(words_); }
    template <class Number>
        requires std::is_arithmetic_v<Number>
    void fill(Number& number) {
        // Seven of ten numbers are small, like counts, levels and types. The cast cuts a special
        // number down to the field's width: the largest 64-bit value becomes -1 in a signed 32-bit
        // field.
        number = static_cast<Number>(random_.chance(0.7) ? random_.between(0, 12) : anyOf(special_));
    }
    template <class Inner>
    void fill(std::optional<Inner>& field) {
        // About three of ten optional fields stay as they are, which in a new message means
        // absent.
        if (random_.chance(0.7)) fill(field.emplace());
    }
    template <class Inner>
    void fill(std::vector<Inner>& list) {
        // Gives zero to three entries, so empty lists are tried too.
        list.resize(random_() % 4);
        for (Inner& entry : list) fill(entry);
    }
    template <class M>
        requires requires { M::messageName; }
    // Visits the fields one after the other and picks the overload by type. A message inside a
    // message comes back here.
    void fill(M& record) {
        M::each(record, [this](const char*, auto& field) { this->fill(field); });
    }

    // The fixed seed makes the same messages come in the same order on each run, so a failure can
    // be repeated.
    Random random_{11};
    std::vector<std::int64_t> special_;
    std::vector<std::string> words_;
};

using Invention = std::string (Inventor::*)();

// Pairs the key of each message of one side, c2s_ or s2c_, with the member function that invents
// it. The functions are called on one shared inventor, whose random sequence runs on from message
// to message, and the map's sorting keeps their order fixed.
std::map<std::string, Invention> inventionsFor(std::string_view side) {
    std::map<std::string, Invention> byKey;
    everyMessage([&]<class M>() {
        if (std::string_view(M::messageName).starts_with(side)) byKey.emplace(keyOf<M>(), &Inventor::invent<M>);
    });
    return byKey;
}

const PreparedAccount grown{.townHall = 6, .army = true, .spells = true, .heroes = true};
// Ids of expeditions, items, heroes, spells, neighbours, missions and cells.
const std::vector<std::int64_t> realIds{-1, 50, 51, 101, 102, 401, 820, 1001, 1600, 2003, 2031, 5001, 90000};

}  // namespace

TEST(OddMessages, DoTheServerNoHarm) {
    const LogCapture log;
    LocalPlay play({.account = grown});
    ASSERT_TRUE(play.logIn());
    const std::string account = play.accountOf(play.client).account;
    std::vector<std::int64_t> numbers = realIds;
    // Besides the real ids the server gets the limits of the number types, which the client's test
    // below leaves out.
    numbers.insert(numbers.end(), {play.client.game->MyPlayer->pId, std::numeric_limits<int>::max(),
                                   std::numeric_limits<int>::min(), std::numeric_limits<std::int64_t>::max()});
    Inventor inventor(numbers);

    for (int round = 0; round < 2; ++round)
        for (const auto& [key, invent] : inventionsFor("c2s_")) {
            ServerClient sender(play.server);
            // Every kind of message starts with a new login to the same account. If that brings no
            // buildings, the damage was done by an earlier message, not by the key that is named.
            ASSERT_FALSE(sender.logIn(account).building.empty()) << "before " << key;
            for (int i = 0; i < 12; ++i) sender.sendRaw(key, (inventor.*invent)());
            play.clock.advance(1);
        }
    EXPECT_EQ(log.count(" failed: "), 0) << testing::PrintToString(log.lines());
    // The first client starts over, to show that the account can still be loaded and played after
    // all these requests.
    play.restart(play.client);
    EXPECT_TRUE(play.logIn());
    play.pass(3);
    EXPECT_THAT(play.errors, testing::IsEmpty());
}

TEST(OddMessages, DoTheClientNoHarm) {
    const LogCapture log;
    LocalPlay play({.account = grown});
    ASSERT_TRUE(play.logIn());
    std::vector<std::int64_t> numbers = realIds;
    numbers.push_back(play.client.game->MyPlayer->pId);
    Inventor inventor(numbers);

    for (const auto& [key, invent] : inventionsFor("s2c_")) {
        // Remembered to notice when a message has replaced the game. The remaining messages of
        // this kind are then skipped.
        const Game* before = play.client.game.get();
        for (int i = 0; i < 20 && play.client.game.get() == before; ++i) {
            const std::string packet = encode(message{.type = key, .data = (inventor.*invent)()});
            EXPECT_NO_THROW(play.client.game->net->ReceiveMsg(packet)) << key;
            play.step(0.05);
        }
        // Taking the errors out empties the list, so each key answers only for its own.
        EXPECT_THAT(std::exchange(play.errors, {}), testing::IsEmpty()) << key;
        // Without a Manager the client is no longer in play, and the next key needs a new login.
        if (play.client.game->Manager) continue;
        play.restart(play.client);
        ASSERT_TRUE(play.logIn()) << key;
    }
}

// What a scene hears, and what the server does during a fight or a war, is reached only from there.
class OddMessagesInAScene : public testing::TestWithParam<Place> {
protected:
    // Goes there anew when a message has ended the scene or the game.
    void arrive() {
        // There is no tour before the first call. Later the tour is kept as long as its scene is
        // still the one remembered from the arrival and no change is under way.
        const GameManager* manager = tour ? tour->game().Manager.get() : nullptr;
        if (manager && manager->currentSceneType() == scene && !manager->changingScene()) return;
        tour.emplace(traveller);
        const TourResult arrived = tour->run(GetParam().wayThere);
        ASSERT_TRUE(arrived) << arrived.reason;
        scene = tour->game().Manager->currentSceneType();
    }

    template <class M>
    void tryOut() {
        // An assertion in arrive() leaves only that function. This check ends tryOut() as well,
        // which would otherwise go on without having arrived.
        ASSERT_NO_FATAL_FAILURE(arrive());
        NetMgr& net = *tour->game().net;
        for (int i = 0; i < 4; ++i) {
            // Requests go out through the client's own connection, as if the scene had sent them,
            // while pushes and replies are handed to the client as packets.
            if (std::string_view(M::messageName).starts_with("c2s_"))
                net.SendMsg(inventor.make<M>());
            else
                net.ReceiveMsg(encode(message{.type = std::string(keyOf<M>()), .data = inventor.invent<M>()}));
        }
        tour->play.step(0.1);
        EXPECT_THAT(std::exchange(tour->play.errors, {}), testing::IsEmpty()) << M::messageName;
    }

    LogCapture log;
    std::optional<GameTour> tour;
    ENUM_SCENE_TYPE scene = ENUM_SCENE_TYPE::None;
    Inventor inventor{realIds};
};

TEST_P(OddMessagesInAScene, DoNoHarm) {
    // These lead out of the scene, and each way back takes a second. The two tests above send them.
    const std::set<std::string_view> leaving{"account_connect", "account_login",   "account_logout",    "message_err",
                                             "role_info",       "fight_data",      "role_visit",        "dungeon_fight",
                                             "clan_war_scout",  "card_pvp_battle", "replay_fight_vedio"};
    for (const char* side : {"c2s_", "s2c_"})
        everyMessage([&]<class M>() {
            if (std::string_view(M::messageName).starts_with(side) && !leaving.contains(keyOf<M>())) tryOut<M>();
        });
    EXPECT_EQ(log.count(" failed: "), 0) << testing::PrintToString(log.lines());
}

// Makes one test for each place, named after it. gtest needs these names to be unique and made of
// letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Scenes, OddMessagesInAScene, testing::ValuesIn(everyPlace()),
                         [](const auto& info) { return info.param.name; });
