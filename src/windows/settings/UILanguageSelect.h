#pragma once

#include "core/data/TypeSerialized.h"
#include "core/language/LanguageCode.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Button;
}
class GUIList;

struct LanguageInfo {
    RECORD(LanguageInfo)
    LanguageCode Code = LanguageCode::EN;
    std::string LocalName;  // as its speakers write it
};

// Here the player picks the language of the game.
class UILanguageSelect : public WindowBase {
    OBJECT(UILanguageSelect, WindowBase)
public:
    // Null when no such window is registered.
    static const UILanguageSelect* Find();
    // Null when the window doesn't offer it.
    const LanguageInfo* GetInfo(LanguageCode code) const;

    void OnWake() override;

protected:
    void OnOpen() override;

private:
    void GoBack();

    Ref<Button> BackButton;  // shown when it leads somewhere
    TypeSerialized BackTarget;
    Ref<GUIList> Options;
    std::vector<LanguageInfo> LanguageNames;
};
