#pragma once

#include "ui/common/page.h"

inline constexpr Page<> message_ui{"message_ui"};  // mail and battle logs
