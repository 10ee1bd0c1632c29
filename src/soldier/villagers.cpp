#include "soldier/villagers.h"

#include "common/constants_rules.h"
#include "common/constants_texts.h"
#include "core/random.h"
#include "soldier/unit_rows.h"

namespace {

constexpr double haste = 3;  // when a fight begins

}  // namespace

Villagers::Villagers(VillageGround& ground, bool talk) : ground_(ground) {
    const BuildRecord* townHall = ground_.player.buildModel.firstOf(TOWN_HALL);
    if (!townHall) return;
    home_ = townHall->serverId;
    if (talk) lines_ = readTextLines(ground_.art.files, jq_main_villager_chat);
    for (int i = 0; i < jq_villager_count[townHall->lev]; ++i) {
        auto& [person, words] = villagerList_.emplace_back(makePerson<VillagerWalker>(ground_, villagerType, 1));
        person->putBeside(ground_, home_);
        if (talk) words = std::make_unique<SpeechBubble>(ground_.art, ground_.layer, ground_.random, lines_);
    }
}

void Villagers::step(double seconds, bool mayTalk) {
    for (const auto& [person, words] : villagerList_) {
        if (person->walker->state() == Walker::Standing) lookForSomething(*person->walker);
        person->step(seconds);
        if (words) words->step(seconds, person->walker->place(), mayTalk);
    }
    std::erase_if(villagerList_, [](const Villager& each) { return each.person->walker->state() == Walker::Gone; });
}

// Sends a villager to any building but a wall.
void Villagers::lookForSomething(Walker& walker) {
    std::vector<int> sights;
    for (const auto& [id, record] : ground_.player.buildModel.buildList)
        if (const BuildRow* row = record.configData(); row && row->Type != WALL_CATEGORY) sights.push_back(id);
    if (!sights.empty()) walker.stroll(ground_.random.pick(sights));
}

void Villagers::removeAllVillagers() {
    for (const auto& [person, words] : villagerList_) {
        person->view.setShadowVisible(false);
        person->walker->leave(ground_.cellIn(home_, 0, 1), haste);
    }
}
