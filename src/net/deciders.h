#pragma once

#include <string_view>

// Which answers a request waits for, so that nobody pays twice or for something else.

// Does `next` spend or exchange something, and does the answer to `earlier` decide what that costs or brings?
bool decides(std::string_view earlier, std::string_view next);

// Does the request ask for something that is wanted once? Then the same request again must wait, while others of its
// key may go.
bool isWantedOnce(std::string_view key);
