/*
 * Runs the settings window and the mails and dialogs that start from it. OnWake sets the lasting
 * connections, while OnOpen adds three more that OnClose takes off again, hides what has no target
 * and brings the switches in line with the sound state. The login button is redrawn from several
 * sides: at opening, at a login or logout, and on a change of language. Help gathers the player's
 * text and passes it to MakeReport, which also works without a window, as does the dialog after a
 * failed load.
 */
#include "windows/settings/UISettingsInterface.h"

#include "camera/sound/SoundManager.h"
#include "core/Messages.h"
#include "core/language/Language.h"
#include "core/language/LanguageReciever.h"
#include "core/platform/CurrentBundle.h"
#include "core/platform/NativeTools.h"
#include "core/text/StringUtils.h"
#include "engine/object/Fields.h"
#include "engine/system/Preferences.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "online/legacy/ProfileUploader.h"
#include "online/legacy/ServerProfilesConfig.h"
#include "online/network/ServerConfig.h"
#include "online/profiles/UIProfilesMenu.h"
#include "online/remote/RemoteAPI.h"
#include "online/social/SocialManager.h"
#include "presentation/switching/ModeSwitcher.h"
#include "services/bank/PlayerValue.h"
#include "state/player/Player.h"
#include "state/profile/PlayerLoaderLocal.h"
#include "ui/buttons/EnhancedButton.h"
#include "ui/requests/GUIController.h"
#include "ui/windows/GUIManager.h"
#include "windows/settings/UISystemInfo.h"

FIELDS(UISettingsInterface, closeButton, forumButton, facebookButton, helpButton, policyButton, infoButton, profButton,
       saveButton, soundButton, musicButton, socialLevelText)
METHODS(UISettingsInterface, SaveToServer)

static constexpr float answerSeconds = 3.5f;

void UISettingsInterface::Show() { GUIManager::OpenWindow<UISettingsInterface>(); }

void UISettingsInterface::OnWake() {
    instance = this;
    closeButton->OnClick.AddOnce<&WindowBase::CloseAll>(this);
    infoButton->OnClick.AddOnce<&UISettingsInterface::ShowInfo>(this);
    soundButton->GetComponent<Button>()->OnClick.AddOnce<&UISettingsInterface::ToggleSound>(this);
    musicButton->GetComponent<Button>()->OnClick.AddOnce<&UISettingsInterface::ToggleMusic>(this);
    profButton->OnClick.AddOnce<&UIProfilesMenu::Show>();
    facebookButton->OnClick.AddOnce<&UISettingsInterface::LogInOrOut>(this);
    SocialManager::OnLogin.AddOnce<&UISettingsInterface::InitFbButton>(this);
    // The label under the login button is a translated text, so a new language has to write it
    // again.
    LanguageReciever::OnLanguageChanged.AddOnce<&UISettingsInterface::InitFbButton>(this);
    GUIController::CallFBConnect.AddOnce<&UISettingsInterface::CallOpen>(this);
}

void UISettingsInterface::OnOpen() {
    forumButton->OnClick.AddOnce<&UISettingsInterface::Forums>();
    helpButton->OnClick.AddOnce<&UISettingsInterface::Help>();
    policyButton->OnClick.AddOnce<&UISettingsInterface::OpenPolicy>();
    // Asked at each opening, so a link or service that has changed since the last one is taken
    // into account.
    HideWhatLeadsNowhere();
    Init();
}

void UISettingsInterface::OnClose() {
    forumButton->OnClick.Remove<&UISettingsInterface::Forums>();
    helpButton->OnClick.Remove<&UISettingsInterface::Help>();
    policyButton->OnClick.Remove<&UISettingsInterface::OpenPolicy>();
}

void UISettingsInterface::HideWhatLeadsNowhere() {
    forumButton->GetObject().SetActive(!ServerConfig::ForumLink().empty());
    policyButton->GetObject().SetActive(!ServerConfig::PrivacyPolicyURL().empty());
    profButton->GetObject().SetActive(RemoteAPI::IsOn());
    facebookButton->GetObject().SetActive(SocialManager::IsServiceOn());
}

void UISettingsInterface::Init() {
    // The mode is the negated state: sound on gives 0, sound off gives 1.
    soundButton->SetMode(int(!SoundManager::Sfx()));
    musicButton->SetMode(int(!SoundManager::Music()));
    InitFbButton();
}

void UISettingsInterface::InitFbButton() {
    const bool isAvailable = Player::FBAvailible();
    facebookButton->SetEnabled(isAvailable);
    // The enhanced part is optional and has an enabled state of its own, which must agree with the
    // button's.
    if (auto* enhanced = facebookButton->GetComponent<EnhancedButton>()) enhanced->SetEnabled(isAvailable);
    if (socialLevelText) socialLevelText->SetText(Language::Get("settings_login_later", Player::FBLevel()));
    // Unavailable comes first, so it is shown even for a player who is logged in. The mode
    // switcher, unlike the enhanced part, has to be on the button.
    facebookButton->GetComponent<ModeSwitcher>()->SetMode(!isAvailable                        ? SocialLooks::Unavailable
                                                          : SocialManager::facebookLoggedIn() ? SocialLooks::LoggedIn
                                                                                              : SocialLooks::LoggedOut);
}

// The buttons

// The look that belongs to the other state, before the switch is thrown.
void UISettingsInterface::ToggleSound() {
    // With sound on, Sfx() gives 1, which is the mode for off. Read after the switch it would give
    // 0, and the button would keep its old look.
    soundButton->SetMode(int(SoundManager::Sfx()));
    SoundManager::ToggleSound(!SoundManager::Sfx());
}

