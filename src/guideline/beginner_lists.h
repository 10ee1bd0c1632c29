#pragma once

#include "guideline/guide_action.h"

// A new player's first ten minutes.
StepList GL_1();    // the hero hall
StepList GL_1_1();  // a hero guards the hall
StepList GL_2();    // the mine is too dear
StepList GL_3();    // the first expedition pays for it
StepList GL_4();    // the mine
StepList GL_6();    // the first raid
StepList GL_7_0();  // the storage
StepList GL_7_1();  // a second builder
StepList GL_7_2();  // the collector
StepList GL_7_3();  // missions
StepList GL_23();   // the village's name
