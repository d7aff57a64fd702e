/*
 * Passes requests on to the current Device and adds the small steps around them: an id that is
 * kept, a path that is joined, a permission that is checked before it is requested.
 */
#include "core/platform/NativeTools.h"

#include "engine/system/Device.h"

namespace NativeTools {

static constexpr std::string_view readPermission = "android.permission.READ_EXTERNAL_STORAGE",
                                  writePermission = "android.permission.WRITE_EXTERNAL_STORAGE";

const std::string& IMEI() {
    static const std::string id = Device::Current().Id();
    return id;
}

bool OpenURL(std::string_view link) { return Device::Current().OpenLink(link); }
void QuitApplication() { Device::Current().MoveToBackground(); }

std::string GetExternalSavePath(std::string_view fileName) {
    std::string path = Device::Current().SharedFolder();
    // "/shared" and "a.txt" give "/shared/a.txt". An empty folder gets no slash, or the name would
    // point to the root.
    if (!path.empty() && !path.ends_with('/') && !path.ends_with('\\')) path += '/';
    return path.append(fileName);
}

bool HaveReadPermission() { return Device::Current().HasPermission(readPermission); }
bool HaveWritePermission() { return Device::Current().HasPermission(writePermission); }

void RequestReadPermissions() {
    if (!HaveReadPermission()) Device::Current().RequestPermission(readPermission);
}

void RequestWritePermissions() {
    if (!HaveWritePermission()) Device::Current().RequestPermission(writePermission);
}

}
