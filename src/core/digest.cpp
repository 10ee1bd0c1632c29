#include "core/digest.h"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <zlib.h>

#include <array>
#include <fstream>
#include <memory>
#include <vector>

namespace {
class Sha256 {
public:
    Sha256() { EVP_DigestInit_ex(context_.get(), EVP_sha256(), nullptr); }
    void add(std::string_view bytes) { EVP_DigestUpdate(context_.get(), bytes.data(), bytes.size()); }
    std::string finish() {
        std::array<unsigned char, 32> digest{};
        EVP_DigestFinal_ex(context_.get(), digest.data(), nullptr);
        std::string digits;
        for (const unsigned char byte : digest) digits += fmt::format("{:02x}", byte);
        return digits;
    }

private:
    std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context_{EVP_MD_CTX_new(), EVP_MD_CTX_free};
};

std::uint32_t addToCrc(std::uint32_t crc, std::string_view bytes) {
    return static_cast<std::uint32_t>(crc32_z(crc, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size()));
}
}  // namespace

std::string sha256(std::string_view bytes) {
    Sha256 digest;
    digest.add(bytes);
    return digest.finish();
}

std::uint32_t crc32(std::string_view bytes) { return addToCrc(0, bytes); }

std::optional<FileDigest> digestOfFile(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return std::nullopt;
    FileDigest result;
    Sha256 digest;
    std::vector<char> buffer(1 << 16);
    while (file.read(buffer.data(), static_cast<std::streamsize>(buffer.size())), file.gcount() > 0) {
        const std::string_view bytes(buffer.data(), static_cast<std::size_t>(file.gcount()));
        result.size += bytes.size();
        result.crc32 = addToCrc(result.crc32, bytes);
        digest.add(bytes);
    }
    if (file.bad()) return std::nullopt;
    result.sha256 = digest.finish();
    return result;
}
