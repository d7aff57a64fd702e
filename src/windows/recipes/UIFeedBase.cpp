/*
 * Runs a recipe window from opening to closing: it chooses the targets, fills the tiles, follows
 * the finger that drags one over the map, and settles what is still unpaid at the end. Init is the
 * full refresh, which picks the targets anew, listens to their queues and then calls UpdateUI;
 * UpdateUI alone rebuilds the tiles for the targets it has. Between the start and the end of a
 * drag, a routine hands what lies under the finger to DragHandle. Changes of size, stock or
 * cooldown that come during a drag or behind an offer are put off by PutsOffRefresh.
 */
#include "windows/recipes/UIFeedBase.h"

#include "camera/GameCamera.h"
#include "camera/GroundGeometry.h"
#include "camera/bubbles/BubbleIcon.h"
#include "core/language/ExLocalization.h"
#include "core/language/LanguageReciever.h"
#include "core/text/ShortNumbers.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/system/Input.h"
#include "engine/system/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/GraphicRaycaster.h"
#include "entities/producers/EntityProducer.h"
#include "entities/producers/EntityYard.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "ui/requests/GUIController.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/messages/SoaringText.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "windows/progress/UIProgressInterface.h"
#include "windows/recipes/RecipePages.h"
#include "windows/recipes/RecipeRow.h"
#include "world/map/Map.h"

FIELDS(UIFeedBase, recipeItems, pagesPanel, panelObjects, activeObjects, bonusPanel, CollectInTap, AutoZoomIn,
       AutoZoomLevel, AutoZoomOut, UseMultiraycast, loadBubble, dragPrompt, basketPrompt)

namespace {

// Null for no entity as well as for one without a queue, so that SetTargetList can add an entry
// for every target.
ComponentJobQueueData* QueueOf(const EntityBase* entity) {
    return entity ? entity->GetData<ComponentJobQueueData>() : nullptr;
}

// A yard's recipes are read from the type of its units, not from a unit, so the level check also
// works for an empty yard.
const ComponentJobQueueData* RecipeSourceOf(const EntityBase* entity) {
    const auto* yard = dynamic_cast<const EntityYard*>(entity);
    if (!yard) return QueueOf(entity);
    return yard->UnitType() ? yard->UnitType()->GetData<ComponentJobQueueData>() : nullptr;
}

// An interface need not have it.
WindowBase* ProgressWindow() { return WindowBase::FindElement<UIProgressInterface>(); }

// It stands alone before the player.
bool IsOfferOpen() {
    // The feed window must not pass this test itself, or ComeBack would take it for an offer and
    // hide it.
    return std::ranges::any_of(WindowBase::Opened(), [](const WindowBase* window) {
        return window && !window->Has(WindowSettings::Secondary | WindowSettings::HideDarkBack);
    });
}

void SetAllActive(const std::vector<Ref<SceneObject>>& objects, bool active) {
    for (SceneObject* object : objects | std::views::reverse)
        if (object) object->SetActive(active);
}

}

// Opening and closing

void UIFeedBase::OnWake() {
    // These three aren't in heard, so closing doesn't end them. OnCooldownEnd and
    // OnLanguageChanged therefore ask whether the window is open.
    recipeItems->OnCooldownEnd.Add<&UIFeedBase::OnCooldownEnd>(this);
    pagesPanel->NextButton().OnClick.Add<&UIFeedBase::NextPage>(this);
    LanguageReciever::OnLanguageChanged.Add<&UIFeedBase::OnLanguageChanged>(this);
    HidePanel();
}

void UIFeedBase::OnLanguageChanged() {
    if (IsOpened() && Target()) Init(Target());
}

bool UIFeedBase::GotEnableReceipe(const EntityBase* entity) {
    const ComponentJobQueueData* queue = RecipeSourceOf(entity);
    // No entity, no queue or no recipes means nothing is locked. The minimum below also needs a
    // list that isn't empty.
    if (!queue || queue->RecipeList.empty()) return true;
    // One recipe within reach is enough: with levels 5, 8 and 12, a player of level 4 gets the
    // message with 5, and one of level 5 may open the window.
    const int lowest = std::ranges::min(queue->RecipeList | std::views::transform([](auto& r) { return r->Level; }));
    if (Player::Current()->Level() >= lowest) return true;
    SoaringText::ShowLocked(entity->Name(), lowest, 0);
    return false;
}

