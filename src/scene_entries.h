#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "scene/scene_view.h"
#include "scene/visit/scout_context.h"

class Game;
class GameManager;
template <class M>
class Request;
struct BattleData;
struct s2c_card_pvp_battle;
struct s2c_clan_war_scout;
struct s2c_dungeon_battle;
struct s2c_dungeon_chest;
struct s2c_dungeon_fight;
struct s2c_dungeon_result;
struct s2c_fight_data;
struct s2c_replay_fight_vedio;
struct s2c_role_visit;

// Every way into a battle or another player's village: asks the server, and opens the scene when its data comes.
class SceneEntries {
public:
    SceneEntries(Game& game, GameManager& manager);

    // Looks for an opponent; with an id typed by the player, for that one.
    void findMatch(const std::string& searchId = "", bool shieldMayGo = false);
    void findSlave(const std::string& searchId = "");                    // looks for an opponent to conquer
    void send_against_master(std::int64_t master, std::int64_t vassal);  // the own revolt, or a friend's rescue
    void sparWith(std::int64_t friendId);
    void revengePerson(std::int64_t enemy, std::int64_t battleLog);
    void send_clan_war(std::int64_t enemy);
    void sendQORFBBattle(int expedition);
    void sendBattleVedio(std::int64_t log, std::int64_t time, bool demonstration = false);
    void send_watch_person(std::int64_t player, const std::string& name = "");
    void send_watch_guild(std::int64_t member, ScoutContext context);
    void playPvp();

    bool fightsForFriend() const { return fightsForFriend_; }  // tells a rescue from a sparring: their type is the same

    void recv_card_battle_data(const s2c_dungeon_battle& wave);
    void sceneShown(ENUM_SCENE_TYPE type);  // gives the scene the messages that came while it was being built

private:
    template <class M>
    void waitFor(Request<M>& request);
    template <class M>
    void ask(M message);
    template <class M>
    void askForFight(M message);
    bool mayAskForFight();  // if not, it tells the player why
    template <class Answer>
    bool isWanted() const;                        // false: the player has left the scene that asked for it
    bool maySearch(const std::string& searchId);  // if not, it tells the player why
    void search(std::int64_t id, bool withoutShield);
    template <class Data>
    void open(SceneKey<Data> scene, Data data);
    template <class Data>
    void openOrRefill(SceneKey<Data> scene, Data data);
    void recvFightData(const s2c_fight_data& fight);
    void recvBattleVedio(const s2c_replay_fight_vedio& replay);
    void recv_watch_person(const s2c_role_visit& visit);
    void recv_watch_guild(const s2c_clan_war_scout& scouted);
    void recvQORFBBattle(const s2c_dungeon_fight& fight);
    void recvPvpBattleData(const s2c_card_pvp_battle& battle);
    void recv_treasure_pos(const s2c_dungeon_chest& chest);
    void recv_battle_result(const s2c_dungeon_result& result);
    template <class Message>
    void tellFight(ENUM_SCENE_TYPE type, const Message& message);

    Game& game_;
    GameManager& manager_;
    bool fightsForFriend_ = false;
    ScoutContext scouting_;                       // of the last base that was asked for
    std::vector<std::function<void()>> waiting_;  // messages for a card battle that is still being built
    bool waveIsWanted_ = true;  // whether the scene that asked for the card battle's last wave is still shown
};
