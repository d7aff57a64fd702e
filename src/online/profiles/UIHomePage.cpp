/*
 * Draws the window's social logins and profiles into two lists each time the page is shown, and
 * empties both on DeInit.
 */
#include "online/profiles/UIHomePage.h"

#include "engine/object/Fields.h"
#include "ui/lists/GUIList.h"

FIELDS(UIHomePage, socialLogins, profileList)

void UIHomePage::ShowPage() {
    DrawSocialList(*socialLogins);
    DrawProfileList(*profileList);
}

void UIHomePage::DeInit() {
    socialLogins->Clear();
    profileList->Clear();
}