void UISettingsInterface::ToggleMusic() {
    musicButton->SetMode(int(SoundManager::Music()));
    SoundManager::ToggleMusic(!SoundManager::Music());
}

void UISettingsInterface::ShowInfo() { UISystemInfo::Show(CurrentBundle::FullInfo()); }

void UISettingsInterface::LogInOrOut() {
    // A login reports its end through OnLogin, which redraws the button; a logout is followed by a
    // redraw right here.
    if (!SocialManager::facebookLoggedIn()) return SocialManager::FacebookLogin();
    SocialManager::FacebookLogout();
    InitFbButton();
}

void UISettingsInterface::SaveToServer() {
    // Once uploading is enabled, this needs a current player.
    if (ServerProfilesConfig::IsProfileUploadEnabled()) ProfileUploader::TryUploadProfile(*Player::Current());
}

void UISettingsInterface::Forums() { SocialManager::OpenGroupFBApp(); }
void UISettingsInterface::OpenPolicy() { NativeTools::OpenURL(ServerConfig::PrivacyPolicyURL()); }

// The problem report

void UISettingsInterface::Help() {
    // Both callbacks outlive this call, so they share the text through a counted pointer. It
    // starts empty: who continues without typing sends a report with no text of his own.
    auto report = std::make_shared<std::string>();
    Callback<const std::string&> onChange([report](const std::string& text) { *report = text; });
    Callback<> send([report] {
        MakeReport(*report);
        // Help can also be called from elsewhere, such as the vote window; the settings then open
        // after the report all the same.
        Show();
    });
    GUIController::ShowDialog(Language::Get("rate_report"),
                              {GUIController::AddTextInput(Language::Get("report_write"), onChange),
                               GUIController::AddButtonDefault(Language::Get("continue"), send)});
}

void UISettingsInterface::TellOfFailedLoad() {
    // The service may have an earlier save of this farm.
    const bool hasOtherFarms = RemoteAPI::IsOn();
    // The flag is captured, not asked again, so that the second button does what its label said
    // when the dialog was built, even if the service has gone on or off since.
    Callback<int> answer([hasOtherFarms](int button) {
        // The numbers follow the order of the labels below: 0 quits, 1 leads to the profiles or a
        // new game, 2 opens the report. Changing one order means changing the other.
        if (button == 0) NativeTools::QuitApplication();
        else if (button == 1 && hasOtherFarms) UIProfilesMenu::Show();
        else if (button == 1) UIProfilesMenu::CreateNewProfile();
        else if (button == 2) Help();
    });
    Messages::ShowDialogQueued(Language::Get("load_failed_title"), answer, Language::Get("load_failed"),
                               {Language::Get("quit_leave"),
                                {Language::Get(hasOtherFarms ? "profiles_title" : "new_game"), DialogButton::Blue},
                                {Language::Get("load_failed_report"), DialogButton::Blue}});
}

std::string UISettingsInterface::PlayerValueString() {
    const PlayerValue* value = PlayerValue::Current();
    // Without a value record the player counts as a free customer. The current player, in
    // contrast, must exist.
    return Format("Level: {0}\r\nStatus: {1}", Player::Current()->Level(),
                  value ? value->SpendingCategory() : SpendingValue::FreeCustomer);
}

// Builds the body from the player's words down to the raw profile. Parts that may be empty are
// tested first, so no heading stands without content.
void UISettingsInterface::MakeReport(const std::string& additionalText) {
    const Player& player = *Player::Current();
    std::string body;
    // Captures body by reference, so it may be used only within this function.
    auto addLine = [&](std::string_view line) { body.append(line).append("\n"); };
    if (!additionalText.empty()) {
        addLine(additionalText);
        addLine("");
    }
    if (!player.LastLoadError().empty()) {
        addLine("Last Load Error:");
        addLine(player.LastLoadError());
    }
    if (std::string blockers = Player::GetSaveBlockerList(); !blockers.empty()) addLine(blockers);
    addLine(CurrentBundle::FullInfo());
    addLine(PlayerValueString());
    addLine("");
    // Read once, both to compare it with the unread text and to append it. If the two are equal,
    // the profile goes into the mail a single time.
    const std::string stored = Preferences::GetText(PlayerLoaderLocal::Slots[0]);
    // What he misses since a start from a backup is in there.
    if (std::string unread = Preferences::GetUnread(PlayerLoaderLocal::Slots[0]); !unread.empty() && unread != stored) {
        addLine("Not loaded:");
        addLine(unread);
        addLine("");
    }
    body += stored;

    // For a user id of 42, an empty text gives "Game data from 42" and a written one "Issue report
    // from 42".
    const std::string subject = (additionalText.empty() ? "Game data from " : "Issue report from ") + player.UserId();
    // Subject and body are escaped because spaces, line breaks and signs such as & have a meaning
    // in a link; a bare & in the profile would end the body there.
    const std::string link = Format("mailto:{0}?subject={1}&body={2}", ServerConfig::HelpEmail(),
                                    StringUtils::EscapeURL(subject), StringUtils::EscapeURL(body));
    // The thanks mean that the link could be opened, not that the mail was sent.
    Messages::Show(NativeTools::OpenURL(link) ? Language::Get("report_thanks") : Language::Get("report_no_mail"),
                   answerSeconds);
}
