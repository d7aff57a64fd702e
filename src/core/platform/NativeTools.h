#pragma once

namespace NativeTools {

// The device's lasting id.
const std::string& IMEI();
// A link without a scheme, or into the file system, is refused and logged.
bool OpenURL(std::string_view link);
// Into the background; the process lives on.
void QuitApplication();

// In the storage that other applications see too; only the name on a device without one.
std::string GetExternalSavePath(std::string_view fileName);
bool HaveReadPermission();
bool HaveWritePermission();
// These return at once; the player's answer shows later in the two above.
void RequestReadPermissions();
void RequestWritePermissions();

}
