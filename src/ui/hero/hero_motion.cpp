#include "ui/hero/hero_motion.h"

#include <cmath>
#include <functional>

#include "engine/node/action.h"
#include "engine/widget/progress_bar.h"
#include "game.h"
#include "magic/effect.h"

namespace {

constexpr std::string_view coming = "come", going = "go", filling = "fill";
constexpr float turnOfTheOther = 0.5f, fadeSeconds = 0.3f, slideSeconds = 0.5f;

// `pose` puts the node between out (0) and in (1).
struct Passage {
    float seconds = 0;
    Ease in = Ease::Linear, out = Ease::Linear;
    std::function<void(Node&, float)> pose;
};

void pass(Node& node, bool shown, Pace pace, const Passage& passage) {
    if (pace == Pace::Moving && shown == (node.visible() && !node.running(going))) return;
    node.stop(coming);
    node.stop(going);
    if (pace == Pace::AtOnce) {
        passage.pose(node, shown ? 1 : 0);
        node.setVisible(shown);
        return node.pauseTouches(!shown);
    }
    node.pauseTouches(true);
    if (!shown) {
        const auto backwards = [pose = passage.pose](Node& moved, float part) { pose(moved, 1 - part); };
        return node.run(sequence({follow(passage.seconds, backwards).eased(passage.out), hide()}), going);
    }
    passage.pose(node, 0);
    node.setVisible(true);
    node.run(sequence({delay(turnOfTheOther), follow(passage.seconds, passage.pose).eased(passage.in),
                       call([&node] { node.pauseTouches(false); })}),
             coming);
}

}  // namespace

void fadeZone(Node& zone, bool shown, Pace pace) {
    pass(zone, shown, pace, {.seconds = fadeSeconds, .pose = [](Node& node, float part) { node.setOpacity(part); }});
}

void slideZone(Node& zone, bool shown, Pace pace) {
    const auto lift = [](Node& node, float part) {
        node.setPosition({node.position().x, node.size().height * (node.anchor().y + part - 1)});
    };
    pass(zone, shown, pace, {slideSeconds, Ease::BackOut, Ease::BackIn, lift});
}

void growButton(Node& button, bool shown, Pace pace) {
    pass(button, shown, pace,
         {fadeSeconds, Ease::BackOut, Ease::BackIn, [](Node& node, float part) { node.setScale(part); }});
}

void fillBar(ProgressBar& bar, double percent) {
    const float from = bar.percent(), to = static_cast<float>(percent);
    bar.stop(filling);
    if (!bar.shownOnStage()) return bar.setPercent(to);
    const auto fill = [&bar, from, to](Node&, float part) { bar.setPercent(std::lerp(from, to, part)); };
    bar.run(follow(fadeSeconds, fill).eased(Ease::Out), filling);
}

void playOver(Game& game, Node& place, std::string_view effect, float scale, int depth) {
    MapArt art{game.host.files, game.host.pictures, game.host.ui, game.host.figures};
    const Vec2 middle{place.size().width / 2, place.size().height / 2};
    playEffect(art, effect.substr(0, effect.rfind(".ExportJson")),
               {.parent = place, .at = middle, .depth = depth, .scale = scale});
}
