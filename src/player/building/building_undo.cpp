/*
 * Builds the steps that take back a refused deed while later deeds and passing time stay in force.
 * BuildingsBefore copies the records before the deed; its undo, called right after the deed,
 * compares them with the present ones and stores differences rather than old values. The steps
 * reach their building through a shared Known, which follows changes of the index, and share a Job
 * that tells them whether it was refused or has run out on the server. A refused new building also
 * shifts the later indexes down.
 */
#include "player/building/building_undo.h"

#include <algorithm>
#include <utility>

#include "player/building/building_deeds.h"
#include "player/building/layouts.h"
#include "player/building/storage_rules.h"
#include "player/overwrites.h"
#include "player/player.h"

namespace {

// An upgrade or a removal. The requests that begin and end it share what they know of it.
struct Job {
    bool refused = false;  // it never ran on the server
    bool over = false;     // "building_timeover" has come
};

// What the unanswered requests about one building know of it.
struct Known {
    int serverId = 0;  // follows a change of its index; 0 once the building itself was refused
    // Expires when the undo of the new building is destroyed, which marks the building as
    // confirmed.
    std::weak_ptr<void> creation;
    std::shared_ptr<Job> running;
    // Jobs that the player has ended by requests still unanswered: "building_timeover" may yet come for each.
    std::vector<std::weak_ptr<Job>> ended;
};
using Building = std::shared_ptr<Known>;

struct Unanswered {
    std::map<int, Building> buildings;  // by server index
    Overwrites<Building, int> cells;
};

Building known(Player& player, int serverId) {
    // The entry is made on first use, so that all later undos about this building share one Known.
    Building& building = player.of<Unanswered>().buildings[serverId];
    if (!building) building = std::make_shared<Known>(Known{.serverId = serverId});
    return building;
}

int secondsSince(const Player& player, std::int64_t then) { return static_cast<int>(player.serverTick - then); }

// Collects the inverses of what one deed has changed in one building.
class Inverses {
public:
    // Must be constructed after the deed: after_ and now_ describe the moment when the change was
    // made.
    Inverses(Player& player, const BuildRecord& before, std::vector<Undo>& steps)
        : player_(player),
          before_(before),
          after_(player.buildModel.find(before.serverId)),
          building_(known(player, before.serverId)),
          now_(player.serverTick),
          steps_(steps) {}

    void ofRecord() {
        if (!after_) return ofCancelledJob();  // a construction was cancelled
        const bool wasBusy = before_.isUpgrading() || before_.removeTime;
        // A removal that was finished at once keeps a removeTime of 0, which still counts as busy
        // here. So it isn't mistaken for a cancelled one below.
        const bool isBusy = after_->isUpgrading() || after_->removeTime;
        const bool rose = after_->lev > before_.lev;
        if (!wasBusy && isBusy) ofStartedJob();
        if (wasBusy && !isBusy && !rose) ofCancelledJob();
        if ((before_.isUpgrading() && rose) || (before_.isRemoving() && after_->removeTime == 0)) ofFinishedJob();
        // The level rose without a job, as when walls are upgraded at once. One level is
        // subtracted, so that a further rise made since then survives.
        if (!wasBusy && rose) add([](Player&, BuildRecord& record) { --record.lev; });
        if (after_->pos != before_.pos) ofMove();
        if (resourceOfProducer(before_.bId) || before_.bId == CLAN_CASTLE) ofCollecting();
        // Differences again: if 40 shots were loaded and 5 fired since, 45 go back to 5. The XOR
        // flips just the bits that the deed changed.
        add([bits = before_.state ^ after_->state, loaded = after_->bulletCount - before_.bulletCount](
                Player&, BuildRecord& record) {
            record.state ^= bits;
            record.bulletCount -= loaded;
        });
    }

    void ofBoost(const std::optional<Boost>& before) {
        const bool boosted = boostOf(player_.accelerateTimerList, before_.serverId) != nullptr;
        if (!before && boosted)
            add([](Player& player, BuildRecord& record) { player.accelerateTimerList.erase(record.serverId); });
        if (before && !boosted)
            add([start = before->startTime](Player& player, BuildRecord& record) {
                // The boost starts again from its original time, with the seconds passed since
                // then counted in.
                analysisAccelerate(player.accelerateTimerList, record.serverId, record.bId, start,
                                   secondsSince(player, start));
            });
    }

