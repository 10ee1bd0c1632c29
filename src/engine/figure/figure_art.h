#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/pictures.h"

class Figure;

// A movement as the figure file tells it.
struct MovementPlan {
    struct Event {
        int frame;
        std::string name;
    };
    double fps = 10;
    bool loop = true;
    std::vector<std::string> frames;
    std::string under;     // a picture drawn below every frame: the stand of a weapon that turns
    std::vector<Vec2> at;  // where the frames lie: one place for all, one each, or none
    std::vector<Event> events;
};

struct FigurePlan {
    Size size;
    float scale = 1;
    ByName<MovementPlan> movements;
};

struct FigureMovement {
    const MovementPlan* plan;
    std::vector<Picture> frames;
    Picture under;
    bool mirrored = false;
    Vec2 at(int frame) const;
};

// What all figures of one name share. Its pictures are found when a movement is first played and leave the memory
// with the last such figure.
class FigureArt {
public:
    FigureArt(std::string name, std::shared_ptr<const FigurePlan> plan, Pictures& pictures);
    const FigureMovement& movement(std::string_view name);
    const FigurePlan& plan() const { return *plan_; }

private:
    struct Choice {
        const MovementPlan* plan = nullptr;
        bool mirrored = false;
    };
    Choice choose(std::string_view name) const;

    std::string name_;
    std::shared_ptr<const FigurePlan> plan_;
    Pictures& pictures_;
    ByName<std::unique_ptr<FigureMovement>> movements_;  // by the name that was asked for
};

// The figure files that have been read, for the whole run.
class Figures {
public:
    Figures(const Files& files, Pictures& pictures) : files_(files), pictures_(pictures) {}

    // "res/build/b_animation/gn_b.ExportJson"; a second time does nothing. False and a log line when it is missing or
    // damaged.
    bool load(std::string_view file);
    // Begins to decode the file's sheets beside the main thread. Hold them for as long as the figures shall be at hand.
    std::vector<std::shared_ptr<const Sheet>> preload(std::string_view file);

    std::shared_ptr<Figure> make(std::string_view figure, Size standIn = {64, 64});  // unknown: a plain shape
    std::shared_ptr<Figure> makeFrom(std::string_view path);  // "res/soldier/all/army_3": army_3 from its own file

private:
    const Files& files_;
    Pictures& pictures_;
    ByName<std::vector<std::string>> sheetsOfFile_;
    ByName<std::shared_ptr<const FigurePlan>> plans_;
    ByName<std::weak_ptr<FigureArt>> art_;
};
