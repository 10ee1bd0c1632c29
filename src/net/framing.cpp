/*
 * Puts a length before each outgoing packet and cuts an incoming stream back into packets, however
 * its bytes were split up.
 */
#include "net/framing.h"

#include <cstdint>

namespace {
constexpr std::size_t kHeader = 4;

std::size_t lengthAt(std::string_view bytes) {
    std::uint32_t length = 0;
    // Without the cast, a byte from 0x80 up could be sign-extended and overwrite the higher ones.
    for (std::size_t i = 0; i < kHeader; ++i) length = length << 8 | static_cast<unsigned char>(bytes[i]);
    return length;
}
}  // namespace

std::string framed(std::string_view packet) {
    std::string bytes;
    bytes.reserve(kHeader + packet.size());
    // 300 bytes give 0, 0, 1, 44.
    for (int shift = 24; shift >= 0; shift -= 8) bytes += static_cast<char>(packet.size() >> shift & 0xff);
    return bytes.append(packet);
}

std::optional<std::string> PacketReader::next() {
    const std::string_view rest = std::string_view(bytes_).substr(read_);
    const std::size_t length = rest.size() < kHeader ? 0 : lengthAt(rest);
    broken_ = broken_ || length > limit_;
    if (broken_ || rest.size() < kHeader + length) {
        // Bytes already handed out are removed only here, once for many packets.
        bytes_.erase(0, read_);
        read_ = 0;
        return std::nullopt;
    }
    read_ += kHeader + length;
    return std::string(rest.substr(kHeader, length));
}
