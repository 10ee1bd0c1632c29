#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

class Files;

// Reads the descriptor sets and ties the message structs to them by name. What a set lacks is logged and returned; it
// is left out when sending and keeps its default when receiving. Another server's sets may number and order as they
// like.
std::vector<std::string> RegisterPBFile(const Files& files);

std::string encodeRecord(const char* messageName, const void* message);
bool decodeRecord(const char* messageName, std::string_view bytes, void* emptyMessage);

// For every struct of messages/*.h.
template <class M>
std::string encode(const M& message) {
    return encodeRecord(M::messageName, &message);
}

// False when the bytes aren't such a message; `message` stays as it was.
template <class M>
bool decode(std::string_view bytes, M& message) {
    M received;
    const bool fits = decodeRecord(M::messageName, bytes, &received);
    if (fits) message = std::move(received);
    return fits;
}