// The level is checked first, so a locked entity leaves openTarget as it is.
bool UIFeedBase::Open(EntityBase* entity) { return GotEnableReceipe(entity) && OpenFor(openTarget, entity); }

void UIFeedBase::OnOpen() {
    currentFeedWindow = this;
    if (bonusPanel) bonusPanel->SetActive(true);
    // Before Init, which already fills the tiles from the restored page.
    if (openTarget) pagesPanel->Restore(openTarget->GetEntityData());
    heard.To<&Self::OnTileDragStart>(DragItemPrefab::OnDragStart);
    heard.To<&Self::OnTileDragEnd>(DragItemPrefab::OnDragEnd);
    heard.To<&Self::OnEntityDestroy>(EntityBase::OnEntityDestroy);
    heard.To<&Self::OnSizeChanged>(GUIManager::OnDimentionChangeGlobal);
    heard.To<&Self::OnWindowClosed>(GUIManager::OnWindowClosed);
    heard.To<&Self::OnItemsUpdated>(PlayerItems::Current()->ItemsUpdatedEvent);
    heard.To<&Self::OnStorageFull>(ItemStorage::OnUpgradeRequested);
    if (GameCamera* camera = GameCamera::Instance(); camera && ZoomsIn()) {
        // Set only when the window zooms in, so one that doesn't leaves the camera alone when it
        // closes.
        zoomBefore = camera->ZoomTarget();
        camera->Zoom(AutoZoomLevel);
    }
    // Comes last because it may close the window at once, and OnClose then undoes what was set up
    // above.
    Init(openTarget);
}

void UIFeedBase::OnClose() {
    // First, or the drag that is cancelled below would pay the start queue.
    heard.Stop();
    dragRoutine.Stop();
    stockRoutine.Stop();
    isDragging = isOutdated = givesWayToOffer = false;
    if (openTarget) pagesPanel->Remember(openTarget->GetEntityData());

    recipeItems->HideAll();
    CollectedItem.clear();
    StartQueueClear();
    HidePanel();
    if (bonusPanel) bonusPanel->SetActive(false);

    if (WindowBase* progress = ProgressWindow(); progress && progress->IsOpened()) progress->Close();
    // Emptied even when AutoZoomOut is off, so that no later closing returns to an old zoom.
    const auto zoom = std::exchange(zoomBefore, {});
    if (GameCamera* camera = GameCamera::Instance(); camera && AutoZoomOut && zoom) camera->Zoom(*zoom);
}

void UIFeedBase::OnAfterClose() {
    if (IsOpened()) return;  // again, by somebody who heard of the closing
    // Another feed window may have opened meanwhile and registered itself; its entry has to stay.
    if (currentFeedWindow == this) currentFeedWindow = nullptr;
    Deinit();
    CollectedItem.clear();
}

void UIFeedBase::OnScrollBegin() {
    const bool movesMap = !GameCamera::IsRestricted(GameCamera::Restrictions::Move);
    if (movesMap && IsOpened() && !Has(WindowSettings::ManualCloseOnly)) Close();
}

// Not for a single one that goes: a drag may clear it away, and go on to the others.
void UIFeedBase::OnEntityDestroy(EntityBase& entity, bool isClearing) {
    if (isClearing && IsOpened() && Player::IsCurrent(entity.GetPlayer())) Close();
}

// Targets

void UIFeedBase::Init(EntityBase* entity) {
    // A derived class may call Init from inside an event of one of these queues, so production is
    // stopped and set up again while that event is still being sent.
    Deinit();
    if (entity) SetTargets(*entity);
    if (!Target()) return Close();
    for (ComponentJobQueueData* queue : targetJobs) {
        if (!queue) continue;
        production.To<&Self::OnProduceEnqueue>(queue->OnProduceEnqueue);
        production.To<&Self::OnProduceBegin>(queue->OnProduceBegin);
        production.To<&Self::OnProduceEnd>(queue->OnProduceFinish);
        production.To<&Self::OnQueueUpdate>(queue->OnQueueUpdate);
    }

    UpdateUI();
    AfterInit();
    if (CollectInTap) CollectFromTarget();
    // If this refresh has closed the window, OnClose has already stopped heard, and a listener
    // added now would outlast it.
    if (IsOpened()) heard.To<&Self::OnScrollBegin>(GameCamera::OnScrollBegin);
}

void UIFeedBase::Deinit() {
    production.Stop();
    targets.clear();
    targetJobs.clear();
}

