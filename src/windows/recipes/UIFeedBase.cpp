#include "windows/recipes/UIFeedBase.h"

#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleIcon.h"
#include "camera/bubbles/BubbleNode.h"
#include "core/language/Language.h"
#include "core/text/ShortNumbers.h"
#include "core/time/Clocks.h"
#include "economy/boosters/BonusItem.h"
#include "economy/boosters/VIP.h"
#include "economy/pricing/Payment.h"
#include "economy/producers/EntityProducer.h"
#include "economy/producers/EntityYard.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Input.h"
#include "engine/system/Log.h"
#include "engine/system/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"
#include "ui/lists/GUIList.h"
#include "ui/lists/SpriteToggle.h"
#include "ui/requests/GUIController.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/messages/SoaringText.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "windows/progress/UIProgressInterface.h"
#include "world/map/Map.h"

FIELDS(UIFeedBase::CustomEntityIcon, Entity, Icon)
FIELDS(UIFeedBase, recipeItems, panelObjects, activeObjects, CollectInTap, AutoZoomIn, AutoZoomLevel, AutoZoomOut,
       UseMultiraycast, loadBubble, customIcons, pagesPanel, pagesIndicators, nextPageButton, nextArrowImage)

namespace {

constexpr const char* StartBubbleGroup = "start";

int PlayerLevel() { return Player::Current()->Level(); }
bool IsLocked(const ItemCraftData* recipe) { return recipe->Level > PlayerLevel(); }
bool IsPlainEntry(const ItemCraftData& recipe) { return recipe.Components.empty() && recipe.Time < 1; }

ComponentJobQueueData* QueueOf(const EntityBase* entity) {
    return entity ? entity->GetData<ComponentJobQueueData>() : nullptr;
}

const ComponentJobQueueData* RecipeSourceOf(const EntityBase* entity) {
    const auto* yard = dynamic_cast<const EntityYard*>(entity);
    if (!yard) return QueueOf(entity);
    return yard->UnitType() ? yard->UnitType()->GetData<ComponentJobQueueData>() : nullptr;
}

// An interface need not have it.
WindowBase* ProgressWindow() { return WindowBase::FindElement(UIProgressInterface::StaticType()); }

void SetAllActive(const std::vector<Ref<SceneObject>>& objects, bool active) {
    for (SceneObject* object : objects | std::views::reverse)
        if (object) object->SetActive(active);
}

}

// Opening and closing

void UIFeedBase::OnWake() {
    EntityWindowBase::OnWake();
    HidePanel();
}

bool UIFeedBase::GotEnableReceipe(const EntityBase* entity) {
    const ComponentJobQueueData* queue = RecipeSourceOf(entity);
    if (!queue || queue->RecipeList.empty()) return true;
    const int lowest = std::ranges::min(queue->RecipeList | std::views::transform([](auto& r) { return r->Level; }));
    if (PlayerLevel() >= lowest) return true;
    SoaringText::Show(lowest, 0);
    return false;
}

bool UIFeedBase::Open(EntityBase* entity) {
    if (!GotEnableReceipe(entity)) return false;
    // Or it would go on serving the former targets under the new one's name.
    if (IsOpened() && openTarget != entity) Close();
    if (IsOpened()) return false;
    openTarget = entity;
    return WindowBase::Open();
}

void UIFeedBase::OnOpen() {
    currentFeedWindow = this;
    currentPageNumber = openTarget ? savedPages[openTarget->GetEntityData().id] : 0;
    DragItemPrefab::OnDragStart.AddOnce<&UIFeedBase::OnTileDragStart>(this);
    DragItemPrefab::OnDragEnd.AddOnce<&UIFeedBase::OnTileDragEnd>(this);
    EntityBase::OnEntityDestroy.AddOnce<&UIFeedBase::OnEntityDestroy>(this);
    GUIManager::OnDimentionChangeGlobal.AddOnce<&UIFeedBase::UpdateUI>(this);
    if (GameCamera* camera = GameCamera::Instance(); camera && AutoZoomIn) {
        originalZoom = camera->ZoomTarget();
        camera->Zoom(AutoZoomLevel);
    }
    Init(openTarget);
}

