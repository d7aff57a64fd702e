#pragma once

#include "core/language/StringLocale.h"
#include "engine/scene/Component.h"
#include "state/items/PlayerItems.h"

class WindowBase;

// Thanks the player for each interstitial with a small present, and tells him where there is more.
class InterstitialReward : public Component {
    OBJECT(InterstitialReward, Component)
public:
    void OnStart() override;

private:
    void OnInterShown(bool ok, const std::string& window, const std::string& network);
    void OnWindowClosed(WindowBase& window);
    void PlayGains();
    void LeadToBank();

    ItemList rewardItems;
    StringLocale title = "inter_title", message = "inter_message", button = "inter_button";

    PlayerItems::EffectStack unshownGains;  // until the dialog is answered
};
