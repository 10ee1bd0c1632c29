#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <optional>

#include "core/connection.h"
#include "platform/account_reports.h"
#include "scene/mist.h"
#include "scene/scene_view.h"
#include "scene_entries.h"

class Game;
class Player;
struct s2c_account_login;
struct s2c_guide_info;
struct s2c_role_info;
struct s2c_role_new_guilde;

constexpr int fightMusic = 1, defeatMusic = 2, victoryMusic = 3;  // variants of a scene's music

// Knows which scene is shown and changes it behind the mist.
//
// One scene, one change at a time, one request that waits: a request that comes before the new scene is built takes the
// place of the one under way; one that comes while the mist clears is met right after it.
class GameManager {
public:
    explicit GameManager(Game& game);
    ~GameManager();

    // Each scene registers itself in scene_list.cpp.
    //     manager.registerScene(battle_scene, [](Game& game, const BattleData& data) { return make_unique<...>(...);
    //     });
    template <class Data, class Make>
    void registerScene(SceneKey<Data> scene, Make make) {
        factories_[scene.type] = [make](Game& game, const std::any& data) -> std::unique_ptr<SceneView> {
            return make(game, std::any_cast<const Data&>(data));
        };
    }

    template <class Data>
    void runScene(SceneKey<Data> scene, std::type_identity_t<Data> data) {
        want({scene.type, std::move(data)});
    }
    void runScene(SceneKey<> scene) { runScene(scene, {}); }
    void backHome();                                                  // to the own village at once, without the mist
    ENUM_SCENE_TYPE currentSceneType() const { return shown_.type; }  // None while one scene makes room for another
    SceneView* currentScene() const { return shown_.view.get(); }
    template <class View>
    View* sceneAs() const {
        return dynamic_cast<View*>(currentScene());
    }
    bool changingScene() const { return change_ != Change::None; }
    bool awaitsScene() const { return wanted_.has_value(); }  // a scene has been asked for and isn't built yet

    Player& getCurrentPlayer();             // whose village is shown
    std::shared_ptr<Player> currentPlayer;  // the player whose village is visited; null elsewhere
    SceneEntries entries;                   // battles, visits, replays: what leads to other scenes

    void initPlayer(const s2c_account_login& reply);
    void recvPlayerInfo(const s2c_role_info& info);
    void gameTick();  // once a frame

    void playGameMusic(ENUM_SCENE_TYPE type, int variant = 0);

    void sendRoleGuideStep(int step);
    void sendRoleOptionalGuildStep(int key, int value, bool finished);

private:
    using SceneFactory = std::function<std::unique_ptr<SceneView>(Game& game, const std::any& data)>;
    enum class Change { None, Covering, Covered, Clearing };
    struct Wanted {
        ENUM_SCENE_TYPE type;
        std::any data;
    };
    struct Shown {
        ENUM_SCENE_TYPE type = ENUM_SCENE_TYPE::None;
        std::unique_ptr<SceneView> view;
    };

    void want(Wanted wanted);
    void runTransitionScene();
    void releaseScene();
    void loadPictures(ENUM_SCENE_TYPE next);
    void buildWanted();
    void cleared();
    void build(Wanted wanted);
    void show(ENUM_SCENE_TYPE type, std::unique_ptr<SceneView> view);
    void recvRoleGuideStep(const s2c_role_new_guilde& reply);
    void receiveOptionalGuildData(const s2c_guide_info& reply);

    Game& game_;
    AccountReports reports_;
    std::map<ENUM_SCENE_TYPE, SceneFactory> factories_;
    Shown shown_;
    std::optional<Wanted> wanted_;
    Change change_ = Change::None;
    Mist mist_;
    Connection next_;  // the step of the change that waits for its time
    Connections listening_;
};
