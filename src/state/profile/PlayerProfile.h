#pragma once

#include "state/profile/ProfileDictionary.h"

// The passwords of profile archives, and the text form in which a device keeps and exports one.
namespace PlayerProfile {

// The names of the password's parts among the Secrets. Editions and servers that exchange profiles share them.
inline constexpr std::string_view PrefixSecret = "archivePrefix", SoleSecret = "archivePassword",
                                  ClosingSecret = "archiveClosing";

// Joined at each use; never store or log it.
std::string GetPassword(std::string_view text);
// The middle part for this device's own archives: the build's secret, or without one the device's key.
std::string Sole();

// The Base64 of the archive. Both throw when they fail.
std::string ToStoredText(const ProfileDictionary& profile);
ProfileDictionary FromStoredText(std::string_view text);

}
