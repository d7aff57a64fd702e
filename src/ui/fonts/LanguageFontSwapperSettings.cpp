/*
 * Looks up, by language and then by font, which font replaces another, and applies it to a text.
 * GetInfo and SwapOf return pointers into the settings' own vectors, so callers borrow them.
 */
#include "ui/fonts/LanguageFontSwapperSettings.h"

#include "engine/draw/Font.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"

FIELDS(LanguageFontSwapperSettings::SwapTarget, Source, Target, fontResize, spacingResize)
FIELDS(LanguageFontSwapperSettings::SwapInfo, Code, Swaps)
FIELDS(LanguageFontSwapperSettings, swappers)

void LanguageFontSwapperSettings::SwapTarget::ApplyTo(Text& text) const {
    text.SetFont(Target);
    // Works on the text's present size, so the text must have its own look back before a second
    // swap. A factor of 0.9 turns 25 into 22, as fractions are cut off.
    text.SetFontSize(Resized(text.FontSize()));
    text.SetLineSpacing(text.LineSpacing() * spacingResize);
}

const LanguageFontSwapperSettings::SwapTarget* LanguageFontSwapperSettings::SwapInfo::SwapOf(const Font& font) const {
    // Searched from the back: of two swaps for the same font, the later one wins.
    auto swap = std::find_if(Swaps.rbegin(), Swaps.rend(), [&](const SwapTarget& one) { return one.Source == &font; });
    return swap != Swaps.rend() ? &*swap : nullptr;
}

std::span<const LanguageFontSwapperSettings::SwapInfo> LanguageFontSwapperSettings::Swappers() {
    const LanguageFontSwapperSettings* settings = Instance();
    return settings ? settings->swappers : std::span<const SwapInfo>();
}

const LanguageFontSwapperSettings::SwapInfo* LanguageFontSwapperSettings::GetInfo(LanguageCode code) {
    for (const SwapInfo& info : Swappers())
        if (info.Code == code) return &info;
    return nullptr;
}
