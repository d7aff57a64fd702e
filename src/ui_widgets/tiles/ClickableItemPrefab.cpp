/*
 * Keeps the id of the item that a tile shows, from which its hint is made, and lets the icon
 * pulse. Each Init here sets that id, to Item::NoKind when there is no item. The pulse is a single
 * tween that plays forward and is turned back by its own finish event.
 */
#include "ui_widgets/tiles/ClickableItemPrefab.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Strings.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/tweens/TweenScale.h"
#include "state/items/ItemData.h"
#include "ui_widgets/hints/UIItemHint.h"

FIELDS(ClickableItemPrefab, iconScaleTweener)

static constexpr float pulseScale = 1.2f, pulseSeconds = 0.15f;

void ClickableItemPrefab::Init(const DatabaseEntry* entry, Color color, std::string_view text, bool isActive,
                               bool useFontColorSettings) {
    ItemPrefab::Init(entry, color, text, isActive, useFontColorSettings);
    // The entry may be something other than an item, and its id must not be looked up as one.
    myId = ItemKind() ? EntryID() : Item::NoKind;
}

void ClickableItemPrefab::Init(int id, int count, int need) {
    showHint = true;
    // With 3 of 5 the text is "3/5". The count of 0 in the Item doesn't matter, as only its kind
    // is read.
    Show(Item(id, 0).Data(), NeedColor(need, count), Format("{0}/{1}", count, need));
}

void ClickableItemPrefab::Init(const ItemData* kind, Color color, std::string_view text) {
    Show(kind, color, mask.empty() ? std::string(text) : Format(mask, text));
}

void ClickableItemPrefab::Show(const ItemData* kind, Color color, std::string_view text) {
    myId = kind ? kind->id : Item::NoKind;
    Init(kind ? kind->icon.Get() : nullptr, text, false);
    // Set last, because the Init for a bare icon takes no color.
    if (Text) Text->SetColor(color);
}

void ClickableItemPrefab::MaximazeIcon() {
    if (!iconScaleTweener) return;
    // A tween's beginning depends on its direction, so it is turned forward first.
    iconScaleTweener->SetTweenFactor(0);
    iconScaleTweener->PlayForward();
    iconScaleTweener->ResetToBeginning();
}

void ClickableItemPrefab::MinIcon() {
    if (Image) Image->GetObject().SetLocalScale(Vector3(1));
}

void ClickableItemPrefab::TurnPulseBack() {
    // The end of the way back is reported too, and the check lets the pulse rest there. Up and
    // back take 0.15 s each.
    if (iconScaleTweener->GetDirection() == AnimationOrTween::Direction::Forward) iconScaleTweener->PlayReverse();
}

void ClickableItemPrefab::ShowHint() {
    if (UIItemHint* hint = UIItemHint::Find(); hint && showHint) hint->Init(Item(myId, 0), &GetObject());
}

void ClickableItemPrefab::OnWake() {
    ItemPrefab::OnWake();
    // Without a tween nothing is registered, which is why TurnPulseBack can use it unchecked.
    if (!iconScaleTweener) return;
    iconScaleTweener->method = UITweener::Method::EaseInOut;
    iconScaleTweener->from = Vector3(1);
    iconScaleTweener->to = Vector3(pulseScale);
    iconScaleTweener->duration = pulseSeconds;
    iconScaleTweener->AddOnFinished(EventDelegate::Of<&ClickableItemPrefab::TurnPulseBack>(this));
}
