#include "devtools/tours/game_tour.h"

#include <fmt/format.h>

GameTour::GameTour(const LocalPlayOptions& options) : play(options) {
    addAccountSteps(*this);
    addBattleSteps(*this);
    addCardSteps(*this);
    addChoreSteps(*this);
    addExpeditionSteps(*this);
    addGuideSteps(*this);
    addMailSteps(*this);
    addWarSteps(*this);
    addVillageNames(*this);
}

TourResult GameTour::run(std::string_view steps, std::function<bool(const std::string&)> picture) {
    const auto check = [this] {
        if (!play.errors.empty()) throw TourFailure("the game has caught an error: " + play.errors.front());
    };
    return playTour(steps, {.stage = [this]() -> Stage& { return client->stage; },
                            .step = [this](double seconds) { play.step(seconds); },
                            .pass = [this](double seconds) { play.pass(seconds); },
                            .picture = std::move(picture),
                            .target = [this](const std::string& name) { return target(name); },
                            .command = [this](const TourWords& words) { return command(words); },
                            .meaning = [this](const std::string& word) { return meaningOf(word); },
                            .check = check});
}

// The step with the most words in common: "join clan war" before "join clan".
bool GameTour::command(const TourWords& words) {
    for (auto end = words.end(); end != words.begin(); --end) {
        const auto step = steps_.find(fmt::format("{}", fmt::join(words.begin(), end, " ")));
        if (step == steps_.end()) continue;
        step->second(TourWords(end, words.end()));
        return true;
    }
    return false;
}

std::optional<Target> GameTour::target(const std::string& name) {
    SceneView* scene = game().Manager ? game().Manager->currentScene() : nullptr;
    if (auto named = scene ? scene->targetNamed(name) : std::nullopt) return named;
    for (const Finder& finder : finders_)
        if (auto found = finder(name)) return found;
    return std::nullopt;
}

// Each name of a path may be an alias: "action:upgrade/lbl_top".
std::string GameTour::meaningOf(const std::string& word) const {
    const auto slash = word.find('/');
    if (slash != word.npos) return meaningOf(word.substr(0, slash)) + '/' + meaningOf(word.substr(slash + 1));
    const auto alias = aliases_.find(word);
    return alias == aliases_.end() ? word : alias->second;
}
