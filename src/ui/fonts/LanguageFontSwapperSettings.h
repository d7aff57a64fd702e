#pragma once

#include "core/data/DataAssetInstance.h"
#include "core/language/LanguageCode.h"

namespace Engine {
class Font;
class Text;
}

// For each language that needs them, the fonts that stand in for the usual ones.
class LanguageFontSwapperSettings : public DataAssetInstance<LanguageFontSwapperSettings> {
    OBJECT(LanguageFontSwapperSettings, Object)
public:
    struct SwapTarget {
        RECORD(SwapTarget)
        Ref<Font> Source, Target;
        float fontResize = -1;  // a factor; the size is kept unless it is above 0
        float spacingResize = 1;

        float Resized(float size) const { return fontResize > 0 ? std::trunc(fontResize * size) : size; }
        void ApplyTo(Text& text) const;
    };
    struct SwapInfo {
        RECORD(SwapInfo)
        LanguageCode Code = LanguageCode::N;
        std::vector<SwapTarget> Swaps;

        // Null for a font that stays.
        const SwapTarget* SwapOf(const Font& font) const;
    };

    // Empty when the data has no such settings.
    static std::span<const SwapInfo> Swappers();
    // Null for a language without swaps.
    static const SwapInfo* GetInfo(LanguageCode code);

private:
    std::vector<SwapInfo> swappers;
};
