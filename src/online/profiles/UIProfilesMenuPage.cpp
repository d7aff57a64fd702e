/*
 * Holds the drawing that the pages share: each method clears the list it is given, then adds rows
 * from the window's data or from the profile passed in. The social and profile lists need owner,
 * which Init sets when the window opens.
 */
#include "online/profiles/UIProfilesMenuPage.h"

#include "engine/object/Fields.h"
#include "online/profiles/UIProfilePanel.h"
#include "online/profiles/UIProfilesMenu.h"
#include "online/profiles/UISavePanel.h"
#include "online/profiles/UISocialBtn.h"
#include "online/social/SocialWrapper.h"
#include "ui/lists/GUIList.h"

FIELDS(UIProfilesMenuPage, isActive)

// What a player keeps is far less; the service may send any number.
static constexpr size_t mostRows = 100;

void UIProfilesMenuPage::DrawSocialList(GUIList& list) const {
    list.Clear();
    for (int i = -1; SocialWrapper * wrapper : owner->Wrappers()) {
        // Wrappers without an icon are counted too: with icons for the first and third alone, rows
        // 0 and 2 are filled.
        ++i;
        Sprite* icon = wrapper ? owner->GetWrapperIcon(wrapper->GetObject().Name()) : nullptr;
        if (icon) list.GetItem<UISocialBtn>(i)->Init(*wrapper, icon);
    }
}

void UIProfilesMenuPage::DrawProfileList(GUIList& list) const {
    list.Clear();
    for (const Profile& profile : owner->Profiles() | std::views::take(mostRows))
        list.GetItem<UIProfilePanel>()->Init(profile);
}

void UIProfilesMenuPage::DrawSaveList(const Profile& profile, GUIList& list) {
    list.Clear();
    // Shared by all gamings: if the first has 60 saves, the next may add 40.
    size_t room = mostRows;
    for (const Gaming& gaming : profile.gamings)
        for (const Save& save : gaming.saves | std::views::take(room)) {
            list.GetItem<UISavePanel>()->Init(profile, save);
            --room;
        }
}
