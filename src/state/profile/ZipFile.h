#pragma once

#include "state/profile/ProfileDictionary.h"

// A profile as a zip archive with a password: a text file for each key. Any zip tool opens it.
class ZipFile {
public:
    // Archives come from servers and other devices too: beyond this they are refused, not unpacked.
    static constexpr size_t MaxUnpackedBytes = 64 << 20;

    // A failure is logged, and leaves it empty.
    bool Load(std::string_view bytes, const std::string& password);
    const ProfileDictionary& Entries() const { return entries; }

    // All of it, every check sum tested, or it throws.
    static ProfileDictionary Read(std::string_view bytes, const std::string& password);
    // The archive's bytes. It throws when there is nothing to keep, no password, or more than Read takes.
    static std::string Save(const ProfileDictionary& profile, const std::string& password);

private:
    ProfileDictionary entries;
};
