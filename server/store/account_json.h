#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "server/store/account.h"

std::string toJson(const Account& account);
std::optional<Account> accountFromJson(std::string_view text);  // none for a damaged text
