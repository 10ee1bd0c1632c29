#pragma once

#include <functional>
#include <map>
#include <set>

#include "soldier/person.h"

// One builder for each hut. Whatever is built, upgraded or cleared away has one who hammers at it.
class Builders {
public:
    Builders(VillageGround& ground, std::function<void()> struck);

    void assign();  // jobs have begun, moved or ended
    void moved(const std::set<int>& buildings);
    void step(double seconds);

    std::function<void(int building)> noBuilder;  // called once for a job that finds no free builder

private:
    struct Builder {
        std::unique_ptr<Person> person;
        BuilderWalker& walker() const { return static_cast<BuilderWalker&>(*person->walker); }
    };
    void hire();  // one for each new hut
    void send(int hut, const Builder& builder, int job);
    void raiseDust(const Walker& builder);

    VillageGround& ground_;
    std::function<void()> struck_;
    std::map<int, Builder> workerList_;  // by hut
    std::set<int> unserved_;
};
