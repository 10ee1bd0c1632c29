#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "core/clock.h"
#include "net/link.h"

// A line on which every packet takes its time, both ways, and nothing arrives while it is stalled.
class FarLine : public Link {
public:
    struct Weather {
        double delay = 0;         // seconds, each way
        double stalledUntil = 0;  // on the steady clock
        std::function<void(const char* way, const std::string& packet)> overhears = [](auto...) {};
    };
    FarLine(std::unique_ptr<Link> link, const Clock& clock, const Weather& weather)
        : link_(std::move(link)), clock_(clock), weather_(weather) {}

    void send(std::string packet) override {
        weather_.overhears("asks", packet);
        up_.push_back({clock_.steady() + weather_.delay, std::move(packet)});
        carry();
    }
    void poll(std::vector<std::string>& packets) override {
        carry();
        for (; arrives(down_); down_.pop_front()) {
            weather_.overhears("hears", down_.front().second);
            packets.push_back(std::move(down_.front().second));
        }
    }
    // Moves what is on its way, also while the client sleeps.
    void carry() {
        for (; arrives(up_); up_.pop_front()) link_->send(std::move(up_.front().second));
        std::vector<std::string> fresh;
        link_->poll(fresh);
        for (auto& packet : fresh) down_.push_back({clock_.steady() + weather_.delay, std::move(packet)});
    }
    State state() const override { return down_.empty() ? link_->state() : State::Open; }
    void close() override { link_->close(); }

private:
    using Way = std::deque<std::pair<double, std::string>>;
    bool arrives(const Way& way) const {
        return !way.empty() && way.front().first <= clock_.steady() && weather_.stalledUntil <= clock_.steady();
    }

    std::unique_ptr<Link> link_;
    const Clock& clock_;
    const Weather& weather_;
    Way up_, down_;
};

// A fixture's base. Named before PlayedGame, it outlives the line.
struct UnderWeather {
    FarLine::Weather weather;
};
