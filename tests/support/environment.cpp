// Tests are the same on every machine: in their dates, and whether or not the art has been made.
#include <cstdlib>

[[maybe_unused]] static const int isSet = setenv("TZ", "UTC0", 1) + setenv("KPNX_WITHOUT_ART", "yes", 1);