void UIFeedBase::SetTargetList(EntityBase& main, const Entities& others) {
    // Built before Deinit, since others may be the window's own target list, which Deinit empties.
    // With B as main and A, B, C as others, the result is B, A, C.
    Entities chosen{&main};
    std::ranges::copy_if(others, std::back_inserter(chosen), [&](EntityBase* other) { return other != &main; });
    Deinit();
    targets = std::move(chosen);
    // A target without a queue adds null, which keeps both lists equal in length and order.
    for (EntityBase* target : targets) targetJobs.push_back(QueueOf(target));
}

EntityBase* UIFeedBase::OpenTarget() const { return openTarget; }
EntityBase* UIFeedBase::Target() const { return targets.empty() ? nullptr : targets.front().Get(); }
ComponentJobQueueData* UIFeedBase::TargetJob() const { return Target() ? targetJobs.front().Get() : nullptr; }

void UIFeedBase::SwitchFirstTarget(EntityBase& entity) {
    const auto index = std::ranges::find(targets, &entity, &Ref<EntityBase>::Get) - targets.begin();
    if (index == std::ssize(targets))
        return Log::Error(Format("{0} is not in target list - can't move it to beginning", entity.Name()), this);
    // Only the part up to the entity turns: in A, B, C, D with index 2, C moves to the front and
    // gives C, A, B, D. Both lists turn alike, so each queue stays at its target's index.
    auto toFront = [&](auto& list) { std::rotate(list.begin(), list.begin() + index, list.begin() + index + 1); };
    toFront(targets);
    toFront(targetJobs);
}

// May run after the refresh has closed the window: without a target both casts and TargetJob give
// null, and nothing is collected.
void UIFeedBase::CollectFromTarget() {
    if (auto* producer = dynamic_cast<EntityProducer*>(Target())) producer->TryCollect();
    else if (ComponentJobQueueData* queue = TargetJob()) queue->ClaimDropAll({.onlyAll = true});
}

// The refresh

void UIFeedBase::UpdateUI() {
    if (!Target()) return Close();
    recipeItems->Clear();
    FeedUIResult info;
    SetUIInfo(info);
    if (info.HarvestSprite) InitBasket(info.HarvestSprite, info);
    if (info.Receipes) InitReciept(*info.Receipes, info);
    pagesPanel->UpdatePageIndicators(info);
    ShowPanel();

    // Closing comes before the progress request, because RequestProgress asks whether this window
    // is open to decide if the other stands beside it.
    if (info.AutoClose && !info.HarvestSprite && !info.Receipes) Close();
    if (!info.ProgressbarTargets.empty()) RequestProgress(info);
    OnUpdateInterface(*this);
}

std::string UIFeedBase::PromptFor(const DragItemPrefab& tile) const {
    return tile.EntryID() == BasketId ? basketPrompt.Text() : dragPrompt.Get(ProductOf(tile));
}

std::string UIFeedBase::ProductOf(const DragItemPrefab& tile) {
    const ItemData* product = Item(tile.EntryID(), 1).Data();
    const std::string name = product ? ExLocalization::CapitalLocalize(product->Name()) : "";
    // A tile without a recipe counts as one, and a count of 1 isn't written: the prompt then has
    // the name alone.
    const double count = tile.Recipe() ? tile.Recipe()->Item.Count() : 1;
    return count > 1 ? Format("{0} × {1}", ToStringShortened(count), name) : name;
}

void UIFeedBase::InitBasket(Sprite* sprite, const FeedUIResult& info) {
    if (Target()) recipeItems->AddBasket(Target()->GetEntityData(), sprite, info.HarvestActive);
}

void UIFeedBase::InitReciept(const FeedUIResult::Recipes& recipes, const FeedUIResult& info) {
    if (Target()) recipeItems->AddRecipes(Target()->GetEntityData(), pagesPanel->RecipesOnPage(recipes, info), info);
}

void UIFeedBase::RequestProgress(const FeedUIResult& info) const {
    if (!IsOpened()) return GUIController::ShowProgress(info.ProgressbarTargets, info.AutoMainTarget);
    WindowSettings beside = WindowSettings::Secondary | WindowSettings::NoCloseallOnOpen;
    // The progress window keeps its own settings; the two flags are added to them.
    if (const WindowBase* progress = ProgressWindow()) beside |= progress->Settings();
    GUIController::ShowProgress(info.ProgressbarTargets, beside, info.AutoMainTarget);
}

