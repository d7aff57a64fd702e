/*
 * Gives UI code its text colours through static getters, so callers need no palette object. Each
 * getter asks Current() for the palette and returns a copy of one colour. The member initialisers
 * below double as the palette that Current() falls back on.
 */
#pragma once

#include "core/data/DataAssetInstance.h"
#include "engine/system/Math.h"

// The colours in which texts say "enough", "missing" and "careful".
class FontColorSettings : public DataAssetInstance<FontColorSettings> {
    OBJECT(FontColorSettings, Object)
public:
    static Color GoodColor() { return Current().goodColor; }
    static Color GoodOutlineColor() { return Current().goodOutlineColor; }
    static Color BadColor() { return Current().badColor; }
    static Color BadOutlineColor() { return Current().badOutlineColor; }
    static Color StandartColor() { return Current().standartColor; }
    static Color StandartOutlineColor() { return Current().standartOutlineColor; }
    static Color WarningColor() { return Current().warningColor; }

private:
    // The defaults when the data has no palette.
    static const FontColorSettings& Current();
    // Turns channels of 0 to 255 into fractions: Rgb(255, 47, 47) gives 1, about 0.18 and 0.18.
    static constexpr Color Rgb(float r, float g, float b) { return {r / 255, g / 255, b / 255}; }

    Color goodColor = Rgb(105, 225, 55), goodOutlineColor = Rgb(0, 12, 55);
    Color badColor = Rgb(255, 47, 47), badOutlineColor = Rgb(0, 12, 55);
    Color standartColor = Rgb(255, 255, 255), standartOutlineColor = Rgb(3, 33, 33);
    Color warningColor = Rgb(239, 255, 100);
};
