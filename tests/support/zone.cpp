// The dates of a test are the same on every machine.
#include <cstdlib>

[[maybe_unused]] static const int zoneIsSet = setenv("TZ", "UTC0", 1);