    void ofQueue(const ProductionQueue& before) {
        const ProductionQueue* after = queueOf(player_, before_.serverId);
        // Concerns a queue that the deed has emptied; a queue that still holds entries is left as
        // it is.
        if (before.entries.empty() || !after || !after->entries.empty()) return;
        add([before](Player& player, BuildRecord& record) {
            ProductionQueue* queue = queueOf(player, record.serverId);
            for (std::size_t place = 0; queue && place < before.entries.size(); ++place)
                queue->putBack({before.entries[place], place, before.startTime});
        });
    }

private:
    // A step is left out when its building is gone.
    void add(std::function<void(Player&, BuildRecord&)> step) {
        steps_.push_back([building = building_, step = std::move(step)](Player& player) {
            // The index is read when the step runs, since a refusal in between may have lowered
            // it.
            if (BuildRecord* record = player.buildModel.find(building->serverId)) step(player, *record);
        });
    }

    void ofStartedJob() {
        building_->running = std::make_shared<Job>();
        add([building = building_, job = building_->running, start = now_](Player& player, BuildRecord& record) {
            // Set before anything else, even if the job has ended meanwhile: the undo of the
            // request that ended it must know that there is nothing to resume.
            job->refused = true;
            // Another request has ended this job, or a newer one runs, so the times in the record
            // aren't this job's.
            if (building->running != job) return;
            building->running = nullptr;
            record.upgradeTime = 0;
            record.removeTime.reset();
            // A producer gets the goods of the whole time since the job began, as if it had never
            // stopped.
            if (resourceOfProducer(record.bId)) produce(record, secondsSince(player, start));
        });
    }

    std::shared_ptr<Job> endJob() {
        const auto job = std::exchange(building_->running, nullptr);
        // No job is known of a construction, nor of what was begun before the account was last taken over.
        return job ? job : std::make_shared<Job>();
    }

    // Puts an ended job back and lets it go on. It stops at its last second until the server says that the time is
    // over.
    std::function<void(const Player&, BuildRecord&, const std::shared_ptr<Job>&)> resuming() const {
        return [building = building_, upgrade = before_.upgradeTime, removal = before_.removeTime, end = now_](
                   const Player& player, BuildRecord& record, const std::shared_ptr<Job>& job) {
            building->running = job;
            // The job runs again, so the next "building_timeover" must not be taken for an ended
            // one.
            std::erase_if(building->ended, [&](const auto& ended) { return ended.lock() == job; });
            // With 600 seconds left at the deed and a refusal 20 seconds later, 580 remain; with
            // 10 left, 1 remains.
            if (upgrade > 0) record.upgradeTime = std::max(upgrade - secondsSince(player, end), 1);
            if (removal) record.removeTime = std::max(*removal - secondsSince(player, end), 0);
        };
    }

    void ofFinishedJob() {
        const auto job = endJob();
        const bool upgrade = before_.isUpgrading();
        if (upgrade) building_->ended.push_back(job);
        add([job, upgrade, resume = resuming()](Player& player, BuildRecord& record) {
            // The server has completed the upgrade by itself in the meantime, so the level stays
            // although the request was refused.
            if (job->over) return;
            if (upgrade) --record.lev;
            // If the start was refused as well, lowering the level is all that an upgrade needs,
            // while a removal loses its time.
            if (!job->refused)
                resume(player, record, job);
            else if (!upgrade)
                record.removeTime.reset();
        });
    }

    void ofCancelledJob() {
        const auto job = endJob();
        if (before_.isUpgrading()) building_->ended.push_back(job);
        // A cancelled construction has no record left, and add would skip it. This step puts the
        // record back first, for the next one to work on. The time is cleared because the next
        // step sets it if the job resumes.
        if (!after_)
            steps_.push_back([building = building_, erased = before_](Player& player) {
                // The construction itself was refused, so there is nothing to put back.
                if (!building->serverId) return;
                BuildRecord& record = player.buildModel.buildList[building->serverId] = erased;
                record.upgradeTime = 0;
            });
        add([job, resume = resuming()](Player& player, BuildRecord& record) {
            // The time ran out on the server before the order to cancel arrived: the building has
            // reached its next level.
            if (job->over)
                ++record.lev;
            else if (!job->refused)
                resume(player, record, job);
        });
    }

    void ofMove() {
        add([move = player_.of<Unanswered>().cells.note(building_, before_.pos)](Player& player, BuildRecord& record) {
            // Without a value from takeBack the building keeps its present place. The layout in
            // use is then brought into line with it.
            record.pos = move->takeBack().value_or(record.pos);
            const MapPoint at = getMapPointByNum(record.pos);
            changeBuildPos(player, {record.serverId, at.x, at.y});
        });
    }

    void ofCollecting() {
        Purse taken{};
        // The index relies on GOLD, WATER and OIL being consecutive numbers.
        for (const int resource : {GOLD, WATER, OIL})
            taken[resource - GOLD] = before_.stock(resource) - after_->stock(resource);
        add([taken, unstocked = before_.unstocked - after_->unstocked](Player&, BuildRecord& record) {
            record.unstocked += unstocked;
            const BuildRow* row = resourceOfProducer(record.bId) ? record.configData() : nullptr;
            for (const int resource : {GOLD, WATER, OIL}) {
                int& stock = record.stock(resource);
                const int returned = taken[resource - GOLD];
                // A producer can't hold more than its limit: with a limit of 1000, 900 returned to
                // 300 newly made give 1000, not 1200. A stock already above the limit isn't cut.
                // The clan castle has no such limit here.
                stock =
                    row ? std::min(stock + returned, std::max({holdingOf(*row), stock, returned})) : stock + returned;
            }
        });
    }

