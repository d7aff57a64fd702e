/*
 * Fills a list with one option for each configured language and switches the game's language when
 * one is pressed. GetInfo serves the option buttons too: one that follows the current language
 * looks up its name here through Find.
 */
#include "windows/settings/UILanguageSelect.h"

#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "ui/lists/GUIList.h"
#include "ui/windows/GUIManager.h"
#include "windows/settings/UILanguageSelectButton.h"

FIELDS(LanguageInfo, Code, LocalName)
FIELDS(UILanguageSelect, BackButton, BackTarget, Options, LanguageNames)

const UILanguageSelect* UILanguageSelect::Find() { return FindElement<UILanguageSelect>(); }

const LanguageInfo* UILanguageSelect::GetInfo(LanguageCode code) const {
    auto found = std::ranges::find(LanguageNames, code, &LanguageInfo::Code);
    return found != LanguageNames.end() ? &*found : nullptr;
}

void UILanguageSelect::OnWake() {
    if (!BackButton) return;
    BackButton->GetObject().SetActive(bool(BackTarget));
    BackButton->OnClick.Add<&UILanguageSelect::GoBack>(this);
}

void UILanguageSelect::GoBack() {
    // BackTarget has a type here, because OnWake hides the button when there is no target.
    if (WindowBase* window = GUIManager::GetWindow(*BackTarget.Type())) window->OpenFromButton();
}

void UILanguageSelect::OnOpen() {
    // The options stay in the list between openings, so a second opening must not add them again.
    if (!Options->Entries().empty()) return;
    for (const LanguageInfo& info : LanguageNames) {
        auto& option = *Options->GetItem<UILanguageSelectButton>();
        option.Init(&info);
        option.GetButton().AddListener({this, [code = info.Code] { Language::SwitchLanguage(code); }});
    }
}
