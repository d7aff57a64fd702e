/*
 * Runs the shop window: the tab and subcategory on show, their rows, the tabs' news counts and the
 * hint. Each way in ends in changeCategory, which settles the current pair and calls LoadItems to
 * rebuild rows and tabs. Show stores the wanted kind in currentEntityData before opening;
 * LoadItems makes that row pump, scrolls to it and then forgets it. The order of the last list is
 * kept, so that a return from a purchase can repeat it.
 */
#include "windows/shop/ShopWindow.h"

#include "core/language/LanguageReciever.h"
#include "economy/shop/ComponentShopData.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "state/entities/EntityData.h"
#include "state/entities/EntityDatabase.h"
#include "state/player/Player.h"
#include "ui/lists/GUIList.h"
#include "ui/lists/TabItem.h"
#include "ui/scrolling/PooledScrollPanel.h"
#include "windows/main_display/UIMainInterface.h"
#include "windows/shop/ShopHint.h"
#include "windows/shop/ShopItemInfo.h"
#include "windows/shop/ShopSubCategoryItem.h"

FIELDS(ShopWindow, closeButton, tabs, items, scroller, titleText, newInShopCountText, hint, priceImages, Categories)

static EntityData* FirstKindOf(DatabaseCategory category) {
    const std::vector<EntityData*> kinds = EntityDatabase::Instance().GetByCategory({category});
    return kinds.empty() ? nullptr : kinds.front();
}

void ShopWindow::OnWake() {
    instance = this;
    scroller->OnScrolled.Add<&ShopWindow::KeepInertia>(this);
    hint->GetObject().SetActive(false);
    closeButton->RemoveAllListeners();
    closeButton->OnClick.Add<&WindowBase::CloseAll>(this);
    items->OnItemShow.Add<&ShopWindow::OnRowShown>(this);
    items->OnItemHide.Add<&ShopWindow::OnRowHidden>(this);
    GUIController::CallShop.Add<&ShopWindow::OnShopRequested>(this);
    LanguageReciever::OnLanguageChanged.Add<&ShopWindow::OnLanguageChanged>(this);
    // Has to be done before the first opening, since changeCategory takes the first subcategory of
    // a tab.
    for (ShopCategory& tab : Categories) tab.BuildSubCategories();
}

void ShopWindow::OnLanguageChanged() {
    // The rows hold finished texts, so they must be built again. A closed window does that when it
    // next opens.
    if (IsOpened()) changeCategory(currentCat, currentSubCat);
}

PooledScrollPanel& ShopWindow::Rows() const { return *items; }
void ShopWindow::KeepInertia() { scroller->SetInertia(true); }
void ShopWindow::OnRowShown(IPooledScrollPanelItem& row) { allItems.push_back(&dynamic_cast<ShopItem&>(row)); }
// allItems holds plain pointers to the views in sight, so a view has to leave it as soon as it is
// hidden.
void ShopWindow::OnRowHidden(IPooledScrollPanelItem& row) { std::erase(allItems, &dynamic_cast<ShopItem&>(row)); }

Sprite* ShopWindow::GetPriceSprite(SpritesEnum which) {
    if (!instance || instance->priceImages.empty()) return nullptr;
    // An index past the end falls back on the first picture: with 3 pictures, 5 gives number 0.
    return instance->priceImages[size_t(which) < instance->priceImages.size() ? size_t(which) : 0];
}

// Opening and closing

void ShopWindow::Show(EntityData* kind) {
    if (instance) instance->Init(kind);
}

// A category without kinds gives null, and the shop then opens where it last stood.
void ShopWindow::Show(DatabaseCategory category) { Show(FirstKindOf(category)); }

void ShopWindow::OnShopRequested(const GUIController::ShopTarget& target) {
    if (auto* kind = std::get_if<EntityData*>(&target)) Show(*kind);
    else if (auto* category = std::get_if<DatabaseCategory>(&target)) Show(*category);
    else Show();
}

void ShopWindow::Init(EntityData* kind) {
    // Set before Open, because OnOpen reads it to choose the tab.
    currentEntityData = kind;
    Open();
}

// A site would be put on whichever farm is shown.
bool ShopWindow::TryOpen() { return !Categories.empty() && Player::IsAtHome() && Player::Current()->Loaded(); }

