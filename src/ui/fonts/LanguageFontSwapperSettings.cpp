#include "ui/fonts/LanguageFontSwapperSettings.h"

#include "engine/draw/Font.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"

FIELDS(LanguageFontSwapperSettings::SwapTarget, Source, Target, fontResize, spacingResize)
FIELDS(LanguageFontSwapperSettings::SwapInfo, Code, Swaps)
FIELDS(LanguageFontSwapperSettings, swappers)

void LanguageFontSwapperSettings::SwapTarget::ApplyTo(Text& text) const {
    text.SetFont(Target);
    if (fontResize > 0) text.SetFontSize(std::trunc(fontResize * text.FontSize()));
    text.SetLineSpacing(text.LineSpacing() * spacingResize);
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
