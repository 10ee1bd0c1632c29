#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// Runs what a developer types into a console. A script reaches no file, process, library or game object, only what is
// offered here; it ends after its share of steps and memory.
class Script {
public:
    using Command = std::function<std::string(const std::vector<std::string>& arguments)>;

    struct Limits {
        int steps = 10'000'000;
        std::size_t bytes = 32 << 20;
    };
    struct Result {
        std::string output;  // what it printed
        std::string error;   // empty when it ran to its end
    };

    // Lets scripts call a function of the game. A thrown exception is an error of the script.
    void offer(const std::string& name, Command command) { commands_[name] = std::move(command); }

    Result run(std::string_view code) const { return run(code, Limits()); }
    Result run(std::string_view code, Limits limits) const;

private:
    std::map<std::string, Command> commands_;
};
