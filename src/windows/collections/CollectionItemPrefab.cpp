/*
 * Shows an item of a collection with its count and sells one to a player who has none. Init fills
 * the tile and decides whether the button is seen; a click leads to BuyItem, which shows a dialog
 * with the gem price, and its button calls Buy. Payment then runs the delivery once the price is
 * paid.
 */
#include "windows/collections/CollectionItemPrefab.h"

#include "core/language/Language.h"
#include "economy/pricing/GamePricing.h"
#include "economy/pricing/Payment.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "presentation/switching/ModeSwitcher.h"
#include "services/statistics/Statistics.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "ui/requests/GUIController.h"

FIELDS(CollectionItemPrefab, twin, modes, BuyButton)

// The payment takes the price of what is lacking. The item is then paid for, so no full storage may refuse it.
static void Buy(const Item& item) {
    // One that arrived while the dialog was open would be taken as its own price.
    if (PlayerItems::Current()->CanRemoveItem(item)) return;
    // The item is captured by value, because the payment may finish after this function has
    // returned.
    Callback<> deliver([item] {
        PlayerItems::Current()->AddItem(item, nullptr, ProcessMethod::NoCheck);
        Statistics::SetEvent(StatEvent::EVENT, {"buy_item", item.Name()});
    });
    // The player has already agreed in the dialog of BuyItem, so no second one is shown.
    Payment::Pay(item, deliver, {}, nullptr, /*showBuyDialog*/ false);
}

void CollectionItemPrefab::Init(const ItemData* kind, bool hide) { Init(kind, StandartColor(), hide, true); }

void CollectionItemPrefab::Init(const ItemData* kind, Color color, bool hide, bool useFontColorSettings) {
    twin->SetSprite(kind ? kind->icon.Get() : nullptr);
    SetMode(hide ? Modes::None : Modes::Ready);
    // The base's flag means shown, hence the negation. A hidden or empty tile gets no count.
    ItemPrefab::Init(kind, color, kind && !hide ? ToText(OwnedCount(kind->id)) : "", !hide, useFontColorSettings);
    // hasItem asks about the kind that the base holds, so this has to follow the base's Init.
    BuyButton->GetObject().SetActive(kind && !hasItem());
    BuyButton->OnClick.AddOnce<&CollectionItemPrefab::BuyItem>(this);
}

CollectionItemPrefab::Modes CollectionItemPrefab::Mode() const { return Modes(modes->Mode()); }
void CollectionItemPrefab::SetMode(Modes value) { modes->SetMode(value); }

void CollectionItemPrefab::BuyItem() {
    // An empty tile has nothing to sell.
    if (!ItemKind()) return;
    const Item item(ItemKind(), 1);
    const Item price(Item::GemID(), GamePricing::ItemPrice(item));
    GUIController::ShowDialog(
        Language::Get("collection"),
        {GUIController::AddItemsList("", {item}),
         GUIController::AddButtonDefault(Language::Get("naw_button"), Callback<>([item] { Buy(item); }), price)});
}
