/*
 * Declares a list row that is filled from a Profile and switches between folded and unfolded
 * saves.
 */
#pragma once

#include "online/remote/Profile.h"
#include "ui/lists/GUIItem.h"

namespace Engine {
class Button;
}
class GUIList;
class ModeSwitcher;
class UIStatsInfo;

// A profile in the list, which unfolds its saves.
class UIProfilePanel : public GUIItem {
    OBJECT(UIProfilePanel, GUIItem)
public:
    enum class Looks : uint8_t { InUse, Other };
    // Show is 0 and Hide is 1; SwapSaveList compares that number with the switcher's mode.
    enum class SavePanelMode : uint8_t { Show, Hide };

    using GUIItem::Init;
    void Init(const Profile& profile);
    void Deinit() override;

private:
    void SwapSaveList();
    void DrawSaveList(bool isShown);

    Ref<Text> nameText, dateStart, dateSave;
    Ref<UIStatsInfo> stats;
    Ref<ModeSwitcher> mode, savesMode;
    Ref<Button> profileBtn, showSavesBtn;
    Ref<GUIList> profileSaves;

    // Empty until Init; DrawSaveList reads it unchecked when it unfolds, so Init must come first.
    std::optional<Profile> myProfile;
};
