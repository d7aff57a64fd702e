/*
 * Places the entity targets around one point: Position itself or, beside the first target,
 * Position counted from where that one stands.
 */
#include "game_steps/entities/TutorialActionSetPosition.h"

#include "engine/object/Fields.h"
#include "engine/system/Random.h"
#include "game_steps/entities/PlaceView.h"

FIELDS(TutorialActionSetPosition, FirstEntityAsRoot, Position, RandomOffset)
CONSTANTS(TutorialActionSetPosition, Name)

static Vector3 RandomIn(Vector3 size) {
    Vector3 offset;
    // A size of 4 gives an offset between -2 and 2, and a size of 0 gives none.
    for (int axis = 0; axis < 3; ++axis) offset[axis] = size[axis] * Random::Range(-0.5f, 0.5f);
    return offset;
}

void TutorialActionSetPosition::Begin() {
    const TargetList targets = Targets();
    const bool besideFirst = FirstEntityAsRoot && targets.size() > 1;
    const Vector3 anchor = besideFirst && targets[0] ? targets[0]->ViewObjectWorldPosition() : Vector3();
    // besideFirst counts as 1 here, which skips the target that serves as anchor.
    for (size_t i = besideFirst; i < targets.size(); ++i)
        if (targets[i]) PlaceView(*targets[i], anchor + Position + RandomIn(RandomOffset));
    Complete();
}
