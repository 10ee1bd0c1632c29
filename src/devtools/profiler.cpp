/*
 * Hangs a node on the top of the stage whose callback collects the real length of each frame until
 * the time is up, then shows the sorted figures and removes the node. The callback keeps
 * references to the clock and the platform, so both must outlive the measurement.
 */
#include "devtools/profiler.h"

#include <fmt/format.h>

#include <algorithm>
#include <numeric>
#include <utility>
#include <vector>

#include "core/clock.h"
#include "engine/node/node.h"
#include "engine/node/stage.h"
#include "platform/native.h"

namespace {

std::string summaryOf(const std::string& name, std::vector<double> frames) {
    std::ranges::sort(frames);
    const double total = std::accumulate(frames.begin(), frames.end(), 0.0);
    return fmt::format("{}\r\n帧数：{}\r\n平均：{:.2f} ms\r\n99%：{:.2f} ms\r\n最长：{:.2f} ms\r\n", name,
                       frames.size(), 1000 * total / static_cast<double>(frames.size()),
                       1000 * frames[frames.size() * 99 / 100], 1000 * frames.back());
}

}  // namespace

void profile(Stage& stage, const Clock& clock, Native& native, double seconds, std::string name) {
    Node& watch = stage.top().make<Node>();
    const double start = clock.steady();
    watch.eachFrame([&clock, &native, &watch, name = std::move(name), end = start + seconds, last = start,
                     frames = std::vector<double>()](double) mutable {
        const double now = clock.steady();
        // The first frame counts from the call of profile() itself, so summaryOf() gets at least
        // one entry to divide by.
        frames.push_back(now - std::exchange(last, now));
        if (now < end) return;
        native.showMsgBox("测试结果", summaryOf(name, frames));
        watch.removeFromParent();
    });
}
