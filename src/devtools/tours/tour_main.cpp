/*
 * Plays one tour file from the command line and turns its outcome into an exit code. The steps are
 * read before the game is built, pictures are saved as the tour asks for them, and the captured
 * log is printed after the game has been taken down. A tour that fails and one that can't start
 * both end with 1.
 */
#include <algorithm>
#include <array>
#include <cstdlib>
#include <iostream>

#include "core/command_line.h"
#include "core/io/whole_file.h"
#include "core/log.h"
#include "devtools/tours/game_tour.h"

namespace {

constexpr std::string_view usage =
    "usage: tour FILE [--out DIR]\n"
    "Plays a tour without a screen, with a server of its own. Pictures go into DIR, by default build/tours.\n";

// The log comes at the tour's end, without the hundred lines that every start of the game writes.
class TourLog {
public:
    ~TourLog() {
        constexpr std::array routine{"register proto file", "LoadCSVFile", "cost time", "role report"};
        // A line is dropped only when it begins with one of these words, so a message that merely
        // contains them is still printed.
        for (const std::string& line : log_.lines())
            if (std::ranges::none_of(routine, [&](const char* start) { return line.starts_with(start); }))
                std::cout << line << std::endl;
    }

private:
    LogCapture log_;
};

int playTourFile(const std::string& file, const std::filesystem::path& out) {
    const auto steps = readWholeFile(file);
    if (!steps) throw std::runtime_error("there is no tour " + file);
    std::filesystem::create_directories(out);

    // Declared before the tour and so destroyed after it: lines written while the game shuts down
    // are captured as well.
    const TourLog log;
    GameTour tour;
    // Follows tour.client at the moment of the call, so the picture shows the device that the tour
    // is using by then.
    const auto savePicture = [&](const std::string& name) {
        return tour.client->display.savePicture(out / (name + ".png"));
    };
    const TourResult result = tour.run(*steps, savePicture);
    // A tour whose steps all succeed still gives 1 if a device couldn't write its pictures.
    if (result)
        return std::ranges::all_of(tour.devices, [](Client* each) { return each->display.picturesWritten(); }) ? 0 : 1;
    // Taken while the game still stands as the failed step left it.
    savePicture("failed");
    std::cerr << file << ':' << result.line << ": " << result.reason << '\n';
    return 1;
}

}  // namespace

int main(int count, char** arguments) try {
    const std::vector<std::string> words = wordsOfCall(count, arguments, usage, {"--out"});
    // Set before the game exists, so that no local time is worked out with the machine's own zone.
    setenv("TZ", "UTC0", 1);  // a tour meets midnight at the same step on every machine
    if (words.size() == 1) return playTourFile(words[0], "build/tours");
    if (words.size() == 3 && words[1] == "--out") return playTourFile(words[0], words[2]);
    endWithUsage(usage);
} catch (const std::exception& error) {
    std::cerr << "The tour can't run: " << error.what() << '\n';
    return 1;
}