void UIFeedBase::OnClose() {
    // First, or the drag that is cancelled below would pay the start queue.
    StopListening();
    dragRoutine.Stop();
    isDragging = false;
    if (openTarget) savedPages[openTarget->GetEntityData().id] = currentPageNumber;
    currentPageNumber = 0;

    for (DragItemPrefab* tile : Tiles()) {
        if (tile->IsDragging()) tile->EndDrag(nullptr);
        tile->GetObject().SetActive(false);
    }
    CollectedItem.clear();
    StartQueueClear();
    HidePanel();

    if (WindowBase* progress = ProgressWindow(); progress && progress->IsOpened()) progress->Close();
    if (GameCamera* camera = GameCamera::Instance(); camera && AutoZoomIn && AutoZoomOut) camera->Zoom(originalZoom);
}

void UIFeedBase::OnAfterClose() {
    if (IsOpened()) return;  // again, by somebody who heard of the closing
    if (currentFeedWindow == this) currentFeedWindow = nullptr;
    Deinit();
    CollectedItem.clear();
}

void UIFeedBase::StopListening() {
    if (nextPageButton) nextPageButton->OnClick.Remove<&UIFeedBase::TurnPage>(this);
    GameCamera::OnScrollBegin.Remove<&UIFeedBase::GiveWayToMap>(this);
    Map::OnClick.Remove<&UIFeedBase::OnMapClick>(this);
    DragItemPrefab::OnDragStart.Remove<&UIFeedBase::OnTileDragStart>(this);
    DragItemPrefab::OnDragEnd.Remove<&UIFeedBase::OnTileDragEnd>(this);
    EntityBase::OnEntityDestroy.Remove<&UIFeedBase::OnEntityDestroy>(this);
    GUIManager::OnDimentionChangeGlobal.Remove<&UIFeedBase::UpdateUI>(this);
}

void UIFeedBase::GiveWayToMap() {
    if (IsOpened() && !Has(WindowSettings::ManualCloseOnly)) Close();
}

// The world stays touchable, so no background takes the tap that is meant to close the window.
void UIFeedBase::OnMapClick(SceneObject*, bool clicksAllowed) {
    if (clicksAllowed) GiveWayToMap();
}

// Not for a single one that goes: a drag may clear it away, and go on to the others.
void UIFeedBase::OnEntityDestroy(EntityBase& entity, bool isClearing) {
    if (isClearing && IsOpened() && Player::IsCurrent(entity.GetPlayer())) Close();
}

// Targets

void UIFeedBase::Init(EntityBase* entity) {
    Deinit();
    if (entity) SetTargets(*entity);
    if (!Target()) return Close();
    ListenToQueues();

    UpdateUI();
    if (IsOpened()) AfterInit();
    if (CollectInTap) CollectFromTarget();
    if (!IsOpened()) return;
    GameCamera::OnScrollBegin.AddOnce<&UIFeedBase::GiveWayToMap>(this);
    Map::OnClick.AddOnce<&UIFeedBase::OnMapClick>(this);
}

void UIFeedBase::ListenToQueues() {
    for (ComponentJobQueueData* queue : targetJobs) {
        if (!queue) continue;
        queue->OnProduceEnqueue.AddOnce<&UIFeedBase::OnProduceEnqueue>(this);
        queue->OnProduceBegin.AddOnce<&UIFeedBase::OnProduceBegin>(this);
        queue->OnProduceFinish.AddOnce<&UIFeedBase::OnProduceEnd>(this);
        queue->OnQueueUpdate.AddOnce<&UIFeedBase::OnQueueUpdate>(this);
    }
}

