#pragma once

#include "core/language/LanguageCode.h"
#include "engine/scene/Component.h"

namespace Engine {
class Button;
class Image;
class Text;
}

// A language by its code, under its flag. Whoever shows several listens to OnPress and marks the one in use.
class LanguageToggleButton : public Component {
    OBJECT(LanguageToggleButton, Component)
public:
    Event<LanguageCode> OnPress;

    LanguageCode MyLanguage() const { return myLanguage; }
    void SetActive(bool isChosen);
    // "EN_US" gives "En_us".
    static std::string ToStandartRegister(const std::string& text);

    void OnWake() override;

private:
    Ref<Image> okImage, frameImage, flagImage, shadow;
    Ref<Text> activeText, passiveText;
    LanguageCode myLanguage = LanguageCode::EN;

    Vector2 defaultSize{0}, selectedSize{0};
};
