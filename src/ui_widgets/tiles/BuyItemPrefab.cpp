/*
 * Shows a needed item and offers to buy what is missing of it. The Init for an item fills the
 * tile, stores the offer and then picks mode and price, while BuyItem later works from the stored
 * count, action and source. A recount goes through the same Init, so the price follows what is
 * owned.
 */
#include "ui_widgets/tiles/BuyItemPrefab.h"

#include "core/language/Language.h"
#include "core/text/ShortNumbers.h"
#include "economy/pricing/GamePricing.h"
#include "economy/pricing/Payment.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "state/items/ItemData.h"

FIELDS(BuyItemPrefab, BuyItemButton, BuyItemAltButton, Price, Shortage)

static bool IsCurrency(const ItemData* kind) { return kind && kind->Settings().IsCurrency; }

void BuyItemPrefab::Init(const DatabaseEntry* entry, Color color, std::string_view text, bool isActive,
                         bool useFontColorSettings) {
    buyCount = 0;
    buyObject = nullptr;
    onBuy = nullptr;
    MarkedItemPrefab::Init(entry, color, text, isActive, useFontColorSettings);
    ChooseMode(ItemKind(), isActive);
}

void BuyItemPrefab::Init(const Item& item, Callback<> buyAction, SceneObject* source) {
    const ItemData* kind = item.Data();
    if (!kind) return Init(kind, "", true, true);

    const double owned = OwnedCount(kind->id);
    Init(kind, item.Count(), owned, true, true);
    // Stored only after the tile's Init, since the plain Init clears the offer.
    buyObject = source;
    buyCount = item.Count();
    onBuy = std::move(buyAction);
    ChooseMode(kind, owned >= buyCount);
    // With 10 needed and 7 owned, 3 are missing; with 12 owned it is 0 and not -2.
    const Item missing(kind, std::max(buyCount - owned, 0.0));
    if (IsCurrency(kind)) {
        if (Shortage) Shortage->SetText(Language::Get("tile_get_currency", ToStringShortened(missing.Count())));
    } else if (Price) {
        Price->SetText(ToStringShortened(GamePricing::ItemPrice(missing)));
    }
}

// The offer stays, at the price of what is missing now.
void BuyItemPrefab::Recount(double owned) {
    // The action is handed over by value, so it survives the clearing of onBuy inside Init.
    if (buyCount > 0) Init(Item(ItemKind(), buyCount), onBuy, buyObject);
    else MarkedItemPrefab::Recount(owned);
}

void BuyItemPrefab::BuyItem() {
    const ItemData* kind = ItemKind();
    if (!kind) throw std::logic_error("The tile shows no item that could be bought");
    // The bank gets only the currency's id; the stored action isn't run on this way.
    if (IsCurrency(kind)) Payment::ShowBank(kind->id);
    else Payment::PurchaseShortage(Item(kind, buyCount), onBuy, {}, buyObject, false);
}

void BuyItemPrefab::ChooseMode(const ItemData* kind, bool isComplete) {
    // Being complete comes first, so a currency that the player has enough of shows no way to the
    // bank.
    SetMode(isComplete ? ItemMode::TaskComplete : IsCurrency(kind) ? ItemMode::Currency : ItemMode::TaskNotComplete);
}

void BuyItemPrefab::ShowMark(float delay) {
    SetMode(ItemMode::TaskComplete);
    MarkedItemPrefab::ShowMark(delay);
}

void BuyItemPrefab::OnWake() {
    MarkedItemPrefab::OnWake();
    for (Button* button : {BuyItemButton, BuyItemAltButton})
        if (button) button->OnClick.AddOnce<&BuyItemPrefab::BuyItem>(this);
}
