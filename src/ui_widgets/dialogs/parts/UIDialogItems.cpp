/*
 * Fills a list with one tile for each item: a plain count, or a buy tile if the record is an
 * ItemListBuy. The room for buy buttons shows only if some buy tile isn't complete at the start.
 */
#include "ui_widgets/dialogs/parts/UIDialogItems.h"

#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "state/player/Player.h"
#include "ui/lists/GUIList.h"
#include "ui_widgets/tiles/BuyItemPrefab.h"

FIELDS(UIDialogItems, Message, Items, buttonRoom)

static SceneObject* Buyer() { return Player::Current() ? &Player::Current()->GetObject() : nullptr; }

void UIDialogItems::Init(UIDialog&, const Element& record) {
    auto list = Expect<DialogElements::ItemList>(record);
    Message->GetObject().SetActive(!list->Title.empty());
    Message->SetText(list->Title);

    Items->Clear();
    Items->GetObject().SetActive(!list->Items.empty());
    const bool forSale = list->DynamicType().IsA<DialogElements::ItemListBuy>();
    bool isAnyMissing = false;
    for (const Item& item : list->Items) {
        // The |= doesn't stop early as || would, so tiles are still made for the items after the
        // first missing one.
        if (forSale) isAnyMissing |= AddBuyTile(item).Mode() != BuyItemPrefab::ItemMode::TaskComplete;
        else Items->GetItem<ItemPrefab>()->ShowCount(item);
    }
    // Buying doesn't take it away again: what costs would move under the finger.
    if (buttonRoom) buttonRoom->SetActive(isAnyMissing);
}

BuyItemPrefab& UIDialogItems::AddBuyTile(const Item& item) {
    auto* tile = Items->GetItem<BuyItemPrefab>();
    // After a purchase the tile is filled again with the same item, this time with an empty
    // callback. The item is copied, as the callback outlasts the loop.
    Callback<> showBought{tile, [tile, item] { tile->Init(item, Callback<>(), Buyer()); }};
    tile->Init(item, showBought, Buyer());
    return *tile;
}
