/*
 * Adds its animator, if one is set, to the base class's list once the base has loaded.
 */
#include "tourists/tourists/AttractionViewController.h"

#include "engine/object/Fields.h"

FIELDS(AttractionViewController, anim, useBubble)

void AttractionViewController::OnLoaded() {
    Base::OnLoaded();
    if (anim) animators.push_back(anim);
}
