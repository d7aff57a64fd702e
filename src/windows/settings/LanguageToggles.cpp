/*
 * Connects the language buttons below this object with the game's language. A press goes through
 * Choose to the language switch, and the mark is set in ChangedLanguage, from the language then in
 * use, not from the press.
 */
#include "windows/settings/LanguageToggles.h"

#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "windows/settings/LanguageToggleButton.h"

FIELDS(LanguageToggles)

std::vector<LanguageToggleButton*> LanguageToggles::Buttons() const {
    return GetObject().GetComponentsBelow<LanguageToggleButton>();
}

// Only now the buttons know their sizes.
void LanguageToggles::OnStart() {
    isStarted = true;
    for (LanguageToggleButton* button : Buttons()) button->OnPress.AddOnce<&LanguageToggles::Choose>(this);
    ChangedLanguage(Language::CurrentLanguage());
}

void LanguageToggles::OnEnable() {
    LanguageReciever::OnEnable();
    // An enabling before OnStart is skipped, since OnStart does the first marking itself.
    if (isStarted) ChangedLanguage(Language::CurrentLanguage());
}

void LanguageToggles::ChangedLanguage(LanguageCode code) {
    for (LanguageToggleButton* button : Buttons()) button->SetActive(button->MyLanguage() == code);
}

void LanguageToggles::Choose(LanguageCode code) { Language::SwitchLanguage(code); }