void ShopWindow::OnOpen() {
    // Only back from a purchase, all stands where it stood.
    if (currentEntityData != ShopItem::LastBought()) order.clear();
    // Must come after the comparison above, which needs the last purchase.
    ShopItem::ForgetLastBought();
    prevCategory = nullptr;
    // Goes with clearing the tabs: FillTabs then sets each one up anew instead of only resetting
    // it.
    allTabsLoad = false;
    tabs->Clear();
    closeButton->GetObject().SetActive(true);
    hint->GetObject().SetActive(false);
    if (currentEntityData) changeCategory(currentEntityData.Get());
    else changeCategory(currentCat, currentSubCat);
}

void ShopWindow::OnClose() {
    currentEntityData = nullptr;
    // What was new in the open tab counts as seen once the window closes.
    if (currentCat) currentCat->RemoveFromNews();
}

// Tabs and rows

void ShopWindow::OnTabClick(int index) {
    // Noted before changeCategory overwrites it, so that LoadItems can strike the news of the tab
    // being left.
    prevCategory = currentCat;
    changeCategory(&Categories.at(size_t(index)), nullptr);
}

float ShopWindow::Width() const { return Frame::Of(GetObject()).Size().x * Canvas::ScaleFactor(); }

void ShopWindow::JumpTo(EntityData& kind) {
    if (!IsOpened()) return;
    // LoadItems takes it from here to make the row pump and to scroll to it.
    currentEntityData = &kind;
    changeCategory(&kind);
}

void ShopWindow::changeCategory(const std::optional<ShopItemPath>& path) {
    // A kind that is in no tab has no path and leads to the first tab.
    changeCategory(path ? path->Category : nullptr, path ? path->Subcategory : nullptr);
}

void ShopWindow::changeCategory(const ShopCategory* tab, const ShopSubCategory* subcategory) {
    isLoading = true;
    currentCat = tab ? tab : &Categories.at(0);
    currentSubCat = subcategory ? subcategory : &currentCat->SubCategories.front();
    titleText->SetText(currentCat->name.Text());
    LoadItems();
}

void ShopWindow::LoadItems() {
    std::vector<ShopItem::Info> rows = FillItems(currentSubCat->entetys);
    // Reads the order of the previous list, so it has to run before that is cleared and written
    // anew. Without a wanted kind the rows stay sorted by priority.
    if (currentEntityData) KeepOrder(rows);
    order.clear();
    for (const ShopItem::Info& row : rows) order.push_back(row.Data);
    // Done before FillTabs, so that the counts drawn there no longer include the tab just left.
    if (prevCategory) prevCategory->RemoveFromNews();
    FillTabs();
    UIMainInterface::Refresh();

    auto asked = std::ranges::find(rows, currentEntityData, &ShopItem::Info::Data);
    // Set before the rows are handed to the list, as the view reads the flag when it first shows
    // the row.
    if (asked != rows.end()) asked->Pump = true;
    items->Set(rows, true);
    if (asked != rows.end()) {
        // What he has just bought may stand lower than before, and he wants to see what stood above it all the same.
        if (const int row = int(asked - rows.begin()); !items->IsInView(row)) items->ScrollTo(row);
        // Otherwise the next change of tab would look for the same kind again and keep the old
        // order.
        currentEntityData = nullptr;
    }

    // Cleared before the two events, so their listeners find the loading finished.
    isLoading = false;
    OnAllItemsLoad();
    OnCategoryChanged();
}

std::vector<ShopItem::Info> ShopWindow::FillItems(std::span<const int> ids) {
    std::vector<ShopItem::Info> rows;
    for (int id : ids) {
        EntityData* kind = EntityDatabase::Instance()[id];
        const auto* shop = kind ? kind->GetData<ComponentShopData>() : nullptr;
        // An Info reads the first pack, so kinds without packs, without shop data or with an
        // unknown id are left out here.
        if (shop && !shop->ShopPacks().empty()) rows.emplace_back(*kind, false);
    }
    std::ranges::stable_sort(rows, {}, &ShopItem::Info::Priority);
    return rows;
}

// Who buys several of a kind reaches for the same place again, and must not find another kind there.
void ShopWindow::KeepOrder(std::vector<ShopItem::Info>& rows) const {
    // With A, B, C noted, rows that arrive as B, C, D, A become A, B, C, D. A kind that wasn't
    // noted gets the position past the end, and the stable sort leaves such kinds in order of
    // priority. An empty order changes nothing.
    std::ranges::stable_sort(
        rows, {}, [this](const ShopItem::Info& row) { return std::ranges::find(order, row.Data) - order.begin(); });
}

