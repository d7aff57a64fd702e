/*
 * Passes calls on to a mode switcher, a text and a button. The mode is cast from the switcher's
 * number, so its 0 must mean Free and its 1 Price.
 */
#include "ui_widgets/buttons/PriceButton.h"

#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "presentation/switching/ModeSwitcher.h"

FIELDS(PriceButton, mode, price, button)
METHODS(PriceButton, SetMode, SetPrice)

PriceButton::Modes PriceButton::Mode() const { return Modes(mode->Mode()); }
void PriceButton::SetMode(Modes value) { mode->SetMode(value); }
// Changes only the text; the mode stays as it was.
void PriceButton::SetPrice(int value) { price->SetText(ToText(value)); }
Button& PriceButton::GetButton() const { return *button; }
