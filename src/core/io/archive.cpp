#include "core/io/archive.h"

#include <archive.h>
#include <archive_entry.h>

#include <memory>
#include <stdexcept>
#include <string>

#include "core/io/files.h"
#include "core/log.h"

namespace fs = std::filesystem;

namespace {
constexpr int kSecure =
    ARCHIVE_EXTRACT_SECURE_NODOTDOT | ARCHIVE_EXTRACT_SECURE_SYMLINKS | ARCHIVE_EXTRACT_NO_OVERWRITE;
constexpr std::size_t kBlock = 1 << 16;

using Reader = std::unique_ptr<archive, decltype(&archive_read_free)>;
using Writer = std::unique_ptr<archive, decltype(&archive_write_free)>;

void check(int result, archive* who) {
    if (result < ARCHIVE_WARN)
        throw std::runtime_error(archive_error_string(who) ? archive_error_string(who) : "damaged");
}

Reader openArchive(const fs::path& path) {
    Reader reader(archive_read_new(), archive_read_free);
    archive_read_support_filter_gzip(reader.get());
    archive_read_support_format_zip(reader.get());
    archive_read_support_format_tar(reader.get());
    check(archive_read_open_filename(reader.get(), path.c_str(), kBlock), reader.get());
    return reader;
}

// The library refuses absolute paths as a whole, so the name is checked before it is joined to the folder.
void placeInside(archive_entry* entry, const fs::path& folder) {
    const char* utf8 = archive_entry_pathname_utf8(entry);
    const std::string name = utf8 ? utf8 : archive_entry_pathname(entry);
    const bool plain = archive_entry_filetype(entry) == AE_IFREG || archive_entry_filetype(entry) == AE_IFDIR;
    if (!plain || archive_entry_hardlink(entry) || !staysInside(name))
        throw std::runtime_error("refused entry " + name);
    archive_entry_set_pathname(entry, (folder / name).c_str());
    archive_entry_set_perm(entry, archive_entry_filetype(entry) == AE_IFDIR ? 0755 : 0644);
}

std::uint64_t copyData(archive* reader, archive* writer, std::uint64_t mostBytes) {
    std::uint64_t copied = 0;
    const void* block = nullptr;
    std::size_t size = 0;
    la_int64_t offset = 0;
    for (int result = 0; (result = archive_read_data_block(reader, &block, &size, &offset)) != ARCHIVE_EOF;) {
        check(result, reader);
        copied += size;
        if (copied > mostBytes) throw std::runtime_error("more bytes than allowed");
        check(static_cast<int>(archive_write_data_block(writer, block, size, offset)), writer);
    }
    return copied;
}

void unpack(const fs::path& path, const fs::path& folder, std::uint64_t mostBytes) {
    const Reader reader = openArchive(path);
    const Writer writer(archive_write_disk_new(), archive_write_free);
    archive_write_disk_set_options(writer.get(), kSecure);
    archive_entry* entry = nullptr;
    for (int result = 0; (result = archive_read_next_header(reader.get(), &entry)) != ARCHIVE_EOF;) {
        check(result, reader.get());
        placeInside(entry, folder);
        check(archive_write_header(writer.get(), entry), writer.get());
        mostBytes -= copyData(reader.get(), writer.get(), mostBytes);
        check(archive_write_finish_entry(writer.get()), writer.get());
    }
    check(archive_write_close(writer.get()), writer.get());
}
}  // namespace

bool unpackArchive(const fs::path& archive, const fs::path& newFolder, std::uint64_t mostBytes) {
    std::error_code error;
    fs::create_directories(newFolder.parent_path(), error);
    if (!fs::create_directory(newFolder, error)) {
        devLog("can't unpack {}: {} stands already or can't be made", archive.string(), newFolder.string());
        return false;
    }
    try {
        unpack(archive, fs::canonical(newFolder), mostBytes);
        return true;
    } catch (const std::exception& fault) {
        devLog("can't unpack {}: {}", archive.string(), fault.what());
        fs::remove_all(newFolder, error);
        return false;
    }
}
