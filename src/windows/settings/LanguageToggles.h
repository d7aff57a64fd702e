#pragma once

#include "core/language/LanguageReciever.h"

class LanguageToggleButton;

// The LanguageToggleButtons below it switch the language, and the one in use is marked.
class LanguageToggles : public LanguageReciever {
    OBJECT(LanguageToggles, LanguageReciever)
public:
    void ChangedLanguage(LanguageCode code) override;
    void OnStart() override;
    void OnEnable() override;

private:
    std::vector<LanguageToggleButton*> Buttons() const;
    void Choose(LanguageCode code);

    bool isStarted = false;
};
