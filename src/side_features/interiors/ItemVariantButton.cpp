/*
 * Sets up a button for one variant with its click action, icon and look, and gives it the hidden
 * look once it has been disabled.
 */
#include "side_features/interiors/ItemVariantButton.h"

#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "presentation/switching/ModeSwitcher.h"

FIELDS(ItemVariantButton, button, buttonMode, preview)

void ItemVariantButton::Init(Callback<> onClick, Sprite* icon, bool isSelected) {
    Init();
    if (!button) button = GetComponent<Button>();
    // The button may be set up repeatedly, and old actions would run along with the new one.
    button->RemoveAllListeners();
    button->AddListener(std::move(onClick));
    if (preview) preview->SetSprite(icon);
    buttonMode->SetMode(isSelected ? Look::Selected : Look::Normal);
}

void ItemVariantButton::OnDisable() {
    // Checked later, so that a button which is active again by then keeps its look.
    Delay::Call({this, [this] {
                     if (!GetObject().IsActiveInScene()) buttonMode->SetMode(Look::Hidden);
                 }});
}
