#pragma once

#include "core/language/LanguageCode.h"
#include "ui/fonts/LanguageFontSwapper.h"
#include "ui/lists/GUIItem.h"

namespace Engine {
class Button;
}
class ModeSwitcher;
struct LanguageInfo;

// A language by its own name, in letters that can write it, and marked while the game speaks it. Elsewhere, as
// ShowAsCurrentLanguage, it names whichever language the game speaks, in the usual letters.
class UILanguageSelectButton : public GUIItem {
    OBJECT(UILanguageSelectButton, GUIItem)
public:
    using GUIItem::Init;
    void Init(const LanguageInfo* info);
    void ChangedLanguage(LanguageCode code);

    bool isActive() const;
    void SetIsActive(bool value);
    Engine::Button& GetButton() const;

    void OnEnable() override;
    void OnDisable() override;

private:
    void SetLetters();
    void FollowCurrentLanguage();

    Ref<Engine::Text> Text;
    Ref<Engine::Button> Button;
    Ref<ModeSwitcher> mode;
    bool ShowAsCurrentLanguage = false;

    LanguageCode usedCode = LanguageCode::N;
    std::optional<LanguageFontSwapper::OrignalState> ownLetters;
};
