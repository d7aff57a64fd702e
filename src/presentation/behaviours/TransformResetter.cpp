/*
 * Records its object's local position, rotation and scale on waking and writes the chosen ones
 * back at each enabling, so OnWake must run before the first OnEnable.
 */
#include "presentation/behaviours/TransformResetter.h"

#include "engine/object/Fields.h"

FIELDS(TransformResetter, ResetPosition, ResetRotation, ResetScale)

void TransformResetter::OnWake() {
    startPosition = GetObject().LocalPosition();
    startRotation = GetObject().LocalRotation();
    startScale = GetObject().LocalScale();
}

void TransformResetter::OnEnable() {
    if (ResetPosition) GetObject().SetLocalPosition(startPosition);
    if (ResetRotation) GetObject().SetLocalRotation(startRotation);
    if (ResetScale) GetObject().SetLocalScale(startScale);
}
