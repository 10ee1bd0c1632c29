/*
 * Keeps one builder for each builder hut and sends them to the buildings under upgrade or removal.
 * hire fills workerList_, assign compares builders and jobs whenever jobs change, and step moves
 * those who are out and hides them once they are home. Which job a builder has is stored in his
 * walker, where 0 means none.
 */
#include "soldier/builders.h"

#include <algorithm>
#include <cmath>

#include "magic/effect.h"
#include "soldier/unit_rows.h"

namespace {

// A null record counts as no job, so assign can pass on the result of find for a building that has
// been removed.
bool isJob(const BuildRecord* record) { return record && (record->isUpgrading() || record->isRemoving()); }

}  // namespace

Builders::Builders(VillageGround& ground, std::function<void()> struck) : ground_(ground), struck_(std::move(struck)) {
    hire();
    // Builders whose jobs run when the village is entered begin at their sites, without the walk.
    auto next = workerList_.begin();
    for (const auto& [id, record] : ground_.player.buildModel.buildList) {
        // With 2 huts and 3 jobs, the third job gets nobody here and is left to assign.
        if (!isJob(&record) || next == workerList_.end()) continue;
        Person& person = *next->second.person;
        person.putBeside(ground_, id);
        person.view.setVisible(true);
        (next++)->second.walker().startFix(id, ground_.middleOf(id));
    }
}

void Builders::hire() {
    for (const auto& [id, record] : ground_.player.buildModel.buildList) {
        if (record.bId != BUILDER_HUT || workerList_.contains(id)) continue;
        const Builder& builder = workerList_[id] = {makePerson<BuilderWalker>(ground_, builderType, 1)};
        // The callback refers to this object and to the walker by address, so neither may be
        // copied or moved elsewhere while it can still be called.
        builder.walker().struck = [this, &walker = builder.walker()] {
            raiseDust(walker);
            struck_();
        };
        builder.person->view.setVisible(false);
    }
}

void Builders::raiseDust(const Walker& builder) {
    constexpr int depth = 9999;
    constexpr float reach = 18;  // of a hammer
    const Vec2 way = ground_.middleOf(static_cast<const BuilderWalker&>(builder).job()) - builder.place();
    // At least 1, so a builder who stands on the middle causes no division by zero. For a way of
    // (30, 40) the length is 50, and the dust rises 18/50 of the way along, at (10.8, 14.4).
    const float length = std::max(1.0f, std::hypot(way.x, way.y));
    playEffect(ground_.art, "res/build/scene_animation/zd_cbtx",
               {ground_.layer, builder.place() + way * (reach / length), depth, 0.5f});
}

void Builders::assign() {
    hire();
    std::set<int> served;
    for (const auto& [hut, builder] : workerList_) {
        const int job = builder.walker().job();
        if (!job) continue;
        if (isJob(ground_.find(job)))
            served.insert(job);
        else
            builder.walker().goHome(ground_.cellIn(hut, 0, 1));
    }
    for (const auto& [id, record] : ground_.player.buildModel.buildList) {
        if (!isJob(&record) || served.contains(id)) continue;
        // Searches from the highest hut id downwards for a builder without a job.
        const auto free = std::find_if(workerList_.rbegin(), workerList_.rend(),
                                       [](const auto& entry) { return !entry.second.walker().job(); });
        if (free != workerList_.rend()) {
            send(free->first, free->second, id);
            // Forgotten once served, so a later shortage at the same building is announced again.
            // While it waits, insert succeeds only the first time, and repeated calls of assign
            // stay silent.
            unserved_.erase(id);
        } else if (unserved_.insert(id).second && noBuilder) {
            noBuilder(id);
        }
    }
}

void Builders::send(int hut, const Builder& builder, int job) {
    // A builder at home starts from his hut; one who is already out goes on from where he is.
    if (builder.walker().atHome()) builder.walker().putOn(ground_.cellIn(hut, 0, 1));
    builder.person->view.setVisible(true);
    builder.walker().work(job, ground_.middleOf(job));
}

void Builders::moved(const std::set<int>& buildings) {
    for (const auto& [hut, builder] : workerList_)
        if (const int job = builder.walker().job(); buildings.contains(job)) send(hut, builder, job);
}

void Builders::step(double seconds) {
    for (const auto& [hut, builder] : workerList_) {
        if (builder.walker().atHome()) continue;
        builder.person->step(seconds);
        // Asked again because the step itself may have brought him home.
        if (builder.walker().atHome()) builder.person->view.setVisible(false);
    }
}
