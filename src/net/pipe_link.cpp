/*
 * Two in-memory queues joined crosswise serve as a connection within one process. What one end
 * sends lands in the lane that the other end polls, and both ends share ownership of the lanes.
 */
#include "net/link.h"

#include <deque>

namespace {
struct Lane {
    std::deque<std::string> packets;
    bool closed = false;
};

class PipeLink : public Link {
public:
    PipeLink(std::shared_ptr<Lane> in, std::shared_ptr<Lane> out) : in_(std::move(in)), out_(std::move(out)) {}
    ~PipeLink() override { close(); }

    void send(std::string packet) override {
        if (state() == State::Open) out_->packets.push_back(std::move(packet));
    }
    void poll(std::vector<std::string>& packets) override {
        for (std::string& packet : in_->packets) packets.push_back(std::move(packet));
        in_->packets.clear();
    }
    State state() const override {
        // After the other end closes, this one stays open until the packets left in its lane are
        // polled.
        const bool over = closed_ || (in_->closed && in_->packets.empty());
        return over ? State::Closed : State::Open;
    }
    void close() override { closed_ = out_->closed = true; }

private:
    std::shared_ptr<Lane> in_, out_;
    bool closed_ = false;
};
}  // namespace

std::pair<std::unique_ptr<Link>, std::unique_ptr<Link>> makePipe() {
    // Each lane is one end's `in_` and the other's `out_`.
    const auto there = std::make_shared<Lane>(), back = std::make_shared<Lane>();
    return {std::make_unique<PipeLink>(back, there), std::make_unique<PipeLink>(there, back)};
}
