/*
 * Draws one footpath tile from a single point at zero, with the footpath's settings if there is
 * one.
 */
#include "town/roads/PathFragment.h"

#include "engine/object/Fields.h"
#include "town/roads/Path.h"

FIELDS(PathFragment)

void PathFragment::OnWake() {
    Init(std::vector{Vector2()});
    ReBuild(true, Path::Instance() ? &Path::Instance()->Settings : nullptr);
}
