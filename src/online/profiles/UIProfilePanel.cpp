/*
 * Fills one row of the profile list and folds its saves in and out. Init copies the profile,
 * writes its texts and starts folded. Each click reads the present state from savesMode and draws
 * the opposite one, which fills or clears the inner list and then has the window redraw its page.
 */
#include "online/profiles/UIProfilePanel.h"

#include "core/language/Language.h"
#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "online/profiles/UIProfilesMenu.h"
#include "online/profiles/UIProfilesMenuPage.h"
#include "online/profiles/UIStatsInfo.h"
#include "online/remote/Remote.h"
#include "presentation/switching/ModeSwitcher.h"
#include "ui/lists/GUIList.h"

FIELDS(UIProfilePanel, nameText, dateStart, dateSave, stats, mode, savesMode, profileBtn, showSavesBtn, profileSaves)

void UIProfilePanel::Init(const Profile& profile) {
    Init();
    // The saves are drawn later, on a click, and by then the window may have replaced the list
    // that the reference came from.
    myProfile = profile;
    nameText->SetText(ToText(profile.id));
    dateStart->SetText(Language::Get("start_time", Format("{0} GMT {1} ", profile.date, profile.gmt)));
    mode->SetMode(Remote::VostekProfileId() != profile.id ? Looks::Other : Looks::InUse);
    if (const Save* lastSave = profile.LastSave()) {
        dateSave->SetText(Language::Get("save_time_last", Format("{0} GMT {1} ", lastSave->DateTime, lastSave->gmt)));
        stats->Init(*lastSave);
    }
    // If one of these three is missing, the row shows its texts but can't unfold.
    if (!profileSaves || !showSavesBtn || !savesMode) return;
    showSavesBtn->OnClick.AddOnce<&UIProfilePanel::SwapSaveList>(this);
    DrawSaveList(false);
}

void UIProfilePanel::Deinit() {
    if (profileBtn) profileBtn->RemoveAllListeners();
    if (showSavesBtn) showSavesBtn->RemoveAllListeners();
    if (profileSaves) profileSaves->Clear();
    GUIItem::Deinit();
}

void UIProfilePanel::SwapSaveList() { DrawSaveList(savesMode->Mode() == int(SavePanelMode::Hide)); }

void UIProfilePanel::DrawSaveList(bool isShown) {
    savesMode->SetMode(isShown ? SavePanelMode::Show : SavePanelMode::Hide);
    if (isShown) UIProfilesMenuPage::DrawSaveList(*myProfile, *profileSaves);
    else profileSaves->Clear();
    // In the next frame the row has its new height.
    Delay::Call({this, [] {
                     // The window is looked up only when the call runs, as it may be gone by then.
                     if (UIProfilesMenu* menu = UIProfilesMenu::Instanse()) menu->ReDrawCurrentPage();
                 }});
}
