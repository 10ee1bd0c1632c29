#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/missing.h"
#include "player/army/production_queue.h"
#include "ui/army/pages.h"
#include "ui/common/window.h"

// What the windows of the barracks and of the spell factory share: a card for each kind that the building makes, its
// queue, the button that finishes the queue, and the pages through all such buildings.
class WorkshopWindow : public Window {
protected:
    struct Names {
        const char *layout, *previous, *next;
        const char *card, *slot;  // numbered from 1
        int cards;
    };
    struct Card {
        int type = 0;
        Missing missing;     // for one more
        std::string queued;  // how many of them wait
    };
    struct Slot {
        int type = 0;
        std::string count;
    };
    static constexpr int slotsShown = 5;

    WorkshopWindow(const WindowSetup& setup, Names names);

    Widget& card(int number) const;  // its `tag` is the type that it shows, as is a slot's
    Widget& slot(int number) const;
    void showCards(const std::vector<Card>& cards);
    void showQueue(const std::vector<Slot>& slots, const std::optional<ProductionStatus>& head);
    void showFinish(int seconds, bool possible);
    void offer(const char* title, Missing missing);  // gems buy a missing resource; the player then taps again

    static std::vector<Workshop> standing(Game& game, std::initializer_list<int> buildTypes);

    int serverId = 0;

private:
    void turnPage(int step);
    void showCard(const Bind& part, const Card& card);
    void showHead(const std::optional<ProductionStatus>& head);

    Names names_;
};
