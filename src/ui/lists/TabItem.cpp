/*
 * Shows a tab's picture, name, selected look and count of new things, and passes taps on as the
 * tab's number. Init and Reset both set the look through ShowSelected, which remembers the last
 * state, so a repeated call does not restart the clips.
 */
#include "ui/lists/TabItem.h"

#include "engine/anim/Animator.h"
#include "engine/anim/ClipPlayer.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/effects/AudioController.h"
#include "presentation/switching/Materials.h"

FIELDS(TabItem, icon, tabName, tabImage, CountOfNew, myButton, anims, animsNew, switchMaterials, CatNo)

void TabItem::Init(Sprite* pIcon, int pCountNew, bool pActivate, int pCatNo, Callback<int> pOnClick,
                   std::string_view pName) {
    // The other Init ignores its name argument, so the name is set here afterwards.
    Init(pIcon, pName, pActivate, pCatNo, std::move(pOnClick));
    ShowCountOfNew(pCountNew);
    if (tabName) tabName->SetText(pName);
}

void TabItem::Init(Sprite* pIcon, std::string_view, bool pActivate, int pCatNo, Callback<int> pOnClick) {
    GUIItem::Init();
    onClick = std::move(pOnClick);
    CatNo = pCatNo;
    if (icon) icon->SetSprite(pIcon);
    ShowSelected(pActivate);
}

void TabItem::Reset(bool pActivate, int pCountNew) {
    ShowSelected(pActivate);
    // The default of -1 leaves the badge alone, while 0 hides it.
    if (pCountNew != KeepBadge) ShowCountOfNew(pCountNew);
}

Button* TabItem::GetButton() const { return myButton; }

void TabItem::ShowSelected(bool selected) {
    // An empty exActive equals neither true nor false, so the first call after hiding goes through
    // whichever state it asks for.
    if (std::exchange(exActive, selected) == selected) return;
    if (anims) anims->Play(selected ? "Pressed" : "Normal");
    if (animsNew) animsNew->SetBool("IsSelected", selected);
    if (!switchMaterials) return;
    for (Image* image : {tabImage, icon})
        if (image) image->SetMaterial(selected ? Materials::Get(MaterialType::UIPostDraw) : nullptr);
}

void TabItem::ShowCountOfNew(int count) {
    if (!CountOfNew) return;
    // Zero or less hides the whole badge and leaves the old number in its text.
    CountOfNew->GetObject().Parent()->SetActive(count > 0);
    if (count > 0) CountOfNew->SetText(ToText(count));
}

void TabItem::OnTap() {
    onClick(CatNo);
    AudioController::Play(AudioController::SoundUITap);
}

void TabItem::OnEnable() {
    if (myButton) myButton->OnClick.AddOnce<&TabItem::OnTap>(this);
}

void TabItem::OnDisable() {
    if (myButton) myButton->RemoveAllListeners();
    exActive.reset();
}
