#include "windows/parts/ShownPrice.h"

#include "core/language/Language.h"
#include "core/text/ShortNumbers.h"
#include "engine/ui/Text.h"

void ShownPrice::Show(double price, SceneObject& icon, Text& text) {
    // The word for nothing is written each time: the language may have changed.
    if (std::abs(price - std::exchange(lastPrice, price)) <= tolerance && price > 0) return;
    icon.SetActive(price > 0);
    text.SetText(price > 0 ? ToStringShortened(price) : Language::Get("free"));
}
