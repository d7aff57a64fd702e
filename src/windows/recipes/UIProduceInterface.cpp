/*
 * Turns the tapped producer's state into one of three modes and carries a drag over producers of
 * the same kind. SetTargets picks the mode and the list of targets, SetUIInfo fills the panel from
 * that mode, and DragHandle serves producers as the finger meets them, by starting a job or by
 * collecting. When the drag ends, OnRecipeDragEnd either moves the window to the nearest producer
 * still to be served, or settles the queued starts and closes. Only SetTargets writes the mode;
 * the later steps read it.
 */
#include "windows/recipes/UIProduceInterface.h"

#include "camera/GameCamera.h"
#include "core/language/ExLocalization.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "entities/producers/EntityFarm.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "ui_widgets/messages/SoaringText.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"
#include "world/objects/SelectionHighlight.h"

FIELDS(UIProduceInterface, massSelectCategories, vipBadge, vipIndicator, sowPrompt, harvestPrompt, lackPrompt)

static constexpr float NextProducerReach = 10;

// The distance is taken from the point the camera looks at, not from the producer served last, and
// exactly 10 still counts. Too far and no queue both give null, so the conditions that use this
// need a single check.
static const ComponentJobQueueData* QueueInReach(const EntityBase& entity) {
    const bool inReach = glm::distance(entity.Position(), GameCamera::PointCamera()) <= NextProducerReach;
    return inReach ? entity.GetData<ComponentJobQueueData>() : nullptr;
}

void UIProduceInterface::OnClose() {
    UIFeedBase::OnClose();
    SetActiveVIPElements(false);
}

void UIProduceInterface::SetActiveVIPElements(bool active) {
    for (SceneObject* element : {vipIndicator, vipBadge})
        if (element) element->SetActive(active);
}

void UIProduceInterface::ShowPanelAndItems() {
    UIFeedBase::ShowPanelAndItems();
    // A panel shown for a timer or a harvest, or while the window is not opened, leaves the VIP
    // elements off.
    SetActiveVIPElements(IsOpened() && mode == Mode::BeginJob);
}

void UIProduceInterface::HidePanelAndItems() {
    UIFeedBase::HidePanelAndItems();
    SetActiveVIPElements(false);
}

void UIProduceInterface::SetTargets(EntityBase& entity) {
    const auto* producer = dynamic_cast<EntityProducer*>(&entity);
    // Anything that is no producer, or has no job queue, leaves the mode and the targets as they
    // were.
    if (!producer || !producer->Jobs()) return;
    // Work is asked about before readiness: a producer that is both working and ready gets the
    // timer.
    mode = producer->IsWorking() ? Mode::Timer : producer->IsReady() ? Mode::Collect : Mode::BeginJob;
    // The peers are not filtered by state here, so some may be busy or empty. Start and Collect
    // turn those away one at a time.
    if (mode != Mode::Timer) return SetTargetList(entity, Peers(*producer));
    // Outside these categories the progress window is for the tapped producer alone.
    if (std::ranges::count(massSelectCategories, entity.GetEntityData().Category()) == 0) return SetTarget(entity);

    Entities working = Peers(*producer);
    std::erase_if(working, [](const EntityBase* peer) {
        const auto* other = dynamic_cast<const EntityProducer*>(peer);
        return !other || !other->IsWorking();
    });
    GameCamera::SortByDistance(working, entity.Position());
    SetTargetList(entity, working);
}

// Those of its category that are collected with the same tool.
UIFeedBase::Entities UIProduceInterface::Peers(const EntityProducer& producer) const {
    // Jobs() is used without a check, so the caller must have made it, as SetTargets does before
    // both of its calls.
    const Sprite* collector = producer.Jobs()->Settings().CollectorImage();
    Entities peers;
    for (EntityBase* entity : producer.Controller()->GetEntities(producer.GetEntityData().Category())) {
        // The images are compared by pointer, so an equal picture held in another sprite counts as
        // another tool.
        const auto* settings = entity->GetSettings<ComponentJobQueueSettings>();
        if (settings && settings->CollectorImage() == collector) peers.push_back(entity);
    }
    return peers;
}

void UIProduceInterface::SetUIInfo(FeedUIResult& info) {
    SetActiveVIPElements(mode == Mode::BeginJob);
    switch (mode) {
    case Mode::BeginJob:
        if (!TargetJob()->RecipeList.empty()) info.SetRecipes(*TargetJob());
        break;
    case Mode::Collect: info.HarvestSprite = TargetJob()->Settings().CollectorImage(); break;
    case Mode::Timer:
        info.ProgressbarTargets = TargetJobs();
        info.AutoMainTarget = false;
        break;
    }
}

std::string UIProduceInterface::PromptFor(const DragItemPrefab& tile) const {
    // Only farms have texts of their own. For them the order decides: the basket first, then what
    // the recipe lacks, and the sowing text only when LackFor came back empty or the tile has no
    // recipe.
    if (!dynamic_cast<const EntityFarm*>(Target())) return UIFeedBase::PromptFor(tile);
    if (tile.EntryID() == BasketId) return harvestPrompt.Text();
    if (std::string lack = tile.Recipe() ? LackFor(*tile.Recipe()) : ""; !lack.empty()) return lack;
    return sowPrompt.Get(ExLocalization::CapitalLocalize(Item(tile.EntryID(), 1).Name()));
}

std::string UIProduceInterface::LackFor(const ItemCraftData& recipe) const {
    const auto* producer = dynamic_cast<const EntityProducer*>(Target());
    if (!producer || producer->CanStart(&recipe)) return {};
    std::string names;
    // Each component is checked with its full count. With butter and egg both short, the first
    // gives "Butter" and the second adds ", egg", so only the start of the list is capitalized.
    for (const Item& component : recipe.Components)
        if (!PlayerItems::Current()->CanRemoveItem(component.Id(), component.Count()))
            names += names.empty() ? ExLocalization::CapitalLocalize(component.Name())
                                   : ", " + ExLocalization::Localize(component.Name());
    return lackPrompt.Get(names);
}

