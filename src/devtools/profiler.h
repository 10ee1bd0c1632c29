#pragma once

#include <string>

struct Host;

// Times the frames of the coming seconds, whatever scenes they show, and tells the result in a box of the machine.
void profile(Host& host, double seconds, std::string name);
