#pragma once

#include <string_view>
#include <vector>

#include "guideline/guide_action.h"

// Lessons that the beginner's guide no longer gives. Only the console plays them: guide("GL_10"). Their dialogues are
// rows of newbiechat that today's guides fill with words of their own.
struct EarlierList {
    std::string_view name;
    StepList (*make)();
};
const std::vector<EarlierList>& earlierLists();

// In the village.
StepList GL_5();     // a storage is too dear
StepList GL_9();     // a storage
StepList GL_10();    // the mine is upgraded
StepList GL_11();    // a cannon
StepList GL_12();    // a look at the town hall's next level
StepList GL_22();    // the town hall is upgraded
StepList GL_8_1();   // a troop is activated
StepList GL_17();    // a troop is researched
StepList GL_8_2();   // six troops are trained
StepList GL_15_1();  // six more troops are trained
StepList GL_21();    // fifteen troops are trained
StepList GL_15();    // a hero puts something on
StepList GL_19();    // a hero evolves
StepList GL_20();    // the league

// In expeditions, raids and replays.
StepList GL_8();     // the expedition that a troop waits for
StepList GL_14();    // expedition 103
StepList GL_16();    // expedition 104
StepList GL_18();    // expedition 105
StepList GL_18_1();  // expedition 105 is swept
StepList GL_8_3();   // a raid that must be won
StepList GL_13();    // a raid that may be called off
StepList GL_15_2();  // a raid, however it ends
StepList GL_21_1();  // another raid, however it ends
StepList GL_11_1();  // the server's demonstration replay
