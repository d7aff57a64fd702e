/*
 * Fills a row with one save's time and figures; its button asks to switch to that save.
 */
#include "online/profiles/UISavePanel.h"

#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "online/profiles/UIProfilesMenu.h"
#include "online/profiles/UIStatsInfo.h"

FIELDS(UISavePanel, dateSave, saveBtn, stats)

void UISavePanel::Init(const Profile& owner, const Save& save) {
    dateSave->SetText(Language::Get("save_time", Format("\n{0} GMT {1} ", save.DateTime, save.gmt)));
    stats->Init(save);
    saveBtn->RemoveAllListeners();
    Profile chosen;  // its number alone: each row would hold all the others' saves
    chosen.id = owner.id;
    // Both are copies, as the list they came from may be replaced before the click. The id is
    // enough of the profile, because the save is passed along.
    saveBtn->AddListener({this, [chosen, save] { UIProfilesMenu::SwitchToProfile(chosen, save); }});
}

void UISavePanel::Deinit() {
    saveBtn->RemoveAllListeners();
    GUIItem::Deinit();
}
