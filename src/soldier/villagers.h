#pragma once

#include <string>

#include "soldier/person.h"
#include "soldier/speech_bubble.h"

// The villagers. They stroll from building to building, play, rest, and in the own village they talk.
class Villagers {
public:
    Villagers(VillageGround& ground, bool talk);

    void step(double seconds, bool mayTalk = true);
    void removeAllVillagers();  // a fight begins: they run home

private:
    struct Villager {
        std::unique_ptr<Person> person;
        std::unique_ptr<SpeechBubble> words;
    };
    void lookForSomething(Walker& walker);

    VillageGround& ground_;
    int home_ = 0;
    std::vector<std::string> lines_;
    std::vector<Villager> villagerList_;
};
