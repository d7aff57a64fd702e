/*
 * Shows what one storage holds, to browse it or to let the player pick something for a caller.
 * Show, GetItem, GetItemData and Open pack their wishes into a Request; OpenFor stores it in the
 * window and opens it. From there ShowTarget sets the title and the bars and picks a category,
 * whose tabs and tiles are filled next, the tiles over several frames. In the selecting modes a
 * tap on a tile goes to UILoadGoods, which gets its pick after the window has opened. OnClose
 * drops the request and remembers the amount for the next animation.
 */
#include "windows/storage/UIStorage.h"

#include "core/language/ExLocalization.h"
#include "core/language/LanguageReciever.h"
#include "engine/anim/Easing.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "presentation/switching/ModeSwitcher.h"
#include "state/entities/EntityBase.h"
#include "state/items/PlayerItems.h"
#include "ui/bars/UIValueSlider.h"
#include "ui/lists/GUIList.h"
#include "ui/lists/TabItem.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/dialogs/StorageUpgradeOffer.h"
#include "ui_widgets/tiles/ItemPrefab.h"

FIELDS(UIStorage, extendButton, leftButton, rightButton, items, tabs, emptyNote, progressBars, storeName, storeIcon,
       storeModeSwitch, limitModeSwitcher, loadGoodsWindow, Categories)

static constexpr double FillSecondsPerItem = 0.2, LongestFillSeconds = 2, UpdateSeconds = 3;

static const auto& Storages() { return PlayerItems::Current()->Storages(); }
static ItemStorage* StorageOf(const Item& item) { return &PlayerItems::Current()->GetStorage(item.Id()); }

UIStorage* UIStorage::Show(ItemStorage* storage) {
    auto* window = GUIManager::GetWindow<UIStorage>();
    // A null storage stands for the first one, see TargetStorage.
    if (window) window->OpenFor({.storage = storage});
    return window;
}

UIStorage* UIStorage::GetItem(const Item& item, Callback<> onSelected, Callback<> onCanceled,
                              UILoadGoods::ItemLimiter itemLimiter, UILoadGoods::PriceCalculator priceCalculator,
                              UILoadGoods::LoadedCount loadedCount) {
    Request request{.storage = StorageOf(item), .mode = StorageMode::Selecting};
    // The limiter also filters the tiles: a kind of which the caller takes 0 isn't listed. The
    // lambda keeps its own copy, because the original is moved into the picker below.
    if (itemLimiter) request.isItemVisible = [itemLimiter](const Item& held) { return itemLimiter(*held.Data()) > 0; };

    auto* window = GUIManager::GetWindow<UIStorage>();
    // Init has to follow OpenFor, which closes a window that is already open; that would cancel a
    // pick set before. If the window is missing or doesn't open, the caller is cancelled at once
    // and isn't left waiting.
    if (window && window->OpenFor(std::move(request)))
        window->loadGoodsWindow->Init(item, true, std::move(onSelected), std::move(onCanceled), std::move(itemLimiter),
                                      std::move(priceCalculator), std::move(loadedCount));
    else onCanceled();
    return window;
}

UIStorage* UIStorage::GetItemData(const Item& item, Callback<> onSelected, Callback<> onCanceled,
                                  ItemList allowedItems) {
    auto* window = GUIManager::GetWindow<UIStorage>();
    // The allowed items take the place of the storage's contents, and no count is asked for.
    if (window && window->OpenFor({StorageOf(item), StorageMode::SingleSelecting, std::move(allowedItems)}))
        window->loadGoodsWindow->Init(item, false, std::move(onSelected), std::move(onCanceled));
    else onCanceled();
    return window;
}

void UIStorage::Extend(ItemStorage* storage) {
    if (storage) StorageUpgradeOffer::Extend(*storage);
}

void UIStorage::Extend(const ItemList& items) { PlayerItems::Current()->StorageRequestUpgrade(items); }

// Falls back to the first storage, so the player must have at least one.
ItemStorage& UIStorage::TargetStorage() { return targetStorage ? *targetStorage : *Storages().front(); }

bool UIStorage::Open(EntityBase* entity) {
    // The storage is looked up by the entity's name among the items of the entity's own player,
    // who need not be the current one.
    return OpenFor({.storage = entity ? &PlayerItems::Get(entity->GetPlayer())->GetStorage(entity->Name()) : nullptr});
}

bool UIStorage::OpenFor(Request request) {
    // Tested before the closing, so that a refused request leaves an open window as it is.
    if (!CheckCanOpen()) return false;
    // That cancels a pending pick, whose caller may take the window again.
    if (IsOpened()) Close();
    // Still open here means that the cancelled caller has opened it anew; its request stands and
    // this one fails.
    if (IsOpened()) return false;

    // Only after Close, because OnClose clears these same members and goes back to browsing.
    targetStorage = request.storage;
    customItemList = std::move(request.customItemList);
    isItemVisible = std::move(request.isItemVisible);
    SetMode(request.mode);
    return OpenForced() && IsOpened();
}

