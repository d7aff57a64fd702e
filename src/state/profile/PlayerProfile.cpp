/*
 * Wraps a profile in a password-protected archive and Base64 text, and opens such text again.
 * Saving uses the one password that Sole leads to, while loading tries the build's secret first
 * and then the device's key.
 */
#include "state/profile/PlayerProfile.h"

#include "state/profile/Base64.h"
#include "state/profile/Secrets.h"
#include "state/profile/ZipFile.h"

namespace PlayerProfile {

// What was saved before the build had its secrets must open afterwards too.
static std::vector<std::string> PasswordsToTry() {
    std::vector<std::string> passwords;
    if (std::string sole = Secrets::Get(SoleSecret); !sole.empty()) passwords.push_back(GetPassword(sole));
    // Unwrapped, since GetPassword returns the key as it is while the build has no secret. Asking
    // first keeps a mere load from making a key.
    if (Secrets::HasDeviceKey()) passwords.push_back(Secrets::DeviceKey());
    return passwords;
}

std::string GetPassword(std::string_view text) {
    if (Secrets::Get(SoleSecret).empty()) return std::string(text);  // the three parts count only together
    return Secrets::Get(PrefixSecret).append(text).append(Secrets::Get(ClosingSecret));
}

std::string Sole() {
    std::string sole = Secrets::Get(SoleSecret);
    return sole.empty() ? Secrets::DeviceKey() : sole;
}

std::string ToStoredText(const ProfileDictionary& profile) {
    return Base64::Encode(ZipFile::Save(profile, GetPassword(Sole())));
}

ProfileDictionary FromStoredText(std::string_view text) {
    std::optional<std::string> bytes = Base64::Decode(text);
    if (!bytes) throw std::runtime_error("It is no Base64 text");
    std::exception_ptr firstFailure;
    for (const std::string& password : PasswordsToTry()) try {
            ProfileDictionary profile = ZipFile::Read(*bytes, password);
            // Callers take an empty dictionary for a player without a profile.
            if (profile.empty()) throw std::runtime_error("The archive is empty");
            return profile;
        } catch (...) {
            // With a build secret, this is the failure under the password that saves use now.
            if (!firstFailure) firstFailure = std::current_exception();
        }
    if (!firstFailure) throw std::runtime_error("Neither the build's secrets nor the device's key are there");
    std::rethrow_exception(firstFailure);
}

}
