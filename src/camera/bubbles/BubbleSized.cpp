/*
 * Sets its object's local scale to the bubble scale of the moment.
 */
#include "camera/bubbles/BubbleSized.h"

#include "camera/bubbles/Bubbles.h"
#include "engine/object/Fields.h"

FIELDS(BubbleSized)

void BubbleSized::Fit() { GetObject().SetLocalScale(Vector3(Bubbles::GetBubblesScale())); }
