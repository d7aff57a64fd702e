/*
 * Makes the named image tight on enabling; disabling doesn't undo it.
 */
#include "ui/widgets/TightImage.h"

#include "engine/object/Fields.h"
#include "engine/ui/Image.h"

FIELDS(TightImage, spriteHolder)

void TightImage::OnEnable() {
    if (spriteHolder) spriteHolder->SetTight(true);
}
