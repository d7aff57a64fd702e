/*
 * On waking, adds to each world axis a random share of MaxOffset, then removes itself but not its
 * object.
 */
#include "presentation/behaviours/RandomOffset.h"

#include "engine/object/Fields.h"
#include "engine/system/Random.h"

FIELDS(RandomOffset, MaxOffset)

void RandomOffset::OnWake() {
    Vector3 place = GetObject().Position();
    for (int axis = 0; axis < 3; ++axis) place[axis] += MaxOffset[axis] * Random::Range(-1.f, 1.f);
    GetObject().SetPosition(place);
    Destroy(this);
}
