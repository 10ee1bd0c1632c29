/*
 * Accepts a whole number from 1 to 65535, otherwise gives 8010.
 */
#include "net/server_settings.h"

#include "core/text.h"

int portOf(const std::string& text) {
    constexpr int usual = 8010, highest = 65535;
    const auto port = wholeNumberOf(text);
    return port && *port > 0 && *port <= highest ? static_cast<int>(*port) : usual;
}
