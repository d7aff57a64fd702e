/*
 * Shows a language's name and whether it is the one in use. Init stores the code, picks the
 * letters, sets the name and then hands over to ChangedLanguage, which compares codes. With
 * ShowAsCurrentLanguage set, a change of language leads back into Init with the new entry.
 */
#include "windows/settings/UILanguageSelectButton.h"

#include "core/language/Language.h"
#include "engine/draw/Font.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "presentation/switching/ModeSwitcher.h"
#include "ui/fonts/LanguageFontSwapperSettings.h"
#include "windows/settings/UILanguageSelect.h"

FIELDS(UILanguageSelectButton, Text, Button, mode, ShowAsCurrentLanguage)

bool UILanguageSelectButton::isActive() const { return mode && mode->Mode() == 1; }

void UILanguageSelectButton::SetIsActive(bool value) {
    if (mode) mode->SetMode(int(value));
}

Button& UILanguageSelectButton::GetButton() const { return *Button; }

void UILanguageSelectButton::Init(const LanguageInfo* info) {
    Init();
    if (!info) return;
    // Stored first, since both SetLetters and ChangedLanguage read it.
    usedCode = info->Code;
    if (!ShowAsCurrentLanguage) SetLetters();
    Text->SetText(info->LocalName);
    ChangedLanguage(Language::CurrentLanguage());
}

// From its own letters each time, so that swaps don't add up.
void UILanguageSelectButton::SetLetters() {
    if (ownLetters) ownLetters->DoRevert();
    else ownLetters = LanguageFontSwapper::OrignalState::Of(Text);
    const auto* info = LanguageFontSwapperSettings::GetInfo(usedCode);
    if (!info) return;
    // The swap is looked up by the original font, so it must follow the revert above. A font
    // without a swap stays as it is.
    auto swap = std::ranges::find(info->Swaps, ownLetters->Font, &LanguageFontSwapperSettings::SwapTarget::Source);
    if (swap != info->Swaps.end()) swap->ApplyTo(*Text);
}

void UILanguageSelectButton::ChangedLanguage(LanguageCode code) {
    SetIsActive(code == usedCode);
    if (ShowAsCurrentLanguage) FollowCurrentLanguage();
}

void UILanguageSelectButton::FollowCurrentLanguage() {
    const UILanguageSelect* window = UILanguageSelect::Find();
    if (!window) return;
    const LanguageInfo unknown{LanguageCode::EN, ""};
    const LanguageInfo* current = window->GetInfo(Language::CurrentLanguage());
    // A language that the window doesn't offer is shown as EN with an empty name.
    if (!current) current = &unknown;
    // Init calls ChangedLanguage, which comes back here. By then usedCode equals the entry's code,
    // so the second pass stops; without this test the two would call each other forever.
    if (current->Code != usedCode) Init(current);
}

void UILanguageSelectButton::OnEnable() {
    if (const UILanguageSelect* window = ShowAsCurrentLanguage ? UILanguageSelect::Find() : nullptr)
        if (const LanguageInfo* current = window->GetInfo(Language::CurrentLanguage())) Init(current);
    // Changes are heard only while enabled, so the mark is brought up to date before listening
    // again.
    ChangedLanguage(Language::CurrentLanguage());
    LanguageReciever::OnLanguageChanged.Add<&UILanguageSelectButton::ChangedLanguage>(this);
}

void UILanguageSelectButton::OnDisable() {
    LanguageReciever::OnLanguageChanged.Remove<&UILanguageSelectButton::ChangedLanguage>(this);
}
