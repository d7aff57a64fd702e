#pragma once

#include "ui/lists/GUIItem.h"

namespace Engine {
class Animator;
class Button;
class ClipPlayer;
class Image;
class Sprite;
}

// The button of one tab. A tap only reports the tab's number: the window selects, by Reset on each of its tabs.
class TabItem : public GUIItem {
    OBJECT(TabItem, GUIItem)
public:
    static constexpr int KeepBadge = -1;

    int CatNo = 0;

    using GUIItem::Init;
    void Init(Sprite* pIcon, int pCountNew, bool pActivate, int pCatNo, Callback<int> pOnClick, std::string_view pName);
    // Badge and name stay as they are.
    void Init(Sprite* pIcon, std::string_view pName, bool pActivate, int pCatNo, Callback<int> pOnClick);
    void Reset(bool pActivate, int pCountNew = KeepBadge);
    Button* GetButton() const;

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnTap();
    void ShowSelected(bool selected);
    void ShowCountOfNew(int count);

    Ref<Image> icon, tabImage;
    Ref<Text> tabName;
    Ref<Text> CountOfNew;  // its parent is the badge
    Ref<Button> myButton;
    Ref<ClipPlayer> anims;   // "Pressed" and "Normal"
    Ref<Animator> animsNew;  // "IsSelected"
    bool switchMaterials = true;

    Callback<int> onClick;
    std::optional<bool> exActive;  // unknown after hiding: a clip may have left the tab looking selected
};