bool UIProduceInterface::DragHandle(SceneObject& object, int recipeId) {
    auto* producer = dynamic_cast<EntityProducer*>(EntityAt(object));
    // A sweep can cross one producer many times. Those already served, and those that are not
    // among the targets, end here.
    if (!producer || !IsAwaited(*producer)) return false;
    // Nothing happens to fields before the finger reaches the marked one; but a sweep may have begun beside it.
    if (!IsCollected() && producer != Target() && dynamic_cast<EntityFarm*>(Target())) {
        // A field is noted once, however often the finger crosses it.
        if (std::ranges::count(passed, producer, &Ref<EntityBase>::Get) == 0) passed.push_back(producer);
        return false;
    }
    // This one must accept before the noted fields get their turn. If it refuses, they stay in the
    // list for a later touch of the same drag.
    if (!Serve(*producer, recipeId)) return false;
    // The exchange empties the member before the loop, so nothing done while serving can disturb
    // the list being walked. If the finger passed A and B and then reached the marked C, C is
    // served first, then A and B, for as long as the window is open.
    for (EntityBase* field : std::exchange(passed, {}))
        if (auto* waiting = dynamic_cast<EntityProducer*>(field); waiting && IsOpened()) Serve(*waiting, recipeId);
    return true;
}

bool UIProduceInterface::IsAwaited(const EntityProducer& producer) const {
    return !IsInCollectedItem(producer) && std::ranges::count(Targets(), &producer, &Ref<EntityBase>::Get) > 0;
}

bool UIProduceInterface::Serve(EntityProducer& producer, int recipeId) {
    // In the timer mode both branches fail and nothing is served. A producer is marked as
    // collected only after success, so one that refused can be tried again.
    const bool served = mode == Mode::BeginJob ? Start(producer, recipeId) : mode == Mode::Collect && Collect(producer);
    if (served) AddInCollectedItem(producer);
    return served;
}

bool UIProduceInterface::Start(EntityProducer& producer, int recipeId) {
    // A producer that is not idle, or does not know this recipe, is refused before the panel is
    // touched.
    const ItemCraftData* recipe = producer.IsIdle() && producer.Jobs() ? producer.Jobs()->GetRecipe(recipeId) : nullptr;
    if (!recipe) return false;
    HidePanelAndItems();
    // A job that cannot start at once is queued instead, and still counts as served.
    // OnRecipeDragEnd settles that queue.
    if (producer.CanStart(recipe)) producer.StartJob(recipe);
    else StartQueueAdd(producer, recipe->Item.Icon());
    return true;
}

bool UIProduceInterface::Collect(EntityProducer& producer) {
    // The refusal is asked about first, so that after one TryCollect is not called again.
    if (IsRefused() || !producer.TryCollect()) return false;
    HidePanelAndItems();
    return true;
}

void UIProduceInterface::OnRecipeDragStart(int recipeId) {
    // Fields noted in a drag that never reached the marked one must not be served with the recipe
    // of this one.
    passed.clear();
    UIFeedBase::OnRecipeDragStart(recipeId);
}

void UIProduceInterface::OnRecipeDragEnd(int recipeId, bool isCanceled) {
    ComeBack();
    // A drag that served nothing, yet was neither canceled nor refused, most likely missed the
    // marked field, so the player is shown it.
    if (!isCanceled && !IsCollected() && !IsRefused()) PointAtMarkedField();
    if (isCanceled || !IsCollected()) return;
    if (mode == Mode::Collect && ShowNext(FindNearestDropless)) return;
    // The window moves on only when no start is queued. Otherwise the queue has to be settled
    // below first.
    if (mode == Mode::BeginJob && StartQueue().IsEmpty() && ShowNext(FindNearestJobless)) return;
    StartQueueJobStart(recipeId);
    // The payment's dialog may have closed it already.
    if (IsOpened()) Close();
}

// A lesson shows the whole way anew.
void UIProduceInterface::PointAtMarkedField() const {
    const auto* field = dynamic_cast<const EntityFarm*>(Target());
    auto* onMap = field ? field->GetData<ComponentMapObjectData>() : nullptr;
    if (!onMap || GameCamera::IsRestricted(GameCamera::Restrictions::Clicks)) return;
    onMap->Pump();
    SoaringText::ShowTag("recipes_marked_first");
}

bool UIProduceInterface::ShowNext(Condition condition) {
    EntityBase* next = GameCamera::FindNearest(Targets(), condition);
    const auto* onMap = next ? next->GetData<ComponentMapObjectData>() : nullptr;
    MapObject* view = onMap ? onMap->GetMapObject() : nullptr;
    // Nothing has been changed up to here, so on false the window still has its old main target
    // and the caller can go on to close it.
    if (!view) return false;

    SwitchFirstTarget(*next);
    if (auto* highlight = SelectionHighlight::Instance()) highlight->ShowHighlight(*view, /*doFollow*/ false);
    GameCamera::Instance()->Show(view);
    ComeBack();
    return true;
}

bool UIProduceInterface::FindNearestJobless(const EntityBase& entity) {
    const ComponentJobQueueData* queue = QueueInReach(entity);
    // A producer with a drop waiting does not count as jobless, even when it has no job: it has to
    // be collected first.
    return queue && !queue->GotDrop() && !queue->GotJob();
}

bool UIProduceInterface::FindNearestDropless(const EntityBase& entity) {
    const ComponentJobQueueData* queue = QueueInReach(entity);
    return queue && queue->GotDrop();
}
