#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "build/build_look.h"
#include "build/map_art.h"
#include "engine/draw/geometry.h"

class BuildBed;
class BuildSigns;
class Figure;
class Label;
class Node;
class PlacingMenu;
class SelectionMarks;
class Sprite;

// A building as it is seen, on every map. It shows the look that it is given, and knows no account and no server.
class BuildView {
public:
    enum Bed { Normal, Free, Taken };

    // The land says which grass grows around it.
    BuildView(MapArt& art, Node& layer, const BuildLook& look, std::string_view land = "d005");
    ~BuildView();

    void show(const BuildLook& look);  // costs nothing when nothing has changed
    const BuildLook& look() const { return look_; }

    void hide();  // with its plot, so that nothing gives it away

    void setPosition(Vec2 foot);  // the lower corner of its plot, on the layer
    Vec2 position() const { return foot_; }
    void resetZorder();        // by its place: nearer buildings cover it
    void setDepth(int depth);  // while a finger holds it

    void showBuildBed(Bed bed);  // whether it may stand here
    void setSelected(bool selected, bool labels = true);
    void showSelectionWords(bool shown);
    void setJoint(int joint);  // of a wall, see WallMap

    // The two buttons beside a building that is being placed.
    void showMenu(std::function<void(bool confirmed)> answered);
    void changeNewBuildBtnState(bool mayConfirm);
    void removeBuildCreateBtn();
    Node* confirmButton();

    std::function<void()> gather;                                  // the bubble with its goods was tapped
    void gatherAnimation(int amount);                              // a number that rises
    void playParticle();                                           // its goods fly out
    void playGuaAni(int facing);                                   // a weapon looks around
    void removeBuildEndAni(int gems, std::function<void()> gone);  // it is cleared away

    // In a fight.
    void playActAnimation(int facing);  // its weapon, or who stands on it, shoots
    void playMovement(std::string_view movement);
    void setTint(Color tint);
    void showFence(bool shown);

    void showGuidePanel(float scale = 0.5f);  // an arrow that bounces on it
    void hideGuidePanel();

    Node& root() { return *root_; }  // its place is the foot

private:
    std::shared_ptr<Node> body() const;  // its wall or figure; none for what can't be seen
    void makeFigure();
    void startPulse();  // of what is selected
    void playFigure();
    void showLights();
    void showClan();
    void standOnTower();
    Label& addNumber(int number, Vec2 fromFoot);  // in front of all buildings

    MapArt& art_;
    Node& layer_;
    BuildLook look_;
    Vec2 foot_;
    int joint_ = 0;
    bool held_ = false;
    std::shared_ptr<Node> root_;
    std::shared_ptr<Sprite> wall_;    // walls are single pictures,
    std::shared_ptr<Figure> figure_;  // all others are figures
    std::shared_ptr<Figure> guard_;   // who stands on a tower
    std::shared_ptr<Figure> fence_, lights_;
    std::shared_ptr<Node> flag_;
    std::unique_ptr<BuildBed> bed_;
    std::unique_ptr<BuildSigns> signs_;
    std::unique_ptr<SelectionMarks> marks_;
    std::unique_ptr<PlacingMenu> menu_;
};
