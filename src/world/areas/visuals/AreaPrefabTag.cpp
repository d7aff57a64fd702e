/*
 * Places an area's sign within its zone and writes the price on it. Init needs an Owner, whose
 * zone it reads; Apply does without one and then leaves the text alone.
 */
#include "world/areas/visuals/AreaPrefabTag.h"

#include "core/text/ShortNumbers.h"
#include "engine/object/Fields.h"
#include "engine/system/Random.h"
#include "engine/ui/Text.h"
#include "world/areas/Area.h"

FIELDS(AreaPrefabTag, Position, Random, price)

// Any area's opening may have changed the price.
void AreaPrefabTag::OnEnable() { Area::OnGlobalUnlocked.Add<&AreaPrefabTag::Apply>(this); }
void AreaPrefabTag::OnDisable() { Area::OnGlobalUnlocked.Remove<&AreaPrefabTag::Apply>(this); }

void AreaPrefabTag::Set(Area* area) {
    Owner = area;
    Apply();
}

void AreaPrefabTag::Apply() {
    if (price && Owner) price->SetText(ToStringShortened(Owner->BasicPrice()));
}

void AreaPrefabTag::Init() {
    Apply();
    const Bounds box = Owner->ZoneBorder();
    // Position 0.5 with Random 0.1 gives a share from 0.4 to 0.6; between borders at 10 and 30
    // that is 18 to 22.
    auto share = [this](int axis) { return Position[axis] + Engine::Random::Range(-Random[axis], Random[axis]); };
    const float x = Lerp(box.Min().x, box.Max().x, share(0)), z = Lerp(box.Min().z, box.Max().z, share(1));
    GetObject().SetPosition({x, 0, z});
}
