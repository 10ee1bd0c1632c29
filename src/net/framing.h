#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

// Packets on a stream of bytes: each follows its length, four bytes, the highest first.
constexpr std::size_t maxPacketSize = 4 << 20;

std::string framed(std::string_view packet);

class PacketReader {
public:
    explicit PacketReader(std::size_t limit = maxPacketSize) : limit_(limit) {}

    std::string& incoming() { return bytes_; }  // append here what the stream gives
    std::optional<std::string> next();          // none while a packet is incomplete
    bool broken() const { return broken_; }     // a packet over the limit: nothing after it can be trusted

private:
    std::string bytes_;
    std::size_t read_ = 0;
    std::size_t limit_;
    bool broken_ = false;
};
