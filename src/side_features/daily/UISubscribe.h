#pragma once

#include "core/language/StringLocale.h"
#include "engine/object/Listening.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Button;
class Text;
}
class GUIList;
class ModeSwitcher;
class UISubscribeItem;
class VirtualGood;

// What membership in the club brings, and what it costs.
class UISubscribe : public WindowBase {
    OBJECT(UISubscribe, WindowBase)
public:
    // Fills it.
    void Init();
    void UpdateTimer();
    void Subscribe();
    // The store is where a membership is managed.
    void Unsuscribe();

    void ShowHint(const UISubscribeItem& tile, std::string_view text);
    void HideHint();
    void ShowLegalHint();

    void OnApplicationPause(bool paused) override;

protected:
    // Not without a building for its daily rewards.
    bool TryOpen() override;
    void OnOpen() override;
    void OnClose() override;

private:
    VirtualGood* Bundle() const;
    void ShowPrice();

    Ref<ModeSwitcher> modeSwitcher;  // has the mode "active"
    Ref<Button> subscribeButton, unsubscribeButton, legalHintButton;
    Ref<Text> timeText, subscribeText;
    Ref<GUIList> bonusItems;  // of UISubscribeItems
    StringLocale subscribeTag, legalTextTag;
    std::string goodForSale;  // the bundle's tag
    Listening heard{this};
};
