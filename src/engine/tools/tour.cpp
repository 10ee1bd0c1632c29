/*
 * Plays a script against a stage, line by line, and stops at the first step that fails. The first
 * word of a line picks a method from a table or else goes to the host as a command of its own.
 * Gestures turn names into points, touch the stage there and let the host pass time between
 * touches, so that the stage sees them spread over frames. A failed step throws, and the loop over
 * the lines turns that into the result.
 */
#include "engine/tools/tour.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <map>
#include <sstream>
#include <stdexcept>

#include "engine/node/stage.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "engine/widget/text_field.h"

namespace {

using Words = TourWords;
// In seconds: the length of a frame, and how long a wait lasts when the step has no "within".
constexpr double frame = 1.0 / 60, patience = 20;

// The whole word has to be a number: "12" is one, "12px" is not and can still be a name.
std::optional<float> asNumber(const std::string& word) {
    float number = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    if (error != std::errc() || end != word.data() + word.size()) return std::nullopt;
    return number;
}

// The line from one of its words on, with the spaces as they were written.
std::string fromWord(const std::string& line, std::size_t word) {
    // Each turn goes to the next blank and from there to the next word: word 1 of "type a  b" is
    // "a  b". When the words run out, npos carries through to the end and gives an empty text.
    std::size_t at = line.find_first_not_of(" \t");
    for (; word > 0; --word) at = line.find_first_not_of(" \t", line.find_first_of(" \t", at));
    return at == line.npos ? "" : line.substr(at);
}

// "in 0.5" anywhere in the step.
float after(const Words& words, std::string_view key, float otherwise) {
    // "drag a to b in 0.5" gives 0.5 for "in". Without the key the default holds; a key with no
    // number behind it fails the step.
    const auto found = std::ranges::find(words, key);
    return found == words.end() ? otherwise : tourNumber(words, found - words.begin() + 1);
}

// A hidden node hides everything below it. A node is added before its children, and children go by
// rising depth, so that what lies further in front comes later in `found`.
void collectShown(Node& node, std::string_view name, std::vector<Widget*>& found) {
    if (!node.visible()) return;
    if (auto* widget = dynamic_cast<Widget*>(&node); widget && node.name == name) found.push_back(widget);
    // A copy is sorted, so the node's own order of children stays as it is; equal depths keep that
    // order.
    std::vector<Node*> children;
    for (const auto& child : node.children()) children.push_back(child.get());
    std::ranges::stable_sort(children, {}, &Node::depth);
    for (Node* child : children) collectShown(*child, name, found);
}

struct Step {
    std::string name;
    // 0 means that no row was asked for.
    int row = 0;  // of a list, from 1
};

// "shop/list[3]/buy" becomes shop with row 0, list with row 3 and buy with row 0. Brackets without
// a number also give row 0.
std::vector<Step> stepsOf(std::string_view path) {
    std::vector<Step> steps;
    std::istringstream parts{std::string(path)};
    for (std::string part; std::getline(parts, part, '/');) {
        const auto bracket = part.find('[');
        steps.push_back(
            {part.substr(0, bracket), bracket == std::string::npos ? 0 : std::atoi(part.c_str() + bracket + 1)});
    }
    return steps;
}

// Keeps nothing but the host, so no step depends on what an earlier one left here.
class Tourist {
public:
    explicit Tourist(TourHost host) : host_(std::move(host)) {}

    // Empty lines and comments return early, without the host's check. The host's own commands get
    // the words as written; the built-in steps get them with their meanings put in, and the raw
    // line for texts whose spaces matter.
    void play(const std::string& line) {
        std::istringstream stream(line);
        const Words words{std::istream_iterator<std::string>(stream), {}};
        if (words.empty() || words[0].starts_with('#')) return;
        if (const auto known = verbs().find(words[0]); known != verbs().end())
            (this->*known->second)(withMeanings(words), line);
        else if (!host_.command || !host_.command(words))
            throw TourFailure(fmt::format("there is no step \"{}\"", words[0]));
        if (host_.check) host_.check();
    }

private:
    using Verb = void (Tourist::*)(const Words&, const std::string&);
    // One signature for all steps lets a single call serve them, even those that ignore an
    // argument.
    static const std::map<std::string, Verb>& verbs() {
        static const std::map<std::string, Verb> all{
            {"wait", &Tourist::wait},       {"tap", &Tourist::tap},         {"hold", &Tourist::hold},
            {"drag", &Tourist::drag},       {"pinch", &Tourist::pinch},     {"type", &Tourist::type},
            {"wheel", &Tourist::wheel},     {"back", &Tourist::back},       {"expect", &Tourist::expect},
            {"picture", &Tourist::picture}, {"double", &Tourist::doubleTap}};
        return all;
    }

