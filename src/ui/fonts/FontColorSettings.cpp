/*
 * Finds the palette behind the colour getters and holds on to it between calls.
 */
#include "ui/fonts/FontColorSettings.h"

#include "engine/object/Assets.h"
#include "engine/object/Fields.h"

FIELDS(FontColorSettings, goodColor, goodOutlineColor, badColor, badOutlineColor, standartColor, standartOutlineColor,
       warningColor)

const FontColorSettings& FontColorSettings::Current() {
    static Ref<FontColorSettings> current;
    if (!current) current = Instance();
    // With no palette in the data, an object with the in-class defaults serves.
    if (!current) current = &Assets::Keep(Make<FontColorSettings>());
    return *current;
}
