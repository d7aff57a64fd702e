/*
 * Lets the player settle the kind and count of one pending pick. Init stores the item, the two
 * callbacks and the caller's functions in pick; SelectItem and the count buttons then change the
 * selection, and SetProgress shows it. AcceptItem writes the result into the pick's item and
 * answers the caller, while the closing of the storage window cancels a pick that is still
 * unanswered.
 */
#include "windows/storage/UILoadGoods.h"

#include "core/language/ExLocalization.h"
#include "core/text/ShortNumbers.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "ui/windows/GUIManager.h"
#include "windows/storage/UIStorage.h"

FIELDS(UILoadGoods, sendOrder, upButton, downButton, maxButton, itemImage, itemNameText, emptyText, countBlock,
       priceBlock, vipCurCount, vipMaxCount, priceText)

static double DefaultItemLimiter(const ItemData&) { return 999; }
static double LoadedCountDefault(const ItemData&, const Item&) { return 0; }
static Item DefaultPriceCalculator(const Item& item) {
    return Item(Item::Coin(), item.Data()->BasicPrice * item.Count());
}

static double Held(const ItemData& kind) { return PlayerItems::Current()->ItemCount(kind.id); }

void UILoadGoods::OnWake() {
    instance = this;
    sendOrder->OnClick.Add<&UILoadGoods::AcceptItem>(this);
    maxButton->OnClick.Add<&UILoadGoods::UpMax>(this);
    upButton->OnClick.Add<&UILoadGoods::Up>(this);
    downButton->OnClick.Add<&UILoadGoods::Down>(this);
    if (auto* window = GUIManager::GetWindow<UIStorage>())
        window->OnThisClosed.Add<&UILoadGoods::OnStorageClosed>(this);
}

void UILoadGoods::Init(const Item& item, bool showCountSelector, Callback<> onSelected, Callback<> onCanceled,
                       ItemLimiter itemLimiter, PriceCalculator priceCalculator, LoadedCount loadedCount) {
    // Empty functions are replaced by the defaults here, so the code below calls them without a
    // test.
    pick = {.itemTarget = item,
            .showCountSelector = showCountSelector,
            .onSelected = std::move(onSelected),
            .onCanceled = std::move(onCanceled),
            .itemLimiter = itemLimiter ? std::move(itemLimiter) : DefaultItemLimiter,
            .priceCalculator = priceCalculator ? std::move(priceCalculator) : DefaultPriceCalculator,
            .loadedCount = loadedCount ? std::move(loadedCount) : LoadedCountDefault};
    // Set before SelectItem, which fits this count to the limit of the kind.
    currentCount = item.Count();
    SelectItem(item.Data());
}

void UILoadGoods::SelectItem(const ItemData* kind) {
    // Without a target there is no pick to fill, so whatever kind is passed, the panel shows none.
    if (!pick.itemTarget) kind = nullptr;
    if (!kind) {
        currentCount = currentMax = 0;
    } else if (kind != itemSelected) {
        currentMax = LargestCount(*kind);
        // The upper limit is applied last: a count of 0 rises to 1, 8 with a limit of 5 becomes 5,
        // and with a limit of 0 the result is 0 rather than 1.
        currentCount = std::min(std::max(currentCount, 1.0), currentMax);
    } else {
        // The same kind again keeps its count, unless fewer can be taken by now.
        currentCount = std::min(currentCount, LargestCount(*kind));
    }
    itemSelected = kind;
    ShowKind();
    SetProgress();
}

double UILoadGoods::LargestCount(const ItemData& kind) const {
    // With a limiter of 999, 12 held and 4 loaded, 8 remain. With 3 held and 4 loaded the
    // difference is -1, which the outer max lifts to 0.
    return std::max(0.0, std::min(pick.itemLimiter(kind), Held(kind) - pick.loadedCount(kind, pick.itemTarget)));
}

void UILoadGoods::ShowKind() {
    const ItemData* kind = itemSelected;
    sendOrder->GetObject().SetActive(kind);
    emptyText->SetEnabled(!kind);
    itemImage->SetEnabled(kind);
    if (kind) itemImage->SetSprite(kind->icon);
    itemNameText->SetText(kind ? ExLocalization::CapitalLocalize(kind->Name()) : Language::Get("loadgoods_pick"));
}

void UILoadGoods::SetProgress() {
    // A pick of a kind alone hides the count and the price, so neither is worked out.
    const bool counts = itemSelected && pick.showCountSelector;
    countBlock->SetActive(counts);
    priceBlock->SetActive(counts);
    if (!counts) return;

    vipCurCount->SetText(Format("{0}/", currentCount));
    vipMaxCount->SetText(ToStringShortened(currentMax));
    // At a count of 0 the calculator isn't asked, so it needn't cope with an empty stack.
    const double price = currentCount > 0 ? pick.priceCalculator(Item(itemSelected.Get(), currentCount)).Count() : 0;
    priceText->SetText(ToStringShortened(price));
}

void UILoadGoods::Up() {
    // With no kind selected both values are 0, so the count can't rise.
    currentCount = std::min(currentCount + 1, currentMax);
    SetProgress();
}

void UILoadGoods::Down() {
    // May go down to 0, although a newly chosen kind starts at 1 if there is any.
    currentCount = std::max(currentCount - 1, 0.0);
    SetProgress();
}

void UILoadGoods::UpMax() {
    if (!itemSelected) return;
    // The limit is worked out anew, so goods that came or went since the kind was chosen are
    // counted.
    currentCount = currentMax = LargestCount(*itemSelected);
    SetProgress();
}

// The callbacks are dropped before the call: a caller usually answers by closing the window, which would cancel.
void UILoadGoods::AcceptItem() {
    if (!itemSelected) return;
    pick.itemTarget.SetData(itemSelected);
    pick.itemTarget.SetCount(currentCount);
    pick.onCanceled = {};
    std::exchange(pick.onSelected, {})();
}

// The same here: the caller may answer with the next pick.
void UILoadGoods::OnStorageClosed() {
    itemSelected = nullptr;
    // The old pick lives on as a temporary until its callback returns, while a new Init may
    // already fill the emptied member.
    std::exchange(pick, {}).onCanceled();
}