void UIStorage::SetMode(StorageMode value) {
    mode = value;
    storeModeSwitch->SetMode(mode);
    SetSettings(mode == StorageMode::Browsing ? WindowSettings::Normal : WindowSettings::HideMainUI);
}

StorageLimitMode UIStorage::LimitMode() const { return StorageLimitMode(limitModeSwitcher->Mode()); }

void UIStorage::CheckLimitMode() {
    limitModeSwitcher->SetMode(TargetStorage().Unlimited() ? StorageLimitMode::Unlimited : StorageLimitMode::Bigger);
}

void UIStorage::OnWake() {
    extendButton->OnClick.Add<&UIStorage::ExtendStorage>(this);
    leftButton->AddListener({this, [this] { StepStorage(-1); }});
    rightButton->AddListener({this, [this] { StepStorage(+1); }});
    // Before the first opening, since FirstCategory and FillTabs ask for the sets that Init
    // builds.
    for (StorageCategories& category : Categories) category.Init();
    LanguageReciever::OnLanguageChanged.Add<&UIStorage::OnLanguageChanged>(this);
}

void UIStorage::OnLanguageChanged() {
    if (IsOpened()) ShowTarget();
}

void UIStorage::OnOpen() {
    // Makes the fallback the real target, because OnClose remembers the amount only if the target
    // isn't null.
    targetStorage = &TargetStorage();
    storeModeSwitch->SetMode(mode);
    extendButton->GetObject().SetActive(true);
    ShowTarget();
}

void UIStorage::OnClose() {
    isItemVisible = {};
    customItemList.reset();
    SetMode(StorageMode::Browsing);
    // Stopped before the tiles are cleared, or the routine would go on adding new ones to the
    // emptied list.
    loadItemRoutine.Stop();
    items->Clear();
    animRoutine.Stop();
    // The amount is kept by storage id, and only for the storage that was on show at the close.
    if (ItemStorage* shown = std::exchange(targetStorage, nullptr)) lastFill[shown->Id()] = shown->CurrentAmount();
}

void UIStorage::ShowTarget() {
    const ItemStorage& storage = TargetStorage();
    CheckLimitMode();
    storeIcon->SetSprite(storage.StorageIcon());
    // What he asks for is seldom what he has here.
    storeName->SetText(mode == StorageMode::SingleSelecting ? Language::Get("storage_wanted")
                                                            : ExLocalization::CapitalLocalize(storage.StorageName()));
    const double amount = storage.CurrentAmount();
    // The first time, try_emplace enters the present amount, so start and end are equal and the
    // bars don't move. If 40 was remembered and 55 are there now, they run from 40 to 55.
    ShowFillAnimation(lastFill.try_emplace(storage.Id(), amount).first->second, amount);
    ChangeCategory(FirstCategory(storage));
}

void UIStorage::ExtendStorage() {
    // Taken before Close, which sets the target to null.
    ItemStorage& shown = TargetStorage();
    Close();
    Extend(&shown);
}

void UIStorage::SwitchStorage(int index) {
    if (index < 0 || index >= std::ssize(Storages())) return;
    targetStorage = Storages()[size_t(index)].Get();
    ShowTarget();
}

void UIStorage::StepStorage(int direction) {
    const auto& storages = Storages();
    const auto index = std::ranges::find(storages, &TargetStorage(), &Owned<ItemStorage>::Get) - storages.begin();
    const int count = int(storages.size());
    // Adding the count keeps the sum from going negative: of 3 storages, a step of -1 from index 0
    // gives (0 - 1 + 3) % 3 = 2, and +1 from index 2 gives 6 % 3 = 0.
    SwitchStorage((int(index) + direction + count) % count);
}

const StorageCategories* UIStorage::FirstCategory(const ItemStorage& storage) const {
    // Null if no category shares a kind with the storage; IsListed then rejects everything and the
    // note for an empty list appears.
    auto found = std::ranges::find_if(Categories, [&](const auto& category) { return category.Overlaps(storage); });
    return found == Categories.end() ? nullptr : &*found;
}

void UIStorage::ChangeCategory(const StorageCategories* category) {
    // Set first, as the tabs mark it and the items are filtered by it.
    currentCategory = category;
    FillTabs();
    FillItems();
}

