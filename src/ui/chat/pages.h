/*
 * Ties the private chat page's key to its parameter type.
 */
#pragma once

#include <cstdint>
#include <string>

#include "ui/common/page.h"

struct ChatTarget {
    std::int64_t id = 0;
    std::string name;
};

inline constexpr Page<ChatTarget> private_chat_ui{"private_chat_ui"};
