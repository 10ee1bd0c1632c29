#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "player/army/production_queue.h"
#include "player/building/building.h"

class Player;

// How deeds to buildings are taken back when the server refuses them. Until the refusal comes, time passes, jobs end
// and further deeds are done to the same buildings, so only the difference that a deed made is taken back.
using Undo = std::function<void(Player&)>;

// Remembers buildings before a deed. After the deed, `undo` gives the step that takes its changes back.
class BuildingsBefore {
public:
    BuildingsBefore(const Player& player, std::span<const int> buildings);
    Undo undo(Player& player) const;

private:
    struct Before {
        BuildRecord record;
        std::optional<Boost> boost;
        ProductionQueue queue;
    };
    std::vector<Before> buildings_;
};

// The building is unconfirmed for as long as its request keeps this undo.
Undo undoOfNewBuilding(Player& player, int serverId);

// Call it when every request about buildings is answered: then nothing can be taken back any more.
void forgetAnswered(Player& player);

// False while a refusal of another new building could change which building the server knows under this index.
bool hasSureIndex(const Player& player, int serverId);

// "building_timeover" has come. True when it means a job that the player has finished for gems or tried to cancel,
// and not the one that runs now.
bool endsEarlierJob(Player& player, int serverId);
