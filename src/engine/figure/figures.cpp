// Figure files: which movements a figure has, and of which frames they are made.
#include <algorithm>
#include <nlohmann/json.hpp>

#include "core/io/files.h"
#include "core/log.h"
#include "engine/figure/figure.h"
#include "engine/figure/figure_art.h"

namespace {
using Json = nlohmann::json;

Vec2 readPlace(const Json& pair) { return {pair.at(0).get<float>(), pair.at(1).get<float>()}; }

// Keys that are left out take their defaults. A value of the wrong type throws, which load()
// catches and reports as a damaged file.
MovementPlan readMovement(const Json& source) {
    MovementPlan plan;
    // Figure::update() divides by this, so it must stay above zero: a 0 in the file becomes 0.1,
    // ten seconds a frame.
    plan.fps = std::clamp(source.value("fps", 10.0), 0.1, 120.0);
    plan.loop = source.value("loop", true);
    plan.frames = source.value("frames", std::vector<std::string>{});
    plan.under = source.value("under", "");
    for (const Json& place : source.value("at", Json::array())) plan.at.push_back(readPlace(place));
    // Kept in a variable because items() only refers to its object; a temporary would be gone
    // before the loop runs.
    const Json events = source.value("events", Json::object());
    // The keys are frame numbers written as text: {"3": "ActEnd"} tells "ActEnd" on frame 3. A key
    // that does not begin with a number makes stoi throw.
    for (const auto& [frame, event] : events.items())
        plan.events.push_back({std::stoi(frame), event.get<std::string>()});
    return plan;
}

FigurePlan readFigure(const Json& source, float scale) {
    FigurePlan plan;
    plan.scale = scale;
    const Vec2 size = readPlace(source.at("size"));
    plan.size = {size.x, size.y};
    for (const auto& [name, movement] : source.at("movements").items())
        plan.movements.emplace(name, readMovement(movement));
    return plan;
}

std::shared_ptr<const FigurePlan> standInPlan(Size size) {
    // With no movements in the plan, FigureArt answers every name with its missing movement, drawn
    // in this size.
    return std::make_shared<const FigurePlan>(FigurePlan{.size = size, .scale = 1, .movements = {}});
}
}  // namespace

bool Figures::load(std::string_view file) {
    // An entry here marks a file as read. Failures leave none, so a later call tries the file
    // again.
    if (const auto known = sheetsOfFile_.find(file); known != sheetsOfFile_.end()) return true;
    const auto text = files_.read(file);
    if (!text) {
        logOnce(file, "no figure file {}", file);
        return false;
    }
    try {
        const Json document = Json::parse(*text);
        const float scale = document.value("scale", 1.0f);
        ByName<std::shared_ptr<const FigurePlan>> read;  // all or nothing
        for (const auto& [name, figure] : document.at("figures").items())
            read.emplace(name, std::make_shared<const FigurePlan>(readFigure(figure, scale)));
        // The sheets are read before plans_ is touched: if they are of the wrong type this throws,
        // and no figure of the file becomes known.
        sheetsOfFile_.emplace(file, document.value("sheets", std::vector<std::string>{}));
        // A later file replaces a plan of the same name. Art that is already in use holds its own
        // pointer and keeps the old plan.
        for (auto& [name, plan] : read) plans_.insert_or_assign(name, std::move(plan));
        return true;
    } catch (const std::exception& error) {
        logOnce(file, "damaged figure file {}: {}", file, error.what());
        return false;
    }
}

std::vector<std::shared_ptr<const Sheet>> Figures::preload(std::string_view file) {
    std::vector<std::shared_ptr<const Sheet>> sheets;
    if (!load(file)) return sheets;
    // The entry must exist, as load() returns true only when it has found or made one.
    for (const std::string& name : sheetsOfFile_.find(file)->second)
        if (auto sheet = pictures_.sheet(name, true)) sheets.push_back(std::move(sheet));
    return sheets;
}

std::shared_ptr<Figure> Figures::make(std::string_view name, Size standIn) {
    // The table holds only weak pointers, so the figures themselves keep the art alive. When the
    // last one is gone, lock() gives null and the art is made anew.
    auto& shared = art_[std::string(name)];
    auto art = shared.lock();
    if (!art) {
        const auto plan = plans_.find(name);
        // `standIn` counts only when the art is made: as long as a figure of an unknown name
        // lives, further ones share its first size.
        if (plan == plans_.end()) logOnce(name, "no figure {}", name);
        art = std::make_shared<FigureArt>(std::string(name), plan == plans_.end() ? standInPlan(standIn) : plan->second,
                                          pictures_);
        shared = art;
    }
    auto figure = std::make_shared<Figure>(std::move(art));
    figure->name = name;
    return figure;
}

std::shared_ptr<Figure> Figures::makeFrom(std::string_view path) {
    // The result is not needed: if the file fails, make() uses a plan already known by that name
    // or the plain shape.
    load(std::string(path) + ".ExportJson");
    // Without a slash rfind() gives npos, and npos + 1 is 0, so the whole path is the name.
    return make(path.substr(path.rfind('/') + 1));
}
