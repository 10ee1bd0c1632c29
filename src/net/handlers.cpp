#include "net/handlers.h"

#include <stdexcept>

void Handlers::add(std::string_view key, Handler handler) {
    if (!lineOf(key).fromServer()) throw std::logic_error("the server never sends " + std::string(key));
    if (!byKey_.emplace(key, std::move(handler)).second) throw std::logic_error("two handlers for " + std::string(key));
}

bool Handlers::handle(std::string_view key, std::string_view data) const {
    const auto found = byKey_.find(std::string(key));
    if (found == byKey_.end()) return true;
    const Handler handler = found->second;  // a copy, as the handler may end the game and with it this object
    return handler(data);
}
