#pragma once

// Searching for one player by his id is free once an hour. Sooner it costs a gem for each minute begun of the wait.
constexpr int directSearchSeconds = 3600;
constexpr int directSearchPrice(int secondsLeft) { return (secondsLeft + 59) / 60; }
