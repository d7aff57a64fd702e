#pragma once

// Other applications on the device.
namespace ExternalAppTools {

// False too when it was to be launched and that failed. The list of packages is read once, until
// CheckPackageAppIsPresentFinalize.
bool CheckPackageAppIsPresent(std::string_view package, bool launchIfPresent = false);
void CheckPackageAppIsPresentFinalize();

void OpenAppOrLink(std::string_view package, std::string_view address);

}
