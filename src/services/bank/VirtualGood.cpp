/*
 * Describes a bundle for sale and grants it. Purchase finds the good by the store's product id,
 * gives its items to the current player, and tells subscribers last. GetItems decides which of the
 * authored lines are given.
 */
#include "services/bank/VirtualGood.h"

#include "core/platform/CurrentBundle.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"
#include "services/bank/BankBundles.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"

FIELDS(VirtualGood::Content, Item, QuestsRequired)
FIELDS(VirtualGood, Tag, price, CanPurchase, MaxItems, BundleContent, Page, Image, Sticker)

int VirtualGood::Content::Id() const { return Item.Data() ? Item.Data()->id : ::Item::NoKind; }

double VirtualGood::Content::GetAmount() const {
    const PlayerItems* items = PlayerItems::Current();
    // The formula sees the player's present count of this item as C and his level as L; without a
    // current player they are 0 and 1.
    return Item.GetCount({{"C", items ? items->ItemCount(Id()) : 0}, {"L", items ? items->GetPlayer()->Level() : 1}});
}

bool VirtualGood::Content::IsAvailable() const { return QuestHelpers::AllComplete(QuestsRequired); }

// Tag "gems" in bundle "app" gives "gems.app". BankBundles::getBySKU compares with this text, so
// another format would no longer match the ids in the purchase history.
std::string VirtualGood::ShopTag() const { return Format("{0}.{1}", Tag, CurrentBundle::Identifier()); }

std::string VirtualGood::PriceText() const {
    return priceText.empty() ? Format("{0} {1}", price, Currency()) : priceText;
}

bool VirtualGood::Contains(int itemId) const {
    return std::ranges::any_of(BundleContent, [&](const Content& line) { return line.Id() == itemId; });
}

ItemList VirtualGood::GetItems() const {
    ItemList items;
    // A line that isn't available takes up no place: with MaxItems 2 and the first of three lines
    // locked, the other two are given.
    for (const Content& line : BundleContent)
        if (std::ssize(items) < MaxItems && line.IsAvailable()) items.push_back(line.GetItem());
    return items;
}

void VirtualGood::Purchase(std::string_view sku) {
    VirtualGood* good = BankBundles::getBySKU(sku);
    // An unknown product id ends here, with nothing granted or noted.
    if (!good) return Log::Error(Format("Not found good for {0}", sku));
    PlayerItems::Current()->AddItems(good->GetItems(), nullptr, ProcessMethod::NoCheck, DisplayType::Normal);
    BankBundles::AddBuy(sku);
    // Saved after the items are in and before subscribers hear of it, so the save doesn't depend
    // on them.
    Player::Current()->Save();
    good->TellOfPurchase();
}

void VirtualGood::TellOfPurchase() {
    // Failures of subscribers come back as text and are logged.
    if (std::string failures = OnGlobalPurchased.CallSafe(*this); !failures.empty()) Log::Error(failures, this);
}
