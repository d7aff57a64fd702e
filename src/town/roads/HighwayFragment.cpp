/*
 * Draws one street tile from a single point at zero, with the street's settings if there is a
 * street.
 */
#include "town/roads/HighwayFragment.h"

#include "engine/object/Fields.h"
#include "town/roads/Highway.h"

FIELDS(HighwayFragment)

void HighwayFragment::OnWake() {
    Init(std::vector{Vector2()});
    ReBuild(true, Highway::Instance() ? &Highway::Instance()->Settings : nullptr);
}