    // Every word goes through here, numbers and keywords too, so the host has to give back
    // unchanged whatever it has no meaning for.
    Words withMeanings(Words words) const {
        if (host_.meaning) std::ranges::transform(words, words.begin(), host_.meaning);
        return words;
    }

    void pass(double seconds) { host_.pass(seconds); }

    // A widget wins over a target of the host with the same name.
    std::optional<Target> find(const std::string& name) {
        if (Widget* widget = shownWidget(host_.stage(), name)) return targetOf(*widget);
        return host_.target ? host_.target(name) : std::nullopt;
    }

    // A target that is known but has no box at the moment counts as not shown.
    bool isShown(const std::string& name) {
        const auto target = find(name);
        return target && target->box();
    }

    Vec2 placeOf(const std::string& name) {
        const auto target = find(name);
        const auto box = target ? target->box() : std::nullopt;
        if (!box) throw TourFailure(fmt::format("{} isn't shown", name));
        return box->centre();
    }

    // A point ("640 360") or a target; `at` moves past it.
    Vec2 place(const Words& words, std::size_t& at) {
        if (at >= words.size()) throw TourFailure("a place is missing");
        // The first word alone decides: after a number a second one has to follow, or the step
        // fails. A point moves `at` by two, a name by one.
        if (asNumber(words[at])) {
            at += 2;
            return {tourNumber(words, at - 2), tourNumber(words, at - 1)};
        }
        return placeOf(words[at++]);
    }

    // Fails unless the finger has gone down on the widget that was meant, or on something in or around it.
    void mustHold(const std::string& name) {
        // A bare point, or a name that only the host knows, has no widget to compare with and
        // passes.
        const Widget* meant = asNumber(name) ? nullptr : shownWidget(host_.stage(), name);
        const auto owner = host_.stage().touchOwner(0);
        if (!meant || (owner && (owner->isBelow(*meant) || meant->isBelow(*owner)))) return;
        // The finger is taken away before the step fails, so it doesn't stay down on the stage.
        host_.stage().touchCancel(0);
        if (!owner) throw TourFailure(fmt::format("nothing takes a finger on {}", name));
        throw TourFailure(
            fmt::format("{} lies over {}", owner->name.empty() ? "something without a name" : owner->name, name));
    }

    // Takes "wait 2", "wait for X within 5" and "wait until X is gone".
    void wait(const Words& words, const std::string&) {
        if (words.size() > 1 && asNumber(words[1])) return pass(tourNumber(words, 1));
        if (words.size() < 3) throw TourFailure("wait for what?");
        const bool wanted = words[1] == "for";
        if (!wanted && (words[1] != "until" || std::ranges::count(words, "gone") == 0))
            throw TourFailure("one waits \"for X\" or \"until X is gone\"");
        // The test comes before the first frame, so a wait for what is already there takes no
        // time. `waited` grows only after the body, so the frame that is played and the time that
        // is added have the same length.
        for (double waited = 0, atMost = after(words, "within", patience); waited < atMost;
             waited += patientStep(waited)) {
            if (isShown(words[2]) == wanted) return;
            host_.step(patientStep(waited));
        }
        throw TourFailure(fmt::format("{} {}", words[2], wanted ? "has not come" : "is still there"));
    }

    // Waits while this tap would count as the second half of a double tap: a player who means two taps looks in
    // between.
    void fingerDown(Vec2 at) {
        while (host_.stage().isStrayTap(at)) pass(frame);
        host_.stage().touchDown(0, at);
    }

