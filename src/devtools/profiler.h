#pragma once

#include <string>

class Clock;
class Native;
class Stage;

// Times the frames of the coming seconds, whatever scenes they show, and tells the result in a box of the machine.
void profile(Stage& stage, const Clock& clock, Native& native, double seconds, std::string name);
