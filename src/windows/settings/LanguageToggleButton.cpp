/*
 * Shows one language in a chosen and a plain look, and reports a press with its own language.
 * OnWake sets both labels and measures the flag; SetActive then switches between the looks. OnWake
 * has to come first, since SetActive takes the flag's size from what was measured there.
 */
#include "windows/settings/LanguageToggleButton.h"

#include "core/language/ExLocalization.h"
#include "core/text/StringUtils.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

FIELDS(LanguageToggleButton, okImage, frameImage, flagImage, shadow, activeText, passiveText, myLanguage)

static constexpr float chosenScale = 1.2f;

void LanguageToggleButton::OnWake() {
    const std::string label = ToStandartRegister(ExLocalization::GetLanguageLabel(myLanguage));
    activeText->SetText(label);
    passiveText->SetText(label);
    // Measured once, so that choosing again and again does not keep enlarging the flag: one 50
    // wide becomes 60, and goes back to 50.
    defaultSize = flagImage->GetFrame().Size();
    selectedSize = defaultSize * chosenScale;
    GetComponent<Button>()->AddListener({this, [this] { OnPress(myLanguage); }});
}

void LanguageToggleButton::SetActive(bool isChosen) {
    okImage->GetObject().SetActive(isChosen);
    frameImage->GetObject().SetActive(!isChosen);
    passiveText->GetObject().SetActive(!isChosen);
    activeText->GetObject().SetActive(isChosen);
    flagImage->GetFrame().SetSize(isChosen ? selectedSize : defaultSize);
    shadow->GetObject().SetActive(isChosen);
}

std::string LanguageToggleButton::ToStandartRegister(const std::string& text) {
    // "ENGLISH" becomes "English"; a text under two bytes is returned as it is.
    return text.size() < 2 ? text : StringUtils::Capitalize(StringUtils::ToLower(text));
}
