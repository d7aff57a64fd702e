#pragma once

#include "engine/object/Listening.h"
#include "engine/object/Routine.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Button;
class Text;
}
class FriendsIcon;
class ModeSwitcher;
class PooledScrollPanel;
class SocialData;

// The player's friends, to visit them. Opening it also learns, friend by friend, who has a farm on the older profile
// server; each is asked about once a day.
class UIFriendsInterface : public WindowBase {
    OBJECT(UIFriendsInterface, WindowBase)
public:
    static void Show();
    void CallOpen() { Open(); }
    void Init();

    void OnWake() override;

protected:
    bool TryOpen() override;
    void OnOpen() override;
    void OnClose() override;

private:
    void ShowNote();
    void LogInOrInvite();
    Routine CheckProfilesRoutine();
    bool IsDue(const SocialData& person) const;
    void RefreshIconOf(const SocialData* person) const;

    Ref<Button> closeButton, facebookButton;
    Ref<ModeSwitcher> facebookButtonMode;  // logged out, logged in
    Ref<PooledScrollPanel> friendsList;    // of FriendsIcons
    Ref<Text> note;                        // while no friend is known
    int64_t ProfileLoadCooldown = 86400;

    RoutineHandle checkProfiles;
    Listening heard{this};
};
