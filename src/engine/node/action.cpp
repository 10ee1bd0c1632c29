// Actions that happen at once, and those made of others.
#include "engine/node/action.h"

#include <algorithm>

#include "engine/node/action_run.h"
#include "engine/node/node.h"

namespace {
// Runs a function once and takes no time. There is nothing to ease, so eased() returns the same
// body; for shared_from_this to work, a Deed must be owned by a shared_ptr, as deed() sees to.
struct Deed : Action::Body, std::enable_shared_from_this<Deed> {
    std::function<void(Node&)> function;

    explicit Deed(std::function<void(Node&)> f) : function(std::move(f)) {}
    std::unique_ptr<ActionRun> start() const override;
    Action eased(Ease, float) const override { return Action(shared_from_this()); }
};

class DeedRun : public ActionRun {
public:
    // Keeps a reference, not a copy, so the body must outlive the run. The same holds for runs of
    // other bodies.
    explicit DeedRun(const Deed& deed) : deed_(deed) {}
    void restart() override {}
    // Leaves the time untouched and ends at once, so whatever follows in a sequence still happens
    // in the same frame.
    bool advance(Node& node, ActionTime&) override {
        deed_.function(node);
        return true;
    }

private:
    const Deed& deed_;
};

std::unique_ptr<ActionRun> Deed::start() const { return std::make_unique<DeedRun>(*this); }

struct Parts : Action::Body {
    std::vector<Action> parts;

    explicit Parts(std::vector<Action> p) : parts(std::move(p)) {}
    std::vector<Action> easedParts(Ease ease, float rate) const {
        std::vector<Action> result;
        for (const Action& part : parts) result.push_back(part.eased(ease, rate));
        return result;
    }
    // Makes the runs of all parts up front, in order; a repetition then restarts them instead of
    // making new ones.
    std::vector<std::unique_ptr<ActionRun>> startParts() const {
        std::vector<std::unique_ptr<ActionRun>> runs;
        for (const Action& part : parts) runs.push_back(part.body().start());
        return runs;
    }
};

class SequenceRun : public ActionRun {
public:
    explicit SequenceRun(const Parts& sequence) : steps_(sequence.startParts()) {}

    void restart() override {
        current_ = 0;
        for (auto& step : steps_) step->restart();
    }

    // Time that a step leaves over goes to the next one within the same frame: of 0.1 seconds, a
    // step that needs 0.04 leaves 0.06. This keeps a chain of short steps from losing time at each
    // join. An empty sequence ends at once.
    bool advance(Node& node, ActionTime& time) override {
        while (current_ < steps_.size()) {
            if (!steps_[current_]->advance(node, time)) return false;
            ++current_;
            // A step may have stopped the actions or taken the node away, so the next one mustn't
            // touch it. This returns false even after the last step.
            if (time.halted()) return false;
        }
        return true;
    }

private:
    std::vector<std::unique_ptr<ActionRun>> steps_;
    std::size_t current_ = 0;
};

class TogetherRun : public ActionRun {
public:
    explicit TogetherRun(const Parts& parts) : parts_(parts.startParts()), ended_(parts_.size()) {}

    void restart() override {
        // Ended parts are skipped in advance(), so without this a second round would do nothing.
        ended_.assign(ended_.size(), false);
        for (auto& part : parts_) part->restart();
    }

    // Each part gets its own copy of the frame's time, since they run side by side. What is left
    // for the next action is the least that a part leaves: needs of 0.03 and 0.06 out of 0.1 leave
    // 0.07 and 0.04, so 0.04 goes on. A part still running leaves 0. Parts that ended in earlier
    // frames no longer count.
    bool advance(Node& node, ActionTime& time) override {
        double left = time.left;
        for (std::size_t i = 0; i < parts_.size(); ++i) {
            if (ended_[i]) continue;
            ActionTime own = time;
            ended_[i] = parts_[i]->advance(node, own);
            left = std::min(left, ended_[i] ? own.left : 0);
            if (time.halted()) return false;
        }
        time.left = left;
        return std::ranges::find(ended_, false) == ended_.end();
    }

private:
    std::vector<std::unique_ptr<ActionRun>> parts_;
    std::vector<bool> ended_;
};

struct Sequence : Parts {
    using Parts::Parts;
    std::unique_ptr<ActionRun> start() const override { return std::make_unique<SequenceRun>(*this); }
    // Each step is eased by itself, so the speed changes within every step and not over the whole
    // sequence.
    Action eased(Ease ease, float rate) const override { return sequence(easedParts(ease, rate)); }
};

struct Together : Parts {
    using Parts::Parts;
    std::unique_ptr<ActionRun> start() const override { return std::make_unique<TogetherRun>(*this); }
    Action eased(Ease ease, float rate) const override { return together(easedParts(ease, rate)); }
};

struct Repetition : Action::Body {
    Action action;

    explicit Repetition(Action a) : action(std::move(a)) {}
    std::unique_ptr<ActionRun> start() const override;
    Action eased(Ease ease, float rate) const override { return repeatForever(action.eased(ease, rate)); }
};

class RepetitionRun : public ActionRun {
public:
    explicit RepetitionRun(const Repetition& repetition) : round_(repetition.action.body().start()) {}

    void restart() override { round_->restart(); }

    // Never returns true, so nothing after it in a sequence is reached. Left-over time flows into
    // the next round: with 0.1 seconds and a round of 0.04, two rounds end and the third begins
    // with 0.02.
    bool advance(Node& node, ActionTime& time) override {
        while (true) {
            const double before = time.left;
            if (!round_->advance(node, time)) return false;
            // Restarts before the checks below, so the next frame finds a fresh round whichever of
            // them leaves the loop.
            round_->restart();
            const bool tookNoTime = time.left == before;  // it would stay in this frame for ever
            if (time.halted() || tookNoTime || time.left <= 0) return false;
        }
    }

private:
    std::unique_ptr<ActionRun> round_;
};

std::unique_ptr<ActionRun> Repetition::start() const { return std::make_unique<RepetitionRun>(*this); }

Action deed(std::function<void(Node&)> function) { return Action(std::make_shared<Deed>(std::move(function))); }
}  // namespace

Action Action::eased(Ease ease, float rate) const { return body_->eased(ease, rate); }

Action call(std::function<void()> function) {
    return deed([function = std::move(function)](Node&) { function(); });
}
Action hide() {
    return deed([](Node& node) { node.setVisible(false); });
}
Action show() {
    return deed([](Node& node) { node.setVisible(true); });
}
// In a sequence, later steps don't run once the node is gone from its place, as halted() is then
// true.
Action removeSelf() {
    return deed([](Node& node) { node.removeFromParent(); });
}
Action sequence(std::vector<Action> steps) { return Action(std::make_shared<Sequence>(std::move(steps))); }
Action together(std::vector<Action> parts) { return Action(std::make_shared<Together>(std::move(parts))); }
Action repeatForever(Action action) { return Action(std::make_shared<Repetition>(std::move(action))); }
