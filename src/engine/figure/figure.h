#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/figure/figure_art.h"
#include "engine/node/node.h"

// An animated building, unit or effect. It stands on its foot: the middle of its lower edge, which is its anchor.
// Node actions and the movement that it plays know nothing of each other.
class Figure : public Node {
public:
    explicit Figure(std::shared_ptr<FigureArt> art);

    // Plays from the start. "run6" is shown by the nearest facing that the art has. Without `loop` the art says whether
    // the movement repeats.
    void play(std::string_view movement, std::optional<bool> loop = {});
    const std::string& movement() const { return name_; }  // as it was asked for
    bool playing() const { return playing_; }
    void pause() { playing_ = false; }
    void resume() { playing_ = true; }
    void showFrame(int frame);  // from 0, and pauses there
    int frameCount() const;

    // Both handlers may play another movement, and may remove or destroy the figure.
    std::function<void(std::string_view event)> onEvent;  // "ActEnd", "RunEnd" ... as the art says
    std::function<void(std::string_view movement)> onComplete;

    void draw(Renderer& renderer) override;
    void update(double seconds) override;

private:
    bool tellEvents();  // false: the handler has started something else
    void complete();

    std::shared_ptr<FigureArt> art_;
    const FigureMovement* shown_ = nullptr;
    std::string name_;
    int frame_ = 0, plays_ = 0;
    double inFrame_ = 0;
    bool playing_ = false, loops_ = false, told_ = false;  // told_: the events of this frame have been told
};