void UIFeedBase::Deinit() {
    for (ComponentJobQueueData* queue : targetJobs) {
        if (!queue) continue;
        queue->OnProduceEnqueue.Remove<&UIFeedBase::OnProduceEnqueue>(this);
        queue->OnProduceBegin.Remove<&UIFeedBase::OnProduceBegin>(this);
        queue->OnProduceFinish.Remove<&UIFeedBase::OnProduceEnd>(this);
        queue->OnQueueUpdate.Remove<&UIFeedBase::OnQueueUpdate>(this);
    }
    targets.clear();
    targetJobs.clear();
}

void UIFeedBase::SetTargetList(EntityBase& main, const Entities& others) {
    Entities chosen{&main};
    std::ranges::copy_if(others, std::back_inserter(chosen), [&](EntityBase* other) { return other != &main; });
    Deinit();
    targets = std::move(chosen);
    for (EntityBase* target : targets) targetJobs.push_back(QueueOf(target));
}

EntityBase* UIFeedBase::OpenTarget() const { return openTarget; }
EntityBase* UIFeedBase::Target() const { return targets.empty() ? nullptr : targets.front().Get(); }
ComponentJobQueueData* UIFeedBase::TargetJob() const { return Target() ? targetJobs.front().Get() : nullptr; }

void UIFeedBase::SwitchFirstTarget(EntityBase& entity) {
    const auto index = std::ranges::find(targets, &entity, &Ref<EntityBase>::Get) - targets.begin();
    if (index == std::ssize(targets))
        return Log::Error(Format("{0} is not in target list - can't move it to beginning", entity.Name()), this);
    auto toFront = [&](auto& list) { std::rotate(list.begin(), list.begin() + index, list.begin() + index + 1); };
    toFront(targets);
    toFront(targetJobs);
}

void UIFeedBase::CollectFromTarget() {
    if (auto* producer = dynamic_cast<EntityProducer*>(Target())) producer->TryCollect();
    else if (ComponentJobQueueData* queue = TargetJob())
        queue->ClaimDropAll(/*onlyAll*/ true, nullptr, DisplayType::Normal, ProcessMethod::Reject);
}

// The refresh

void UIFeedBase::UpdateUI() {
    if (!Target()) return Close();
    recipeItems->Clear();
    FeedUIResult info;
    SetUIInfo(info);
    if (info.HarvestSprite) InitBasket(info.HarvestSprite, info);
    if (info.Receipes) InitReciept(*info.Receipes, info);
    ShowPanel();
    UpdatePageIndicators(info);

    if (info.AutoClose && !info.HarvestSprite && !info.Receipes) Close();
    if (!info.ProgressbarTargets.empty()) RequestProgress(info);
    OnUpdateInterface(*this);
}

void UIFeedBase::RequestProgress(const FeedUIResult& info) const {
    if (!IsOpened()) return GUIController::ShowProgress(info.ProgressbarTargets, info.AutoMainTarget);
    WindowSettings beside = WindowSettings::Secondary | WindowSettings::NoCloseallOnOpen;
    if (const WindowBase* progress = ProgressWindow()) beside |= progress->Settings();
    GUIController::ShowProgress(info.ProgressbarTargets, beside, info.AutoMainTarget);
}

void UIFeedBase::ShowPanel() {
    SetAllActive(panelObjects, true);
    SetAllActive(activeObjects, std::ranges::any_of(Tiles(), &DragItemPrefab::Active));
    if (pagesPanel && pageNumber > 1) pagesPanel->SetActive(true);
}

void UIFeedBase::HidePanel() {
    SetAllActive(panelObjects, false);
    if (pagesPanel) pagesPanel->SetActive(false);
    SetAllActive(activeObjects, false);
}

void UIFeedBase::ShowPanelAndItems() {
    if (!IsOpened()) return;
    ShowPanel();
    for (DragItemPrefab* tile : Tiles()) {
        tile->GetObject().SetActive(true);
        tile->ShowBG(true);
    }
}

