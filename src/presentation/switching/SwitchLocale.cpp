/*
 * Writes the tag's text into a text object, if there is one.
 */
#include "presentation/switching/SwitchLocale.h"

#include "engine/object/Fields.h"
#include "engine/ui/Text.h"

FIELDS(SwitchLocale, Text, Tag)

void SwitchLocale::Apply(const Component&, bool) {
    if (Text) Text->SetText(Tag.Text());
}
