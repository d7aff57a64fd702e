/*
 * Registers a bundle's fields and, on loading, links its parts back to it.
 */
#include "core/platform/Bundle.h"

#include "engine/object/Fields.h"

FIELDS(BundleData)
FIELDS(Bundle, BundleName, Platform, Data)

void Bundle::OnLoaded() {
    for (Owned<BundleData>& part : Data)
        if (part) part->owner = this;
}