void UIFeedBase::HidePanelAndItems() {
    HidePanel();
    for (DragItemPrefab* tile : Tiles()) {
        if (tile->IsDragging()) tile->ShowBG(false);
        else tile->GetObject().SetActive(false);
    }
}

// Tiles

GUIList& UIFeedBase::RecipeItems() const { return *recipeItems; }

std::vector<DragItemPrefab*> UIFeedBase::Tiles() const {
    std::vector<DragItemPrefab*> tiles;
    for (GUIItem& entry : *recipeItems) tiles.push_back(&dynamic_cast<DragItemPrefab&>(entry));
    return tiles;
}

SceneObject* UIFeedBase::GetItemObject(const ItemData* item, bool returnFirstIfNotFound) {
    if (!currentFeedWindow) return nullptr;
    const auto tiles = currentFeedWindow->Tiles();
    auto found = std::ranges::find(tiles, item ? item->id : BasketId, &DragItemPrefab::EntryID);
    if (found == tiles.end() && returnFirstIfNotFound) found = tiles.begin();
    return found == tiles.end() ? nullptr : &(*found)->GetObject();
}

DragItemPrefab& UIFeedBase::AddTile() { return *recipeItems->GetItem<DragItemPrefab>(nullptr, true); }

void UIFeedBase::InitBasket(Sprite* sprite, const FeedUIResult& info) {
    if (Target()) AddTile().Init(sprite, &Target()->GetEntityData().Settings(), info.HarvestActive);
}

void UIFeedBase::InitReciept(const FeedUIResult::Recipes& recipes, const FeedUIResult& info) {
    if (!Target()) return;
    // The page may have been remembered on an upright screen, which has more of them.
    currentPageNumber = std::clamp(GetPageCount(recipes, info.HarvestSprite) - 1, 0, currentPageNumber);

    int position = 0;
    for (const ItemCraftData* recipe :
         recipes | std::views::drop(ItemOnPagesCount() * currentPageNumber) | std::views::take(ItemOnPagesCount())) {
        const bool endsPage = info.HideHighLevelItems && IsLocked(recipe);
        if (endsPage && position > 0 && PlayerLevel() < minLevelShowNext) break;
        DragItemPrefab& tile = AddTile();
        tile.index = position++;
        InitTile(tile, *recipe, info);
        if (endsPage) break;
    }
}

void UIFeedBase::InitTile(DragItemPrefab& tile, const ItemCraftData& recipe, const FeedUIResult& info) {
    static const FeedUIResult::CustomSettings none;
    const auto* custom = info.ItemFindSettings(recipe.Item.Id());
    const auto& settings = custom ? *custom : none;
    const bool showCount = settings.ShowItemCount.value_or(info.ShowRecipeItemCount);

    if (IsPlainEntry(recipe)) {
        const ItemData* kind = recipe.Item.Data();
        const double held = PlayerItems::Current()->ItemCount(recipe.Item.Id());
        const bool active = settings.IsActive.value_or(kind && PlayerLevel() >= kind->Level);
        tile.Init(kind, showCount ? ToStringShortened(held) : "", active, true);
        if (showCount) tile.UpdateTextOnDrag();
    } else {
        const int componentIndex = info.ShowRecipeComponent ? 0 : -1;
        tile.Init(&recipe, &Target()->GetEntityData().Settings(), showCount, componentIndex, settings.IsActive);
    }
    if (Sprite* icon = CustomIcon()) tile.SetImage(icon);
    if (!info.RecipesActive) tile.SetActive(false);
    ApplySettings(tile, settings);
}