    // The owner of the finger is checked right after it goes down, before any time passes. The two
    // frames at the end let the tap take effect before the next step looks.
    void press(const std::string& name, Vec2 at, double seconds) {
        fingerDown(at);
        mustHold(name);
        pass(seconds);
        host_.stage().touchUp(0);
        pass(2 * frame);
    }

    void tap(const Words& words, const std::string&) {
        std::size_t next = 1;
        const Vec2 at = place(words, next);
        press(words[1], at, 3 * frame);
    }

    void doubleTap(const Words& words, const std::string&) {
        if (words.size() < 3 || words[1] != "tap") throw TourFailure("one says \"double tap X\"");
        std::size_t next = 2;
        const Vec2 at = place(words, next);
        press(words[2], at, 3 * frame);
        pass(6 * frame);
        // Not through fingerDown, which would wait until this no longer counts as a second tap.
        // Between the two taps lie 2 frames from press and 6 from here, about 0.13 seconds.
        host_.stage().touchDown(0, at);
        pass(3 * frame);
        host_.stage().touchUp(0);
        pass(2 * frame);
    }

    void hold(const Words& words, const std::string&) {
        std::size_t next = 1;
        const Vec2 at = place(words, next);
        // "hold X 2" holds for two seconds; without a number it is one.
        press(words[1], at, next < words.size() ? tourNumber(words, next) : 1);
    }

    void move(int finger, Vec2 from, Vec2 to, double share) {
        host_.stage().touchMove(finger, from + (to - from) * static_cast<float>(share));
    }

    void drag(const Words& words, const std::string&) {
        std::size_t next = 1;
        const Vec2 from = place(words, next);
        if (next >= words.size() || words[next] != "to") throw TourFailure("drag to where?");
        // The increment skips the word "to".
        const Vec2 to = place(words, ++next);
        // The usual 0.3 seconds make 18 frames. There are at least two, so that even the shortest
        // drag passes a point on its way.
        const int frames = std::max(2, static_cast<int>(after(words, "in", 0.3f) / frame));
        fingerDown(from);
        for (int i = 1; i <= frames; ++i) {
            host_.step(frame);
            move(0, from, to, static_cast<double>(i) / frames);
        }
        // The last move has reached the goal exactly; it gets a frame of its own before the finger
        // lifts.
        pass(frame);
        host_.stage().touchUp(0);
        pass(frame);
    }

    void pinch(const Words& words, const std::string&) {
        std::size_t next = 1;
        const Vec2 middle = place(words, next);
        // The numbers are distances between the fingers, and each finger goes half the way: from
        // 100 to 300 moves them from 50 to 150 on either side of the middle.
        const Vec2 from{after(words, "from", 100) / 2, 0}, to{after(words, "to", 300) / 2, 0};
        constexpr int frames = 20;
        host_.stage().touchDown(0, middle - from);
        host_.stage().touchDown(1, middle + from);
        for (int i = 1; i <= frames; ++i) {
            host_.step(frame);
            move(0, middle - from, middle - to, static_cast<double>(i) / frames);
            move(1, middle + from, middle + to, static_cast<double>(i) / frames);
        }
        host_.stage().touchUp(0);
        host_.stage().touchUp(1);
        pass(frame);
    }

    void wheel(const Words& words, const std::string&) {
        std::size_t next = 1;
        const Vec2 at = place(words, next);
        // One word stands between the place and the amount and is passed over unread.
        host_.stage().wheel(at, tourNumber(words, next + 1));
        pass(frame);
    }

    // Taken from the raw line, so the spaces inside the text stay and no word is replaced by its
    // meaning.
    void type(const Words&, const std::string& line) {
        host_.stage().textTyped(fromWord(line, 1));
        pass(frame);
    }

    void back(const Words&, const std::string&) {
        host_.stage().pressBack();
        pass(frame);
    }

