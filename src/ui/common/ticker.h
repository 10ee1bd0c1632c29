#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "engine/text/text.h"
#include "player/events.h"

class Node;
class Ui;

constexpr Color playerColor{0, 255, 40};  // of a name within a sentence
constexpr int announcement = 1;  // a broadcast in its own words; the others are made of a player's name and a feat

Color qualityColor(int quality);  // of an item's name, on a dark ground

// The words of a broadcast, each in its colour. Nothing for a kind or an item that nobody knows.
std::vector<TextPiece> tickerLine(const Broadcast& entry);

// The band across the upper part of the screen in which broadcasts pass one after another. What waits outlives the
// scenes; the band hangs on the one shown, and is hidden while it has nothing to say.
class Ticker {
public:
    explicit Ticker(Ui& ui) : ui_(ui) {}
    ~Ticker();

    void sys_msg_init(Node& layer);
    void sys_msg_reset_parent(Node* layer);  // for each new scene; null: it has no band
    void sys_msg_pushData(Broadcast entry);

    bool shown() const;

private:
    void takeDown();
    void showNext();
    std::shared_ptr<Node> nextLine();
    void enter(const std::shared_ptr<Node>& line);
    void hold(Node& line);
    void holdEnds(Node& line);
    void leave(Node& line);
    void hideWhenEmpty();

    Ui& ui_;
    std::shared_ptr<Node> band_;
    std::weak_ptr<Node> line_, lingering_;  // in the centre; the last one, while nothing follows it
    std::deque<Broadcast> waiting_;
};
