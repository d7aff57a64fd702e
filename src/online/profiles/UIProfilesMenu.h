#pragma once

#include "engine/object/Task.h"
#include "online/remote/Profile.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Button;
class Sprite;
class Text;
}
class GUIList;
class SocialWrapper;
class UIProfilesMenuPage;

// The player's profiles on the profile service, with their saves. Its pages lie behind tabs (UIProfilePageButton).
// It doesn't open during a visit or a preview, where all that it offers would touch the wrong farm.
class UIProfilesMenu : public WindowBase {
    OBJECT(UIProfilesMenu, WindowBase)
public:
    struct WrapperIcon {
        RECORD(WrapperIcon)
        std::string wrapperName;
        Ref<Sprite> icon;
    };
    static constexpr size_t MostProfiles = 7;

    static UIProfilesMenu* Instanse() { return instance; }
    static void Show();

    // Each asks first.
    static void CreateNewProfile();
    static void SwitchToProfile(const Profile& profile, const Save& save);
    static void DeleteProfile(const Profile& profile);

    // Ignores a page that isn't among its own.
    void OpenPage(UIProfilesMenuPage* page);
    void ReDrawCurrentPage();

    // Null without one.
    Sprite* GetWrapperIcon(std::string_view wrapperName) const;
    void FillSocialBtnList(GUIList& list) const;

    // Empty until the service has answered.
    const std::vector<Profile>& Profiles() const { return profiles; }
    // The one in use; null until it is listed.
    const Profile* CurrentProfile();
    const std::vector<Ref<SocialWrapper>>& Wrappers() const { return wrappers; }

    void OnWake() override;

protected:
    bool TryOpen() override;
    void OnOpen() override;
    void OnClose() override;

private:
    void OnProfilesJoined();
    void ShowCurrentPage();
    Task<> LoadProfiles();
    void SetNote(std::string_view key);

    static inline Ref<UIProfilesMenu> instance;

    Ref<Button> closeButton;
    std::vector<Ref<UIProfilesMenuPage>> pages;
    std::vector<WrapperIcon> wrapperIcons;
    Ref<Text> note;  // why there is no profile to see

    int listings = 0;  // an earlier one's answer is out of date
    std::vector<Profile> profiles;
    std::optional<Profile> currentProfile;
    Ref<UIProfilesMenuPage> currentPage;
    std::vector<Ref<SocialWrapper>> wrappers;
};
