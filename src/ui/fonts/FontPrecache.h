#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Font;
class Text;
}

// Draws the letters that the texts below it may need, one a frame, so that no window stalls when it first opens.
class FontPrecache : public Component {
    OBJECT(FontPrecache, Component)
public:
    static constexpr std::string_view kPrecacheFontGlyphsString =
        "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ"
        "абвгдеёжзийклмнопрстуфхцчшщъыьэюяАБВГДЕЁЖЗИЙКЛМНОПРСТУФХЦЧШЩЪЫЬЭЮЯ"
        "0123456789!@#$%^&*()-_+=~`[]{}|\\:;\"'<>,.?/ ";

    // A font's style is the width of its outline, whose letters are pictures of their own.
    struct CacheFont {
        RECORD(CacheFont)
        Ref<Font> theFont;
        float size = 0, outline = 0;
        std::vector<Ref<Text>> References;

        bool Serves(const Text& text) const;
    };

    // By font name, outline and size. Gathered on loading, unless data lists them.
    const std::vector<CacheFont>& FontsUsed() const { return fontsUsed; }
    static Routine PrecacheFontGlyphs(Ref<Font> font, float size, float outline, std::string characters);

    void OnLoaded() override;
    void OnStart() override;

private:
    void Gather();
    std::vector<CacheFont> FontsOfLanguage() const;
    Routine PrecacheAll();

    std::vector<CacheFont> fontsUsed;
};
