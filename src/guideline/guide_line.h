#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/node/target.h"

// How far the player has come in the tutorial, as the server keeps it, and what it may point at.
class GuideLine {
public:
    int step = 0;  // of the beginner's guide; 0 until the server has named it

    int battleFlag = 0;  // the stars of the last fight; 0 after a defeat, or when nothing was deployed

    struct OptionalGuide {
        int step = 0;
        bool isFinish = false;
    };
    std::map<int, OptionalGuide> g_GuildLineStep;

    // Windows name their controls here: setKeyNode("ButtonShop", targetOf(shop)).
    void setKeyNode(std::string name, Target target) { keynodes_.insert_or_assign(std::move(name), std::move(target)); }
    void clearKeyNode(const std::string& name) { keynodes_.erase(name); }
    const Target* getKeyNode(std::string_view name) const {  // null for a name that nobody has given
        const auto found = keynodes_.find(name);
        return found == keynodes_.end() ? nullptr : &found->second;
    }

private:
    std::map<std::string, Target, std::less<>> keynodes_;
};
