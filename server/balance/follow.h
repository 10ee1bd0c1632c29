#pragma once

#include <array>
#include <filesystem>
#include <optional>
#include <string>

#include "server/store/account.h"

// Players who are followed from a new account on, so that fights can be tuned with what players really have.
namespace server::balance {

inline constexpr std::array followedPlayers{"busy", "daily"};
bool isFollowed(const std::string& who);

// He plays in a world of his own, which lies in the folder, and prints how he gets on. His account is kept as it is on
// reaching each town hall, and in the middle of the time that he stays there.
void follow(const std::string& who, int days, const std::filesystem::path& folder);

enum class Stay { Begins, Middle };
std::optional<Account> accountOf(const std::string& who, int townHall, Stay when = Stay::Begins);
bool isAnybodyFollowed();

}  // namespace server::balance
