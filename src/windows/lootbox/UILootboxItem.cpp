/*
 * A reward tile that stands still and nameless until something hits it, then plays its animation
 * and shows name and count.
 */
#include "windows/lootbox/UILootboxItem.h"

#include "core/data/DatabaseEntry.h"
#include "core/language/ExLocalization.h"
#include "core/text/ShortNumbers.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "ui_widgets/hints/UIItemHint.h"

FIELDS(UILootboxItem, Animations, nameText)

const int32_t UILootboxItem::AnimHit = NameHash("hit");

// The animation speed itself is the state, so there is no flag to keep in step.
bool UILootboxItem::IsPaused() const { return Animations->Speed() <= 0; }
void UILootboxItem::Pause() { Animations->SetSpeed(0); }
void UILootboxItem::Unpause() { Animations->SetSpeed(1); }

void UILootboxItem::OnEnable() {
    ItemPrefab::OnEnable();
    visibleCount = 1;
    nameText->SetText("");
}

void UILootboxItem::ShowHint() {
    ItemPrefab::ShowHint();
    if (UIItemHint* hint = UIItemHint::Find()) hint->HideShowButton();
}

// The count replaces the one shown before and isn't added to it, so callers pass the whole amount
// to be seen.
void UILootboxItem::ShowHit(double count) {
    Unpause();
    Animations->SetTrigger(AnimHit);
    visibleCount = count;
    TextPanel->SetActive(true);
    if (Entry()) nameText->SetText(ExLocalization::CapitalLocalize(Entry()->Name()));
    Text->SetText(ToStringShortened(count));
}
