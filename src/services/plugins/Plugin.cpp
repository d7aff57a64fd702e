/*
 * Keeps its object only where the current platform is listed; an empty list removes it everywhere.
 */
#include "services/plugins/Plugin.h"

#include "core/platform/CurrentBundle.h"
#include "engine/object/Fields.h"

FIELDS(Plugin, platforms)

void Plugin::OnWake() {
    if (std::ranges::count(platforms, CurrentBundle::Platform())) return;
    GetObject().SetActive(false);
    Destroy(&GetObject());
}
