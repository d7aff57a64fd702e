#pragma once

#include "engine/scene/Component.h"

class GUIList;
class UIProfilesMenu;
struct Profile;

// One page of the profiles window.
class UIProfilesMenuPage : public Component {
    OBJECT(UIProfilesMenuPage, Component)
public:
    // Whether its tab leads to it.
    bool IsActive() const { return isActive; }

    // At every opening of the window.
    virtual void Init(UIProfilesMenu* window) { owner = window; }
    // Also when the list of profiles has changed.
    virtual void ShowPage() = 0;
    // Its rows have changed their size.
    virtual void ReDrawPage() {}
    virtual void DeInit() {}

    static void DrawSaveList(const Profile& profile, GUIList& list);

protected:
    void DrawSocialList(GUIList& list) const;
    void DrawProfileList(GUIList& list) const;

    Ref<UIProfilesMenu> owner;

private:
    bool isActive = true;
};
