#pragma once

#include <memory>
#include <utility>
#include <vector>

// What a signal or timer keeps for one listener. `on` ends with the listener's Connection: the callback isn't called
// again, not even later in a call that is under way.
struct Listening {
    bool on = true;
};

// A listener hears as long as its Connection lives. Keep it in the object that the callback uses.
class [[nodiscard]] Connection {
public:
    Connection() = default;
    explicit Connection(std::shared_ptr<Listening> listening) : listening_(std::move(listening)) {}
    Connection(Connection&&) = default;
    Connection& operator=(Connection&& other) noexcept {
        auto next = std::move(other.listening_);  // taken first: disconnect() may destroy the owner of `other`
        disconnect();
        listening_ = std::move(next);
        return *this;
    }
    ~Connection() { disconnect(); }

    void disconnect() {
        const auto last = std::exchange(listening_, nullptr);
        if (last) last->on = false;
    }
    explicit operator bool() const { return listening_ && listening_->on; }

private:
    std::shared_ptr<Listening> listening_;
};

// All that one object listens to.
class Connections {
public:
    void operator+=(Connection connection) { all_.push_back(std::move(connection)); }
    void clear() { std::exchange(all_, {}).clear(); }

private:
    std::vector<Connection> all_;
};
