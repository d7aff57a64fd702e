/*
 * Snaps a text to the sizes listed for its font. Callers reach the active component through
 * Instance(), which may be null, and pass their text to Normalize.
 */
#include "ui/fonts/FontSizeSettings.h"

#include "engine/draw/Font.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"

FIELDS(FontSizeSettings::Setting, Font, AllowedSizes)
FIELDS(FontSizeSettings, Settings)

const FontSizeSettings::Setting* FontSizeSettings::GetSettings(const Font& font) const {
    auto found = std::ranges::find_if(Settings, [&](const Setting& setting) { return setting.Font == &font; });
    return found != Settings.end() ? &*found : nullptr;
}

void FontSizeSettings::Normalize(Text& text) const {
    const Setting* setting = GetSettings(text.GetFont());
    if (!setting) return;
    auto distance = [&](int size) { return std::abs(float(size) - text.FontSize()); };
    // With 20 and 28 allowed, 25 becomes 28; at 24 both are equally near and the one listed first
    // wins. An empty list keeps the size.
    if (!setting->AllowedSizes.empty()) text.SetFontSize(float(std::ranges::min(setting->AllowedSizes, {}, distance)));
    text.SetBestFit(false);
}

void FontSizeSettings::OnEnable() {
    if (!instance) instance = this;
}

void FontSizeSettings::OnDisable() {
    // A component that was not the current one leaves the pointer alone.
    if (instance == this) instance = nullptr;
}
