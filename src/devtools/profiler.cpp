#include "devtools/profiler.h"

#include <fmt/format.h>

#include <algorithm>
#include <memory>
#include <numeric>
#include <utility>
#include <vector>

#include "core/clock.h"
#include "engine/node/node.h"
#include "engine/node/stage.h"
#include "host.h"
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

void profile(Host& host, double seconds, std::string name) {
    Node& watch = host.stage.top().make<Node>();
    const double start = host.clock.steady();
    watch.eachFrame([&host, &watch, name = std::move(name), end = start + seconds, last = start,
                     frames = std::vector<double>()](double) mutable {
        const double now = host.clock.steady();
        frames.push_back(now - std::exchange(last, now));
        if (now < end) return;
        host.native.showMsgBox("测试结果", summaryOf(name, frames));
        watch.removeFromParent();
    });
}
