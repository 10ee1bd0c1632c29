#pragma once

// What "operate_building" (from START) and "building_produce" (from ADD) are asked to do.
enum Operate { START = 0, ADD = 1, FINISH = 2, CANCEL = 3 };