void UIFeedBase::NextPage() {
    if (isDragging) return;  // by a second finger: the tile under the first would become another
    pagesPanel->Advance();
    UpdateUI();
}

// The tile that the player holds would become another, too. Behind an offer the sheet would show up; its end refreshes
// it anyway.
bool UIFeedBase::PutsOffRefresh() {
    if (isDragging) isOutdated = true;
    return isDragging || givesWayToOffer;
}

void UIFeedBase::OnSizeChanged() {
    if (!PutsOffRefresh()) UpdateUI();
}

void UIFeedBase::OnCooldownEnd() {
    if (IsOpened() && !PutsOffRefresh()) Init(openTarget);
}

// A tool can be dragged only while there is one.
void UIFeedBase::OnItemsUpdated(int id, double change) {
    recipeItems->RefreshCounts();
    const double count = PlayerItems::Current()->ItemCount(id);
    const bool isTool = std::ranges::any_of(
        recipeItems->Tiles(), [id](const DragItemPrefab* tile) { return tile->EntryID() == id && !tile->Recipe(); });
    // The stock before was count minus change, so this asks whether the tool has just appeared or
    // run out. Now 2 after a change of 2 means 0 before, and the tiles are rebuilt; now 5 after 2
    // means 3 before, and the new counts are enough.
    if (isTool && (count > 0) != (count > change)) StartRoutine(stockRoutine, UpdateForStock());
}

// By then what has taken or brought it is done.
Routine UIFeedBase::UpdateForStock() {
    co_await NextFrame();
    if (!PutsOffRefresh()) UpdateUI();
}

void UIFeedBase::ShowPanel() {
    SetAllActive(panelObjects, true);
    SetAllActive(activeObjects, std::ranges::any_of(recipeItems->Tiles(), &DragItemPrefab::Active));
    pagesPanel->SetShown(true);
}

void UIFeedBase::HidePanel() {
    SetAllActive(panelObjects, false);
    SetAllActive(activeObjects, false);
    pagesPanel->SetShown(false);
}

void UIFeedBase::ShowPanelAndItems() {
    if (!IsOpened()) return;
    ShowPanel();
    recipeItems->ShowAll();
}

void UIFeedBase::HidePanelAndItems() {
    HidePanel();
    recipeItems->HideAllButDragged();
}

bool UIFeedBase::ComeBack() {
    givesWayToOffer = IsOfferOpen();
    if (givesWayToOffer) HidePanelAndItems();
    else ShowPanelAndItems();
    return !givesWayToOffer;
}

void UIFeedBase::OnWindowClosed(WindowBase&) {
    // Any window's closing leads here. While another offer is still open, ComeBack returns false
    // and the waiting goes on.
    if (givesWayToOffer && ComeBack()) Init(Target());
}

RecipeRow& UIFeedBase::RecipeItems() const { return *recipeItems; }

SceneObject* UIFeedBase::GetItemObject(const ItemData* item, bool returnFirstIfNotFound) {
    if (!currentFeedWindow) return nullptr;
    const auto tiles = currentFeedWindow->recipeItems->Tiles();
    auto found = std::ranges::find(tiles, item ? item->id : BasketId, &DragItemPrefab::EntryID);
    // On a page without tiles the first is also the end, so the result is null even then.
    if (found == tiles.end() && returnFirstIfNotFound) found = tiles.begin();
    return found == tiles.end() ? nullptr : &(*found)->GetObject();
}

// The drag

void UIFeedBase::OnTileDragStart(int recipeId) {
    isDragging = true;
    // Reset here and not at the end of a drag, so that what runs at the end can still ask
    // IsRefused.
    isRefused = false;
    StartQueueClear();
    OnRecipeDragStart(recipeId);
}

void UIFeedBase::OnRecipeDragStart(int recipeId) { StartRoutine(dragRoutine, DragRoutine(recipeId)); }

Routine UIFeedBase::DragRoutine(int recipeId) {
    do {
        // Offered before the first wait, so things already under the finger are served in the
        // frame in which the drag begins.
        OfferPointedObjects(recipeId);
        co_await NextFrame();
    } while (Input::PointerHeld());
}

