#pragma once

#include "ui/windows/WindowBase.h"

namespace Engine {
class Button;
class Text;
}
class ModeSwitcher;

// The settings: sound and music, the ways to other people, profiles and help. What would lead nowhere is not offered.
// Frame rates and languages have buttons of their own (FPSSetButton, UILanguageSelectButton).
class UISettingsInterface : public WindowBase {
    OBJECT(UISettingsInterface, WindowBase)
public:
    static UISettingsInterface* Instance() { return instance; }
    static void Show();
    void CallOpen() { Open(true); }

    // Asks what went wrong, and writes a mail about it.
    static void Help();
    // A mail with what is needed to find a fault: the text, the device and the stored profile.
    static void MakeReport(const std::string& additionalText);
    static std::string PlayerValueString();
    // Or the player would go on for hours, and never learn that none of it is kept.
    static void TellOfFailedLoad();

    // For a button that data binds to it.
    void SaveToServer();
    static void Forums();
    static void OpenPolicy();

    void Init();
    void InitFbButton();

    void OnWake() override;

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    enum class SocialLooks : uint8_t { Unavailable, LoggedOut, LoggedIn };

    void ToggleSound();
    void ToggleMusic();
    void ShowInfo();
    void LogInOrOut();
    void HideWhatLeadsNowhere();

    static inline Ref<UISettingsInterface> instance;

    Ref<Button> closeButton, forumButton, facebookButton, helpButton, policyButton, infoButton, profButton;
    Ref<Button> saveButton;                      // nothing reads it
    Ref<ModeSwitcher> soundButton, musicButton;  // mode 0 is on; a button lies on the same object
    Ref<Text> socialLevelText;                   // from which level on there is a login
};