    Player& player_;
    const BuildRecord& before_;
    const BuildRecord* after_;  // null when the deed has erased it
    const Building building_;
    const std::int64_t now_;
    std::vector<Undo>& steps_;
};

// A refused building used up no index on the server: lower the index of every later one.
void closeGap(Player& player, int refused) {
    Build_Model& model = player.buildModel;
    auto& buildings = player.of<Unanswered>().buildings;
    model.buildList.erase(refused);
    buildings.erase(refused);
    // Goes upwards, so that the index below is free each time. When 7 is refused and 10 is next, 8
    // becomes 7, 9 becomes 8 and 9 is next. Extracting the node keeps the record at its address.
    for (int id = refused + 1; id < model.nextBuildServerId; ++id) {
        if (auto record = model.buildList.extract(id)) {
            record.key() = record.mapped().serverId = id - 1;
            model.buildList.insert(std::move(record));
        }
        if (auto building = buildings.extract(id)) {
            building.key() = building.mapped()->serverId = id - 1;
            buildings.insert(std::move(building));
        }
    }
    --model.nextBuildServerId;
}

}  // namespace

BuildingsBefore::BuildingsBefore(const Player& player, std::span<const int> buildings) {
    for (const int id : buildings) {
        const BuildRecord* record = player.buildModel.find(id);
        // An unknown index is skipped, and so gets no undo either.
        if (!record) continue;
        Before& before = buildings_.emplace_back(Before{.record = *record});
        if (const Boost* boost = boostOf(player.accelerateTimerList, id)) before.boost = *boost;
        if (const ProductionQueue* queue = queueOf(player, id)) before.queue = *queue;
    }
}

Undo BuildingsBefore::undo(Player& player) const {
    std::vector<Undo> steps;
    for (const Before& before : buildings_) {
        Inverses inverses(player, before.record, steps);
        inverses.ofRecord();
        inverses.ofBoost(before.boost);
        inverses.ofQueue(before.queue);
    }
    // The steps own what they need, so this object may be gone when they run. The resources are
    // reset once, after all of them, to match the final buildings.
    return [steps = std::move(steps)](Player& later) {
        for (const Undo& step : steps) step(later);
        resetPlayerResourse(later);
        later.events(BuildingsReset{});
        changed(later, Topic::Buildings, Topic::Training, Topic::Spells, Topic::Account);
    };
}

Undo undoOfNewBuilding(Player& player, int serverId) {
    const Building building = known(player, serverId);
    // The token is owned by the returned undo alone. The building must already stand in the list,
    // as its type is read here for the event sent after its record is gone.
    const auto creation = std::make_shared<char>();
    building->creation = creation;
    return [building, creation, type = player.buildModel.find(serverId)->bId](Player& later) {
        // Setting 0 first makes the other undos of this building do nothing.
        const int refused = std::exchange(building->serverId, 0);
        closeGap(later, refused);
        later.events(BuildingGone{refused, type});
        later.events(BuildingsReset{});
        changed(later, Topic::Buildings, Topic::Account);
    };
}

void forgetAnswered(Player& player) { player.of<Unanswered>() = {}; }

bool hasSureIndex(const Player& player, int serverId) {
    const auto& buildings = player.of<Unanswered>().buildings;
    const auto unconfirmed = [](const auto& entry) { return !entry.second->creation.expired(); };
    const auto own = buildings.find(serverId);
    // With 8 and 9 both unconfirmed, a refusal of 8 would turn 9 into 8. A building that is the
    // sole unconfirmed one has no other to fear.
    return own == buildings.end() || !unconfirmed(*own) || std::ranges::count_if(buildings, unconfirmed) == 1;
}

bool endsEarlierJob(Player& player, int serverId) {
    const auto& buildings = player.of<Unanswered>().buildings;
    const auto found = buildings.find(serverId);
    if (found == buildings.end()) return false;
    Known& building = *found->second;
    // A job whose undo is gone has been answered for, and one already over has had its message.
    std::erase_if(building.ended, [](const auto& job) { return job.expired() || job.lock()->over; });
    // The oldest one left is meant, as jobs on one building follow each other. Without any, the
    // message belongs to the running job, which is thereby done.
    const auto ended = building.ended.empty() ? nullptr : building.ended.front().lock();
    if (ended)
        ended->over = true;
    else
        building.running = nullptr;
    return ended != nullptr;
}