void UIStorage::FillTabs() {
    tabs->GetObject().SetActive(true);
    int count = 0;
    for (const StorageCategories& category : Categories) {
        if (!category.Overlaps(TargetStorage())) continue;
        // A tab carries its index in Categories and not its position in the row, because
        // categories without a match are skipped: if only 0 and 2 match, the second tab reports 2.
        tabs->GetItem<TabItem>(count++)->Init(category.Icon, category.Name, &category == currentCategory,
                                              int(&category - Categories.data()),
                                              {this, [this](int index) { OnTabClick(index); }});
    }
    tabs->Clear(count);
    // A single tab would offer no choice, so the row is hidden.
    tabs->GetObject().SetActive(count > 1);
}

void UIStorage::FillItems() {
    // A caller's list passes through the same filters as the storage's own items.
    ItemList listed = customItemList ? *customItemList : TargetStorage().GetItems();
    std::erase_if(listed, [this](const Item& item) { return !IsListed(item); });
    items->Clear();
    emptyNote->SetActive(listed.empty());
    if (auto* scroll = items->GetObject().GetComponentAbove<ScrollView>()) {
        // Halts a swipe that is still running and returns to the start, so that the new list isn't
        // entered halfway.
        scroll->SetVelocity({});
        scroll->SetNormalizedPosition(AxisY, 1);
    }
    // The routine takes the list by value, since it runs on over later frames, when this function
    // has long returned.
    StartRoutine(loadItemRoutine, LoadItems(std::move(listed)));
}

bool UIStorage::IsListed(const Item& item) const {
    // In this mode the items are wishes, so a kind with a count of 0 may be chosen too. In the
    // other modes a count of 0 stays out.
    const bool showZeroCount = mode == StorageMode::SingleSelecting;
    return currentCategory && currentCategory->FilteredItems().contains(item.Id()) &&
           (item.Count() > 0 || showZeroCount) && (!isItemVisible || isItemVisible(item));
}

// A tile a frame, so that a full storage opens without a hitch.
Routine UIStorage::LoadItems(ItemList listed) {
    int index = 0;
    for (const Item& item : listed) {
        auto* tile = items->GetItem<ItemPrefab>(index++);
        tile->ShowCount(item);
        // Taken off before it is added, so that a tile used again has the listener once at most,
        // and none while browsing.
        tile->OnTapCustom.Remove<&UIStorage::LoadOnTap>(this);
        if (mode != StorageMode::Browsing) tile->OnTapCustom.Add<&UIStorage::LoadOnTap>(this);
        co_await NextFrame();
    }
}

// Selects the tile's kind while the picker is active; otherwise the tap only shows the hint.
void UIStorage::LoadOnTap(ItemPrefab& tile) {
    UILoadGoods* picker = UILoadGoods::Instance();
    if (picker && picker->IsActiveAndEnabled() && tile.ItemKind()) picker->SelectItem(tile.ItemKind());
    else tile.ShowHint();
}

void UIStorage::ShowFillAnimation(double from, double to) {
    const double size = TargetStorage().Size();
    // A change of 5 items takes 5 * 0.2 = 1 second; one of 50 would take 10 and is cut to 2. The
    // sign doesn't matter, so emptying takes as long as filling.
    const double seconds = std::min(std::abs(to - from) * FillSecondsPerItem, LongestFillSeconds);
    StartRoutine(animRoutine, AnimateBars({from, size}, {to, size}, seconds));
}

// Here the amount stands still and the size grows from the one value to the other, always over
// UpdateSeconds.
void UIStorage::ShowUpdateAnimation(int from, int to) {
    const double amount = TargetStorage().CurrentAmount();
    StartRoutine(animRoutine, AnimateBars({amount, double(from)}, {amount, double(to)}, UpdateSeconds));
}

Routine UIStorage::AnimateBars(Fill from, Fill to, double seconds) {
    // An unlimited storage has no size to measure against, so its bars stand at 5 of 10 without
    // moving.
    constexpr Fill halfFull{5, 10};
    if (TargetStorage().Unlimited()) co_return SetBars(halfFull);

    // With 0 seconds the loop is skipped, and with it the division by seconds; the bars go
    // straight to their end.
    for (double time = 0; time < seconds; time += Clock::Delta()) {
        auto eased = [&](double start, double end) {
            // Rounded, so that the bars pass through whole numbers only.
            return std::nearbyint(Ease(EaseType::EaseInOutCirc, start, end, float(time / seconds)));
        };
        SetBars({eased(from.amount, to.amount), eased(from.size, to.size)});
        co_await NextFrame();
    }
    // The last step of the loop lies before the end, so the exact final values are set here.
    SetBars(to);
}

void UIStorage::SetBars(Fill fill) {
    for (UIValueSlider* bar : progressBars) bar->Set(fill.amount, fill.size, true);
}