    // Other kinds of widget count as having an empty text.
    static std::string textOf(const Widget& widget) {
        if (const auto* label = dynamic_cast<const Label*>(&widget)) return label->text();
        if (const auto* field = dynamic_cast<const TextField*>(&widget)) return field->text();
        if (const auto* button = dynamic_cast<const Button*>(&widget)) return button->title();
        return {};
    }

    void expect(const Words& words, const std::string& line) {
        if (words.size() < 3) throw TourFailure("expect what?");
        const std::string& name = words[1];
        // Comes before the search for a widget, since these two also work for the host's targets
        // and for what isn't there at all.
        if (words[2] == "shown" || words[2] == "hidden") {
            if (isShown(name) != (words[2] == "shown")) throw TourFailure(fmt::format("{} isn't {}", name, words[2]));
            return;
        }
        const Widget* widget = shownWidget(host_.stage(), name);
        if (!widget) throw TourFailure(fmt::format("{} isn't shown", name));
        const std::map<std::string, bool> states{
            {"gray", widget->gray()}, {"enabled", widget->enabled()}, {"disabled", !widget->enabled()}};
        // A state's name is taken before a text: "expect X gray" asks for the state, "expect X
        // contains gray" for the text.
        if (const auto state = states.find(words[2]); state != states.end()) {
            if (!state->second) throw TourFailure(fmt::format("{} isn't {}", name, words[2]));
            return;
        }
        const bool part = words[2] == "contains";
        // The wanted text is the rest of the line: "expect title Round 2" compares with "Round 2",
        // while after "contains" it starts one word later.
        const std::string wanted = fromWord(line, part ? 3 : 2), shown = textOf(*widget);
        if (part ? shown.find(wanted) == std::string::npos : shown != wanted)
            throw TourFailure(fmt::format("{} says \"{}\", not \"{}\"", name, shown, wanted));
    }

    void picture(const Words& words, const std::string&) {
        if (words.size() < 2) throw TourFailure("the picture needs a name");
        if (!host_.picture || !host_.picture(words[1])) throw TourFailure("the picture could not be taken");
    }

    TourHost host_;
};

}  // namespace

// A word that is missing and one that isn't a number fail alike.
float tourNumber(const TourWords& words, std::size_t at) {
    const auto value = at < words.size() ? asNumber(words[at]) : std::nullopt;
    if (!value) throw TourFailure("a number is missing");
    return *value;
}

// Each part of the path is searched below the widget that the part before it found. Null as soon
// as one part finds nothing, and for an empty path.
Widget* shownWidget(Stage& stage, std::string_view path) {
    Node* below = nullptr;
    for (const auto& [name, row] : stepsOf(path)) {
        std::vector<Widget*> found;
        if (below) {
            collectShown(*below, name, found);
        } else {
            if (stage.scene()) collectShown(*stage.scene(), name, found);
            // Searched after the scene, so that its widgets come later in `found` and win over
            // those of the scene.
            collectShown(stage.top(), name, found);
        }
        if (found.empty()) return nullptr;
        // The first name takes the front-most match; a later one takes the first below its parent.
        Widget* widget = below ? found.front() : found.back();
        if (row > 0) {
            auto* list = dynamic_cast<ListView*>(widget);
            // Rows count from 1 in a path and from 0 in the list. A row asked of anything but a
            // list gives null.
            widget = list ? list->row(static_cast<std::size_t>(row) - 1) : nullptr;
            if (!widget) return nullptr;
        }
        below = widget;
    }
    return dynamic_cast<Widget*>(below);
}

TourResult playTour(std::string_view steps, TourHost host) {
    Tourist tourist(std::move(host));
    std::istringstream lines{std::string(steps)};
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        // Empty lines and comments count too, so the number fits the script as written.
        ++number;
        while (!line.empty() && std::isspace(static_cast<unsigned char>(line.back()))) line.pop_back();
        try {
            // A runtime_error from one of the host's functions ends the tour in the same way as a
            // failed step; other exceptions go on to the caller.
            tourist.play(line);
        } catch (const std::runtime_error& failure) {
            return {number, fmt::format("{}: {}", line, failure.what())};
        }
    }
    return {};
}
