#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Font;
class Text;
}

// The sizes in which each font may be set; the fewer there are, the fewer letters have to be drawn and kept.
class FontSizeSettings : public Component {
    OBJECT(FontSizeSettings, Component)
public:
    struct Setting {
        RECORD(Setting)
        Ref<Engine::Font> Font;
        std::vector<int> AllowedSizes;
    };

    // The first one that became active, for as long as it is.
    static FontSizeSettings* Instance() { return instance; }
    const Setting* GetSettings(const Font& font) const;
    // Gives the text the nearest allowed size, and stops it from shrinking to fit. Nothing for an unlisted font.
    void Normalize(Text& text) const;

    void OnEnable() override;
    void OnDisable() override;

private:
    static inline Ref<FontSizeSettings> instance;

    std::vector<Setting> Settings;
};