void UIFeedBase::ApplySettings(DragItemPrefab& tile, const FeedUIResult::CustomSettings& settings) {
    if (settings.IsActive) tile.SetActive(*settings.IsActive);
    if (!tile.Active() && settings.CustomInactiveText) tile.SetInactiveText(*settings.CustomInactiveText);
    if (settings.Timer >= Clocks::Time() && settings.TimerLength > 0)
        tile.StartTimer(settings.Timer, settings.TimerLength, {this, [this] { Init(openTarget); }});
}

Sprite* UIFeedBase::CustomIcon() const {
    for (const CustomEntityIcon& custom : customIcons)
        if (custom.Entity == &Target()->GetEntityData()) return custom.Icon;
    return nullptr;
}

void UIFeedBase::AddBonusToRecipes(FeedUIResult& info, const ItemData* item) {
    auto refillsIt = [&](BonusItem& bonus) { return bonus.Item == item; };
    AddBonusToRecipes(info, VIP::GetBonusInfo<BonusItem>(BoosterType::Subscribtion, refillsIt));
}

void UIFeedBase::AddBonusToRecipes(FeedUIResult& info, const BonusItem* bonus) {
    if (!bonus || !bonus->Item) return;
    const int id = bonus->Item->id;
    const bool usable = bonus->IsActive() || bonus->Count() >= 1;
    info.AddPlainEntry(Item(id, 1));
    info.ItemSetActive(id, usable);
    if (!usable) {
        info.ItemSetInactiveText(id, Language::Get("vip"));
        info.ItemShowItemCount(id, false);
    } else if (bonus->NextTimer() > Clocks::Time()) {
        info.ItemSetTimer(id, bonus->NextTimer(), bonus->Cooldown());
    }
}

// Pages

int UIFeedBase::ItemOnPagesCount() { return Screen::Size().x > Screen::Size().y ? 5 : 4; }

int UIFeedBase::GetPageCount(const FeedUIResult::Recipes& recipes, bool withBasket) {
    const auto unlocked = std::ranges::find_if(recipes, IsLocked) - recipes.begin();
    const int tiles = int(std::min(unlocked + 1, std::ssize(recipes))) + withBasket;
    return (tiles + ItemOnPagesCount() - 1) / ItemOnPagesCount();
}

int UIFeedBase::GetPageCount(const FeedUIResult& info) {
    return GetPageCount(info.Receipes.value_or(FeedUIResult::Recipes()), info.HarvestSprite);
}

void UIFeedBase::UpdatePageIndicators(const FeedUIResult& info) {
    if (!pagesPanel) return;
    pageNumber = GetPageCount(info);
    pagesPanel->SetActive(pageNumber > 1);
    if (pageNumber < 2) return;

    pagesIndicators->Clear();
    for (int page = 0; page < pageNumber; ++page)
        pagesIndicators->GetItem<SpriteToggle>(page, true)->SetActive(page == currentPageNumber);
    nextArrowImage->GetObject().SetLocalScale({currentPageNumber < pageNumber - 1 ? 1 : -1, 1, 1});
    nextPageButton->OnClick.AddOnce<&UIFeedBase::TurnPage>(this);
}

void UIFeedBase::NextPage(const FeedUIResult& info) {
    pageNumber = GetPageCount(info);
    TurnPage();
}

void UIFeedBase::TurnPage() {
    if (isDragging) return;  // by a second finger: the tile under the first would become another
    currentPageNumber = (currentPageNumber + 1) % std::max(pageNumber, 1);
    UpdateUI();
}

// The drag

void UIFeedBase::OnTileDragStart(int recipeId) {
    isDragging = true;
    StartQueueClear();
    OnRecipeDragStart(recipeId);
}

void UIFeedBase::OnRecipeDragStart(int recipeId) { StartRoutine(dragRoutine, DragRoutine(recipeId)); }

Routine UIFeedBase::DragRoutine(int recipeId) {
    while (Input::PointerHeld()) {
        OfferPointedObjects(recipeId);
        co_await NextFrame();
    }
}

