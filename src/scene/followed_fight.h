#pragma once

#include <optional>
#include <string_view>

class Game;

// Whether the server still follows the fight on the screen. It doesn't when it has refused one of the fight's messages,
// or when it must have closed the fight by now, as after a sleep of the device: then nothing that is shown will count.
class FollowedFight {
public:
    explicit FollowedFight(Game& game, std::optional<int> openSeconds = {});  // see "fight_data"

    void refuse(int errorCode);
    void report() { closesAt_.reset(); }  // the server has been told of the end: only a refusal can undo that
    void decide() { isDecided_ = true; }  // the server has settled the fight, or the player has left it
    bool isLost() const;                  // the fight stands still
    bool endsNow();                       // true once, for the scene to lead away: the player has been told why

private:
    Game& game_;
    std::optional<double> closesAt_;  // on the steady clock
    std::optional<int> refusal_;
    bool isDecided_ = false;
};

void tellOfLostFight(Game& game, int reason);

// Whether a client sends the message only while it fights. The fight's scene explains a refusal of such a message; one
// that comes after the fight isn't shown.
bool isWordOfFight(std::string_view key);
bool isWordOfCardBattle(std::string_view key);  // only while a card battle is shown
