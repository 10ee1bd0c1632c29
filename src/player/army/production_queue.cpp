/*
 * Holds a queue of units made one after another, and reckons how far its first unit has come. One
 * start time, in milliseconds, serves the whole queue and belongs to the unit in front. A part can
 * be noted with partOf, taken out and later put back where it was. For progress, boostSpan brings
 * a boost to milliseconds, unitWork applies it and headStatus turns the result into what is shown.
 */
#include "player/army/production_queue.h"

#include <algorithm>

int ProductionQueue::numOf(int type) const {
    const auto entry = std::ranges::find(entries, type, &p_type_num::type);
    return entry == entries.end() ? 0 : entry->num;
}

void ProductionQueue::add(int type, int count, std::int64_t now) {
    // Only an empty queue starts now; otherwise the unit in front keeps its progress.
    if (entries.empty()) startTime = now;
    const auto entry = std::ranges::find(entries, type, &p_type_num::type);
    if (entry == entries.end())
        entries.push_back({type, count});
    else
        entry->num += count;
}

int ProductionQueue::take(int type, int count) {
    const auto entry = std::ranges::find(entries, type, &p_type_num::type);
    if (entry == entries.end() || count <= 0) return 0;
    const int taken = std::min(count, entry->num);
    entry->num -= taken;
    if (entry->num == 0) entries.erase(entry);
    return taken;
}

void ProductionQueue::finishHead(int count, std::int64_t now) {
    if (!entries.empty()) take(entries.front().type, count);
    // take() leaves the start alone, so it is set here for the next unit to begin at `now`.
    startTime = now;
}

ProductionQueue::Part ProductionQueue::partOf(int type, int count) const {
    // For a type that isn't queued the place is the end and the number 0, which putBack() ignores.
    const auto place = std::ranges::find(entries, type, &p_type_num::type) - entries.begin();
    return {{type, std::min(count, numOf(type))}, static_cast<std::size_t>(place), startTime};
}

void ProductionQueue::putBack(const Part& part) {
    if (part.units.num <= 0) return;
    // If units of the type are still queued, the part joins them, and its own place and start no
    // longer matter.
    if (numOf(part.units.type)) return add(part.units.type, part.units.num, startTime);
    const std::size_t place = std::min(part.place, entries.size());
    // The start belongs to the unit in front, so it returns only with a part that goes there.
    if (place == 0) startTime = part.startTime;
    entries.insert(entries.begin() + static_cast<std::ptrdiff_t>(place), part.units);
}

BoostSpan boostSpan(const Boosts& boosts, int serverId, int buildType) {
    const Boost* boost = boostOf(boosts, serverId);
    if (!boost) return {};
    return {boost->lastTime * 1000LL, boost->startTime * 1000, boostKind(buildType).seconds * 1000LL, boost->value};
}

// Reckons with the boost as it is now. When it will end before the unit is done, `duration` grows from second to
// second, at most to the time without a boost.
UnitWork unitWork(std::int64_t startTime, std::int64_t unitTime, const BoostSpan& boost, std::int64_t now) {
    const double whole = static_cast<double>(unitTime), passed = static_cast<double>(now - startTime);
    if (boost.left <= 0 || boost.start + boost.full <= startTime) return {whole, passed};

    const double before = static_cast<double>(std::max<std::int64_t>(boost.start - startTime, 0));
    const double left = static_cast<double>(boost.left), rate = boost.rate;
    // The boost lasts until the unit is done. For 60000 ms of work, a boost that starts after
    // 20000 at rate 4 gives 20000 + 40000 / 4 = 30000; after 25000 ms, 20000 + 5000 * 4 = 40000 is
    // done.
    if (left * rate > whole - before) return {before + (whole - before) / rate, before + (passed - before) * rate};

    // The boost ends first. With 100000 ms of work, 10000 left at rate 4 and nothing before it,
    // 40000 is done boosted and 60000 at normal speed: 70000 in all.
    const double duration = before + (whole - left * rate) + left;
    if (startTime + boost.full >= now) return {duration, before + passed * rate};
    return {duration, before + passed - static_cast<double>(boost.start + boost.full - startTime) * rate};
}

ProductionStatus headStatus(const ProductionQueue& queue, std::int64_t unitTime, const BoostSpan& boost,
                            std::int64_t now) {
    // The queue must not be empty, as its first entry is read below.
    const auto [duration, done] = unitWork(queue.startTime, unitTime, boost, now);
    const double whole = static_cast<double>(unitTime);
    ProductionStatus status;
    status.type = queue.entries.front().type;
    status.endsIn = std::max(duration - static_cast<double>(now - queue.startTime), 0.0);
    status.isCompleted = status.endsIn <= 0;
    status.progress = status.isCompleted || whole <= 0 ? 100 : std::clamp(done / whole * 100, 0.0, 100.0);
    // This is work left, whereas endsIn is time left: with 40000 of 60000 done and a boost of rate
    // 4, they are 20000 and 5000.
    status.remainTime = status.isCompleted ? 0 : std::clamp(whole - done, 0.0, whole);
    return status;
}
