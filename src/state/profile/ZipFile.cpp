/*
 * Packs a profile into an encrypted zip archive in memory with libzip, and unpacks one. Read opens
 * the bytes, compares the entry names in both of their places, and then reads the entries within
 * one shared limit. Save adds an entry for each key, closes the archive into its memory source and
 * copies the bytes out. Failures travel as exceptions, which Load alone turns into a log entry and
 * a false result.
 */
#include "state/profile/ZipFile.h"

#include "engine/system/Log.h"

#include <zip.h>

namespace {

constexpr std::string_view entryEnding = ".txt";
constexpr int deflateLevel = 3;

// The freeing function is part of the type, so an early throw cleans up too. An Archive is
// discarded rather than closed: one that is abandoned halfway is never written.
template <class T, auto Free> using Handle = std::unique_ptr<T, std::integral_constant<decltype(Free), Free>>;
using Source = Handle<zip_source_t, &zip_source_free>;
using Archive = Handle<zip_t, &zip_discard>;
using Entry = Handle<zip_file_t, &zip_fclose>;

void Check(bool succeeded, zip_error_t* error) {
    if (!succeeded) throw std::runtime_error(zip_error_strerror(error));
}

Source InMemory(std::string_view bytes) {
    // The 0 leaves the bytes with the caller. They are not copied, and must outlive the source.
    Source source(zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr));
    if (!source) throw std::bad_alloc();
    return source;
}

Archive Open(const Source& source, int flags) {
    zip_error_t error;
    zip_error_init(&error);
    Finally tidy([&] { zip_error_fini(&error); });
    Archive archive(zip_open_from_source(source.get(), flags, &error));
    Check(bool(archive), &error);
    // After the check, since a failed open takes no share. The extra one lets Save read the source
    // once the archive is closed.
    zip_source_keep(source.get());  // the archive has taken one share
    return archive;
}

// To its very end, where the check sum is tested. The sizes that an archive states are not believed.
std::string ReadEntry(zip_t* archive, zip_uint64_t index, const std::string& password, size_t limit) {
    Entry entry(zip_fopen_index_encrypted(archive, index, 0, password.c_str()));
    Check(bool(entry), zip_get_error(archive));
    std::string text;
    char block[1 << 16];
    while (zip_int64_t count = zip_fread(entry.get(), block, sizeof block)) {
        // A negative count, which a wrong check sum also gives, enters the loop and is thrown
        // here; only 0 ends it.
        Check(count > 0, zip_file_get_error(entry.get()));
        if (text.size() + size_t(count) > limit) throw std::runtime_error("The archive holds too much");
        text.append(block, size_t(count));
    }
    return text;
}

void AddEntry(zip_t* archive, const std::string& name, std::string_view text, const std::string& password) {
    Source source = InMemory(text);
    zip_int64_t index = zip_file_add(archive, name.c_str(), source.get(), ZIP_FL_ENC_UTF_8);
    Check(index >= 0, zip_get_error(archive));
    // Only a successful add takes the source over, so a throw before this still frees it. The text
    // is read no sooner than zip_close, and must stay unchanged until then.
    source.release();
    Check(zip_set_file_compression(archive, zip_uint64_t(index), ZIP_CM_DEFLATE, deflateLevel) == 0 &&
              zip_file_set_encryption(archive, zip_uint64_t(index), ZIP_EM_TRAD_PKWARE, password.c_str()) == 0,
          zip_get_error(archive));
}

// An entry's name stands in the directory and before its data, and has no check sum. Where the two differ, one is
// damaged, and that section would seem missing.
void CheckNames(std::string_view bytes) {
    auto part = [bytes](size_t at, size_t length) {
        // The length is compared with what is left, because at + length could wrap around.
        if (at > bytes.size() || length > bytes.size() - at) throw std::runtime_error("The directory is damaged");
        return bytes.substr(at, length);
    };
    auto number = [part](size_t at, size_t width) {
        size_t value = 0;
        // The lowest byte comes first in a zip, so the bytes 0x34 0x12 give 0x1234.
        for (char byte : part(at, width) | std::views::reverse) value = value << 8 | uint8_t(byte);
        return value;
    };
    const size_t end = bytes.rfind("PK\5\6");
    for (size_t at = number(end + 16, 4); at < end;) {
        // The directory's record has the name's length at 28 and the place of the entry's local
        // header at 42. The name follows at 46 here, and at 30 there.
        const size_t length = number(at + 28, 2), data = number(at + 42, 4);
        if (part(at + 46, length) != part(data + 30, length))
            throw std::runtime_error("The name of an entry is damaged");
        // Past the name come the extra field and the comment. With a name of 9 bytes and neither
        // of those, the next record starts 55 bytes on.
        at += 46 + length + number(at + 30, 2) + number(at + 32, 2);
    }
}

std::string BytesOf(zip_source_t* source) {
    zip_stat_t facts;
    Check(zip_source_stat(source, &facts) == 0 && zip_source_open(source) == 0, zip_source_error(source));
    Finally close([&] { zip_source_close(source); });
    std::string bytes(facts.size, 0);
    Check(zip_source_read(source, bytes.data(), bytes.size()) == zip_int64_t(bytes.size()), zip_source_error(source));
    return bytes;
}

}

bool ZipFile::Load(std::string_view bytes, const std::string& password) {
    entries.clear();
    try {
        entries = Read(bytes, password);
        return true;
    } catch (...) {
        Log::Error("Error reading zip file:\n" + FailureText());
        return false;
    }
}

ProfileDictionary ZipFile::Read(std::string_view bytes, const std::string& password) {
    if (bytes.empty()) throw std::runtime_error("There are no bytes");
    Archive archive = Open(InMemory(bytes), ZIP_RDONLY);
    // Open goes first, as CheckNames takes it for granted that there is an end record.
    CheckNames(bytes);
    ProfileDictionary profile;
    size_t room = MaxUnpackedBytes;
    for (zip_uint64_t i = 0, count = zip_uint64_t(zip_get_num_entries(archive.get(), 0)); i < count; ++i) {
        const char* name = zip_get_name(archive.get(), i, 0);
        Check(name, zip_get_error(archive.get()));
        std::string key = name;
        if (key.ends_with(entryEnding)) key.resize(key.size() - entryEnding.size());
        // Each entry gets what the earlier ones left: after 60 MiB, 4 MiB remain. ReadEntry throws
        // before it exceeds that, so the subtraction can't go below zero.
        room -= (profile[key] = ReadEntry(archive.get(), i, password, room)).size();
    }
    return profile;
}

std::string ZipFile::Save(const ProfileDictionary& profile, const std::string& password) {
    if (profile.empty() || password.empty()) throw std::invalid_argument("An archive needs entries and a password");
    size_t size = 0;
    for (const auto& [key, text] : profile) size += text.size();
    if (size > MaxUnpackedBytes) throw std::length_error("The profile is too large for an archive");
    Source bytes = InMemory({});
    Archive archive = Open(bytes, ZIP_TRUNCATE);
    for (const auto& [key, text] : profile)
        AddEntry(archive.get(), std::string(key).append(entryEnding), text, password);
    Check(zip_close(archive.get()) == 0, zip_get_error(archive.get()));
    // A successful zip_close has freed the archive, and the handle must not discard it again.
    archive.release();
    return BytesOf(bytes.get());
}
