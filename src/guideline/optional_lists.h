#pragma once

#include "guideline/guide_action.h"

// Lessons for later days. The game starts none of them; the console does, with `guide(3)`.
// A list that ends in _0 only announces its lesson.
StepList GL_101_0();
StepList GL_101_1();  // a troop is activated
StepList GL_101_2();  // a second barracks
StepList GL_102_0();
StepList GL_102_1();  // a troop is researched
StepList GL_103_0();
StepList GL_103_1();  // a hero evolves
StepList GL_104_0();
StepList GL_104_1();  // a weapon evolves
StepList GL_105_0();
StepList GL_105_1();  // a weapon is strengthened
StepList GL_106_0();
StepList GL_106_1();  // the way to the second chapter
StepList GL_106_2();
