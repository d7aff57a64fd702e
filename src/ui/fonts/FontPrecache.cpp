/*
 * Collects the font, size and outline combinations of the texts below it, then requests their
 * letters little by little. Gathering happens on loading and the requests begin on start, when the
 * player's language decides which fonts are replaced. One routine walks the fonts and starts
 * another for each, which asks for a letter a frame.
 */
#include "ui/fonts/FontPrecache.h"

#include "core/language/Language.h"
#include "engine/draw/Font.h"
#include "engine/object/Fields.h"
#include "engine/system/AppWindow.h"
#include "engine/system/Strings.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "ui/fonts/LanguageFontSwapper.h"
#include "ui/fonts/LanguageFontSwapperSettings.h"

FIELDS(FontPrecache::CacheFont, theFont, size, outline, References)
FIELDS(FontPrecache, fontsUsed)

static constexpr float secondsBetweenFonts = 1;

// Sizes and outlines are compared exactly, so 24 and 24.5 make two entries.
bool FontPrecache::CacheFont::Serves(const Text& text) const {
    return theFont == &text.GetFont() && size == text.FontSize() && outline == text.Outline();
}

void FontPrecache::OnLoaded() {
    if (fontsUsed.empty()) Gather();
}

// Without a window no letter is ever shown.
void FontPrecache::OnStart() {
    if (AppWindow::Current()) StartRoutine(PrecacheAll());
}

void FontPrecache::Gather() {
    for (Text* text : GetObject().GetComponentsBelow<Text>(true)) {
        auto entry = std::ranges::find_if(fontsUsed, [&](const CacheFont& known) { return known.Serves(*text); });
        // The result of insert is kept because the vector may move its entries when it grows; the
        // push below needs a valid iterator.
        if (entry == fontsUsed.end())
            entry = fontsUsed.insert(entry, {&text->GetFont(), text->FontSize(), text->Outline()});
        entry->References.push_back(text);
    }
    std::ranges::sort(fontsUsed, {}, [](const CacheFont& entry) {
        return std::tie(entry.theFont->Name(), entry.outline, entry.size);
    });
}

// Most texts are still hidden, and change to the fonts of the player's language only when they are shown.
std::vector<FontPrecache::CacheFont> FontPrecache::FontsOfLanguage() const {
    const auto* language = LanguageFontSwapperSettings::GetInfo(Language::CurrentLanguage());
    if (!language) return fontsUsed;
    std::set<const Text*> changing;
    for (const auto* swapper : GetObject().GetComponentsBelow<LanguageFontSwapper>(true))
        changing.insert(swapper->TargetTexts().begin(), swapper->TargetTexts().end());

    std::vector<CacheFont> fonts;
    for (const CacheFont& entry : fontsUsed) {
        // One entry can yield two fonts. If two of its three texts change, the usual font stays
        // for the third and the swapped one is added at its resized size. If all three change,
        // only the swapped one is added. An entry that lists no texts keeps its usual font.
        const auto* swap = language->SwapOf(*entry.theFont);
        auto changes = [&](const Text* text) { return swap && changing.contains(text); };
        if (entry.References.empty() || !std::ranges::all_of(entry.References, changes)) fonts.push_back(entry);
        if (std::ranges::any_of(entry.References, changes))
            fonts.push_back({swap->Target, swap->Resized(entry.size), entry.outline, {}});
    }
    return fonts;
}

Routine FontPrecache::PrecacheAll() {
    // The list is built once, before the first wait, so a language change midway does not alter
    // it.
    for (const CacheFont& entry : FontsOfLanguage()) {
        StartRoutine(
            PrecacheFontGlyphs(entry.theFont, entry.size, entry.outline, std::string(kPrecacheFontGlyphsString)));
        // This waits a second, not for the font to finish. The set has over 120 letters, so at 60
        // frames a second the routines of neighbouring fonts overlap.
        co_await Seconds(secondsBetweenFonts);
    }
}

// The arguments are taken by value because the routine outlives the call that started it.
Routine FontPrecache::PrecacheFontGlyphs(Ref<Font> font, float size, float outline, std::string characters) {
    for (size_t next = 0; font && next < characters.size();) {
        const size_t start = next;
        // Moves next past one whole character. A Cyrillic letter is two bytes in UTF-8, so cutting
        // byte by byte would split it.
        NextCharacter(characters, next);
        font->RequestCharacters(std::string_view(characters).substr(start, next - start), size, Canvas::ScaleFactor(),
                                outline);
        co_await NextFrame();
    }
}
