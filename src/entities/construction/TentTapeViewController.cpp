/*
 * Sets a decoration's local scale to the inverse of the tent's size, so that the stretched parent
 * and this scale cancel out.
 */
#include "entities/construction/TentTapeViewController.h"

#include "engine/object/Fields.h"

FIELDS(TentTapeViewController::ScalePair, scaleAxis, forAxis)
FIELDS(TentTapeViewController, defaultScale, _scalePair, fixScale)

void TentTapeViewController::SetScale(Vector3 size) {
    Vector3 scale = GetObject().LocalScale();
    if (fixScale) {
        if (float longest = std::max({size.x, size.y, size.z}); longest > 0) scale = Vector3(defaultScale / longest);
    } else {
        // With a defaultScale of 2, a length of 4 gives 0.5; axes that no pair names keep their
        // scale.
        for (const ScalePair& pair : _scalePair)
            if (float length = size[int(pair.scaleAxis)]; length > 0) scale[int(pair.forAxis)] = defaultScale / length;
    }
    GetObject().SetLocalScale(scale);
}