void UIFeedBase::OfferPointedObjects(int recipeId) {
    pointedObjects.clear();
    if (UseMultiraycast) Map::GetScreenPointObjects(pointedObjects);
    else if (SceneObject* first = Map::GetScreenPointObject()) pointedObjects.push_back(first);

    if (pointedObjects.empty()) DragHandleEmpty();
    for (SceneObject* object : pointedObjects | std::views::reverse)
        if (IsOpened() && !object->IsDestroyed()) DragHandle(*object, recipeId);
}

void UIFeedBase::OnTileDragEnd(int recipeId, bool isCanceled) {
    dragRoutine.Stop();
    isDragging = false;
    OnRecipeDragEnd(recipeId, isCanceled && !IsCollected());
}

void UIFeedBase::OnRecipeDragEnd(int, bool) {
    if (IsCollected()) Close();
    SetCollected(false);
}

EntityBase* UIFeedBase::EntityAt(const SceneObject& object) {
    const auto* view = object.GetComponentAbove<EntityView>();
    return view ? view->Entity() : nullptr;
}

void UIFeedBase::AddInCollectedItem(EntityBase& entity) {
    if (IsOpened() && !IsInCollectedItem(entity)) CollectedItem.push_back(&entity);
}

bool UIFeedBase::IsInCollectedItem(const EntityBase& entity) const {
    return std::ranges::count(CollectedItem, &entity, &Ref<EntityBase>::Get) > 0;
}

void UIFeedBase::SetCollected(bool value) {
    if (!value) CollectedItem.clear();
    else if (CollectedItem.empty()) CollectedItem.push_back(openTarget);
}

// The start queue

void UIFeedBase::StartQueueAdd(EntityBase& entity, Sprite* icon) {
    startQueue.push_back(&entity);
    BubbleNode* anchor = loadBubble ? entity.GetBubbleNode() : nullptr;
    if (!anchor) return;
    anchor->GetObject().SetActive(true);
    Bubbles::ShowCustom(anchor, StartBubbleGroup, {Bubbles::BPrefab(loadBubble.Get())->Init(icon)});
}

void UIFeedBase::StartQueueClear() {
    for (EntityBase* entity : std::exchange(startQueue, {}))
        if (entity && loadBubble) Bubbles::Hide(entity->GetBubbleNode(), StartBubbleGroup);
}

void UIFeedBase::StartQueueJobStart(int recipeId) {
    struct Order {
        Ref<EntityBase> entity;
        Ref<const ItemCraftData> recipe;
        ItemList components;
    };
    std::vector<Order> orders;
    ItemList price;
    for (EntityBase* entity : startQueue) {
        const ItemCraftData* recipe = QueueOf(entity) ? QueueOf(entity)->GetRecipe(recipeId) : nullptr;
        if (!recipe) continue;
        orders.push_back({entity, recipe, Item::Clones(recipe->Components)});
        PlayerItems::AddItemsToListWithoutDuplicates(recipe->Components, price);
    }
    if (orders.empty()) return;

    // While the player thinks it over, a producer may go or its queue fill up.
    auto startOrRefund = [this, orders] {
        for (const Order& order : orders)
            if (!order.entity || !order.recipe || !AddJob(*order.recipe, *order.entity))
                PlayerItems::Current()->AddItems(order.components, nullptr, ProcessMethod::NoCheck);
    };
    Payment::Pay(price, {this, startOrRefund}, {}, orders.front().entity->ViewGameObject());
}

bool UIFeedBase::AddJob(const ItemCraftData& recipe, EntityBase& entity) {
    ComponentJobQueueData* queue = QueueOf(&entity);
    const auto* producer = dynamic_cast<const EntityProducer*>(&entity);
    const int seconds = producer ? producer->JobSeconds(recipe) : recipe.Time;
    return queue && queue->AddJob(seconds, recipe.Item.Id(), recipe.Item.Count());
}
