/*
 * Looks for other applications and starts them, with a link as the way out. The device lists its
 * packages at the first check, and that answer is kept, so an application installed afterwards
 * goes unnoticed until the list is reset.
 */
#include "core/platform/ExternalAppTools.h"

#include "core/collections/ExList.h"
#include "core/platform/NativeTools.h"
#include "engine/system/Device.h"
#include "engine/system/Log.h"

namespace ExternalAppTools {

static std::optional<std::vector<std::string>> installed;

static bool Launch(std::string_view package) {
    try {
        Device::Current().LaunchPackage(package);
        return true;
    } catch (...) {
        Log::Error(Format("ExternalAppTools: {{0}} Launch error! {1}", package, FailureText()));
        return false;
    }
}

bool CheckPackageAppIsPresent(std::string_view package, bool launchIfPresent) {
    if (!installed) installed = Device::Current().InstalledPackages();
    // A failed launch makes the answer false, which sends OpenAppOrLink to the address.
    return ExList::Contains(*installed, package) && (!launchIfPresent || Launch(package));
}

void CheckPackageAppIsPresentFinalize() { installed.reset(); }

void OpenAppOrLink(std::string_view package, std::string_view address) {
    if (!CheckPackageAppIsPresent(package, true)) NativeTools::OpenURL(address);
}

}
