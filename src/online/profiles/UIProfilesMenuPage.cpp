#include "online/profiles/UIProfilesMenuPage.h"

#include "engine/object/Fields.h"
#include "online/profiles/UIProfilePanel.h"
#include "online/profiles/UIProfilesMenu.h"
#include "online/profiles/UISavePanel.h"
#include "online/profiles/UISocialBtn.h"
#include "online/social/SocialWrapper.h"
#include "ui/lists/GUIList.h"

FIELDS(UIProfilesMenuPage, isActive)

void UIProfilesMenuPage::DrawSocialList(GUIList& list) const {
    list.Clear();
    for (int i = -1; SocialWrapper * wrapper : owner->Wrappers()) {
        ++i;
        Sprite* icon = wrapper ? owner->GetWrapperIcon(wrapper->GetObject().Name()) : nullptr;
        if (icon) list.GetItem<UISocialBtn>(i, true)->Init(*wrapper, icon);
    }
}

void UIProfilesMenuPage::DrawProfileList(GUIList& list) const {
    list.Clear();
    for (const Profile& profile : owner->Profiles()) list.GetItem<UIProfilePanel>(nullptr, true)->Init(profile);
}

void UIProfilesMenuPage::DrawSaveList(const Profile& profile, GUIList& list) {
    list.Clear();
    for (const Gaming& gaming : profile.gamings)
        for (const Save& save : gaming.saves) list.GetItem<UISavePanel>(nullptr, true)->Init(profile, save);
}
