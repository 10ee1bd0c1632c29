#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "devtools/tours/local_play.h"
#include "engine/tools/tour.h"

// A tour of the whole game: the steps of engine/tools/tour.h, and those that features add. A feature writes its own in
// a file of this folder and gets one line in the constructor:
//     void addClanSteps(GameTour& tour) {
//         tour.addStep("join clan", [&tour](const TourWords& rest) { ... throw TourFailure("why"); });
//     }
// A scene names what can be tapped in it by `SceneView::targetNamed`.
class GameTour {
public:
    explicit GameTour(const LocalPlayOptions& options = {});

    using Step = std::function<void(const TourWords& rest)>;
    using Finder = std::function<std::optional<Target>(const std::string& name)>;
    void addStep(const std::string& firstWords, Step step) { steps_[firstWords] = std::move(step); }
    void addTargets(Finder finder) { finders_.push_back(std::move(finder)); }
    void addAlias(const std::string& word, std::string meant) { aliases_[word] = std::move(meant); }
    std::string meaningOf(const std::string& word) const;

    // An error that a client has caught fails the step that led to it.
    TourResult run(std::string_view steps, std::function<bool(const std::string& name)> picture = {});

    LocalPlay play;
    std::vector<Client*> devices{&play.client};
    Client* client = &play.client;  // whose screen the steps work on
    Game& game() const { return *client->game; }

private:
    bool command(const TourWords& words);
    std::optional<Target> target(const std::string& name);

    std::map<std::string, Step> steps_;
    std::vector<Finder> finders_;
    std::map<std::string, std::string> aliases_;
};

void addAccountSteps(GameTour& tour);
void addBattleSteps(GameTour& tour);
void addCardSteps(GameTour& tour);
void addChoreSteps(GameTour& tour);
void addExpeditionSteps(GameTour& tour);
void addGuideSteps(GameTour& tour);
void addMailSteps(GameTour& tour);
void addWarSteps(GameTour& tour);
void addVillageNames(GameTour& tour);