// The span points into fingerWay and holds only until the next call.
std::span<const Vector2> UIFeedBase::FingerWay() {
    fingerWay.clear();
    if (!Input::PointerHeld() && !Input::PointerWentUp()) return fingerWay;
    // Nothing that is served looks smaller.
    const float longestStep = GraphicRaycaster::FingerSize() / 4;
    Vector2 from = Input::PointerWay().front();
    for (Vector2 to : Input::PointerWay()) {
        // With a longest step of 20, a stretch of 50 gives 3 steps: places at one third and two
        // thirds of it, then its end. A finger at rest gives 0 steps and just the one place.
        const int steps = CeilTo(glm::distance(from, to) / longestStep);
        for (int i = 1; i < steps; ++i) fingerWay.push_back(Lerp(from, to, float(i) / float(steps)));
        fingerWay.push_back(from = to);
    }
    return fingerWay;
}

void UIFeedBase::OfferPointedObjects(int recipeId) {
    for (Vector2 place : FingerWay()) {
        const Ray ray = GroundGeometry::GetCamera()->ScreenToRay(place);
        pointedObjects.clear();
        if (UseMultiraycast) Map::GetScreenPointObjects(pointedObjects, ray, 0);
        else if (SceneObject* first = Map::GetScreenPointObject(ray, 0)) pointedObjects.push_back(first);

        if (pointedObjects.empty()) DragHandleEmpty();
        // Checked anew before each object, because serving the one before may have closed the
        // window, filled the storage or destroyed this one.
        for (SceneObject* object : pointedObjects | std::views::reverse)
            if (IsOpened() && !isRefused && !object->IsDestroyed()) DragHandle(*object, recipeId);
    }
}

void UIFeedBase::OnStorageFull(ItemStorage&) {
    if (isDragging) isRefused = true;
}

void UIFeedBase::OnTileDragEnd(int recipeId, bool isCanceled) {
    // The last stretch up to the lift may not have been offered yet. isDragging stays true
    // meanwhile, or OnStorageFull wouldn't note a refusal in it.
    if (dragRoutine.Stop()) OfferPointedObjects(recipeId);
    isDragging = false;
    if (DragItemPrefab::WasLost()) ForgetUnpaid();
    // When a lost finger has served nobody, the window just comes back and is rebuilt below.
    // Behind an offer ComeBack gives false, and the rebuilding is left to OnWindowClosed.
    if (DragItemPrefab::WasLost() && !IsCollected()) isOutdated = ComeBack();
    else OnRecipeDragEnd(recipeId, isCanceled && !IsCollected());
    if (std::exchange(isOutdated, false) && IsOpened() && !givesWayToOffer) UpdateUI();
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

// When nobody has been recorded, openTarget is entered in their place, so that IsCollected becomes
// true.
void UIFeedBase::SetCollected(bool value) {
    if (!value) CollectedItem.clear();
    else if (CollectedItem.empty()) CollectedItem.push_back(openTarget);
}

// The start queue

// Whoever has been served by a lost finger stays so, but nothing is bought, and who waited for that can be served anew.
void UIFeedBase::ForgetUnpaid() {
    // Has to come before the clearing, after which the queue would no longer know whom it held.
    std::erase_if(CollectedItem, [this](EntityBase* entity) { return startQueue.Holds(entity); });
    StartQueueClear();
}

void UIFeedBase::StartQueueAdd(EntityBase& entity, Sprite* icon) { startQueue.Add(entity, loadBubble, icon); }

void UIFeedBase::StartQueueJobStart(int recipeId) {
    // The call is virtual, so a derived AddJob runs for each entity. It is bound to this window,
    // which therefore has to outlive the payment, even when closed.
    startQueue.Pay(recipeId, *this, std::bind_front(&UIFeedBase::AddJob, this));
}

int UIFeedBase::JobSeconds(const ItemCraftData& recipe, const EntityBase& entity) const {
    const auto* producer = dynamic_cast<const EntityProducer*>(&entity);
    return producer ? producer->JobSeconds(recipe) : recipe.Time;
}

int UIFeedBase::SecondsShown(const ItemCraftData& recipe, const SceneObject* tile) {
    const auto* window = tile ? tile->GetComponentAbove<UIFeedBase>() : nullptr;
    return window && window->Target() ? window->JobSeconds(recipe, *window->Target()) : recipe.Time;
}

bool UIFeedBase::AddJob(const ItemCraftData& recipe, EntityBase& entity) {
    ComponentJobQueueData* queue = QueueOf(&entity);
    // The time is worked out when the job is added, not when the tile passed over the entity, so
    // after a late payment the boosters of that later moment count.
    return queue && queue->AddJob(JobSeconds(recipe, entity), recipe.Item.Id(), recipe.Item.Count());
}
