#pragma once

#include <string>
#include <string_view>
#include <vector>

class Files;

// Reads the descriptor sets and ties the message structs to them by name. What a set lacks is logged and returned; it is
// left out when sending and keeps its default when receiving. Another server's sets may number and order as they like.
std::vector<std::string> RegisterPBFile(const Files& files);

// For every struct of messages/*.h.
template <class M> std::string encode(const M& message);
template <class M> bool decode(std::string_view bytes, M& message);    // false: no such message, and `message` stays as it was