void ShopWindow::FillTabs() {
    int countOfNew = 0;
    for (int index = 0; const ShopCategory& category : Categories) {
        const int news = category.CountOfNew();
        const bool selected = &category == currentCat;
        TabItem& tab = *tabs->GetItem<TabItem>(index);
        // A tab that is set up already keeps its icon and click handler; only the selection and
        // the count change.
        if (allTabsLoad) tab.Reset(selected, news);
        else tab.Init(category.icon, news, selected, index, {this, [this](int number) { OnTabClick(number); }}, "");
        countOfNew += news;
        ++index;
    }
    allTabsLoad = true;
    newInShopCountText->SetText(ToText(countOfNew));
    // The parent is switched, so that whatever surrounds the number goes with it when nothing is
    // new.
    newInShopCountText->GetObject().Parent()->SetActive(countOfNew > 0);
}

// The way to a kind

std::optional<ShopWindow::ShopItemPath>
ShopWindow::FindLast(const std::function<bool(const ShopSubCategory&)>& matches) const {
    // Goes backwards, so of several matches the last one wins. The test comes before the
    // decrement: 3 tabs are visited as 2, 1, 0, and with none the loop doesn't start. The path
    // points into Categories and holds only as long as those vectors stay unchanged.
    for (size_t tab = Categories.size(); tab-- > 0;) {
        const std::vector<ShopSubCategory>& subcategories = Categories[tab].SubCategories;
        for (size_t sub = subcategories.size(); sub-- > 0;)
            if (matches(subcategories[sub]))
                return ShopItemPath{uint8_t(tab), &Categories[tab], uint8_t(sub), &subcategories[sub]};
    }
    return {};
}

std::optional<ShopWindow::ShopItemPath> ShopWindow::GetItemPath(const EntityData* kind) const {
    // Null matches nothing, so it gives an empty path.
    auto path = FindLast([&](const ShopSubCategory& sub) { return kind && std::ranges::count(sub.entetys, kind->id); });
    if (path) path->Item = kind;
    return path;
}

std::optional<ShopWindow::ShopItemPath> ShopWindow::GetItemPath(DatabaseCategory category) const {
    return FindLast([&](const ShopSubCategory& sub) {
        // Only the first kind of a subcategory is looked at; one of this category further down
        // doesn't count.
        const EntityData* first = sub.entetys.empty() ? nullptr : EntityDatabase::Instance()[sub.entetys.front()];
        return first && first->Category() == category;
    });
}

Button* ShopWindow::GetCategoryObject(const ShopItemPath& path) const {
    // The tabs are made by FillTabs, so until the first load there are none to return.
    if (path.CategoryIndex < tabs->Count()) return static_cast<TabItem*>((*tabs)[path.CategoryIndex])->GetButton();
    Log::Error("GetCategoryObject returned null value!", this);
    return nullptr;
}

Button* ShopWindow::GetSubcategoryObject(const ShopItemPath& path) const {
    // There is something to press only if the right tab is open and another of its subcategories
    // is on show.
    if (!IsCategorySelected(path) || IsSubcatSelected(path)) return nullptr;
    const auto* arrows = GetObject().GetComponentBelow<ShopSubCategoryItem>();
    return arrows ? arrows->NextButton() : nullptr;
}

ShopItem* ShopWindow::GetItemObject(const ShopItemPath& path) {
    if (!IsSubcatSelected(path)) return nullptr;
    // Rows that have been in sight may hold the fuller form, so the kind is read through Info::Of.
    auto isOfKind = [&](const RowData& row) { return ShopItem::Info::Of(row)->Data == path.Item; };
    return dynamic_cast<ShopItem*>(items->Find(isOfKind, true));
}

// The hint

void ShopWindow::HintShow(EntityData* kind, Vector2 position) {
    SceneObject& panel = hint->GetObject();
    // Only the height follows the row; the panel keeps its own x and depth.
    panel.SetPosition({panel.Position().x, position.y, panel.Position().z});
    hint->Init(kind);
}

void ShopWindow::HintHide() { hint->Hide(); }
