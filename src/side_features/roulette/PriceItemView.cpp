/*
 * Shows an item's price and how much of it the player has, in the bad colour when that is too
 * little. Init stores the price that each later Refresh compares with the current stock.
 */
#include "side_features/roulette/PriceItemView.h"

#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "state/items/PlayerItems.h"
#include "ui/fonts/FontColorSettings.h"
#include "ui_widgets/tiles/ClickableItemPrefab.h"

FIELDS(PriceItemView, priceItem, textX)

void PriceItemView::Init(const Item& price) {
    _priceItem = price.Data();
    _price = price.Count();
    priceItem->Init(_priceItem, FontColorSettings::StandartColor(), Language::Get(price.Name()));
    Refresh();
}

void PriceItemView::Refresh() {
    const double amount = _priceItem ? PlayerItems::Current()->ItemCount(_priceItem->id) : 0;
    textX->SetText(Label(amount, _price));
    textX->SetColor(amount >= _price ? FontColorSettings::StandartColor() : FontColorSettings::BadColor());
}

std::string PriceItemView::Label(double amount, double price) {
    // With 3 in stock, a price of 1 gives "3" and a price of 5 gives "3/5".
    return price == 1 ? ToText(amount) : Format("{0}/{1}", amount, price);
}
