/*
 * Counts the jobs that local buildings start for one product, and separately tells whether the
 * player could start one now. StartListening looks up the producer and its recipe, keeps both
 * while the quest runs and subscribes to events. Started jobs go to Advance, while finished
 * buildings and item changes go to RefreshReady. Progress doesn't depend on readiness. Show looks
 * the producer up afresh, so it doesn't need StartListening to have run.
 */
#include "game_steps/objectives/QuestLogicUseRecipe.h"

#include "core/language/ExLocalization.h"
#include "core/language/Language.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "entities/construction/EntityBuilder.h"
#include "game_steps/objectives/ObjectiveParts.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "ui_widgets/messages/SoaringText.h"
#include "windows/shop/ShopWindow.h"

FIELDS(QuestLogicUseRecipe, Item, Count)
CONSTANTS(QuestLogicUseRecipe, Name, Description)

static EntityData* MakerOf(const ItemData* item) {
    return item ? ComponentJobQueue::Instance().GetProducer(item->id) : nullptr;
}

std::string QuestLogicUseRecipe::Autoname() const { return "Use Recipe: " + (Item ? Item->Name() : "null"); }

void QuestLogicUseRecipe::StartListening() {
    producer = MakerOf(Item);
    // Each lookup falls back to null, down to an empty component list. That stands for "no recipe
    // found", and RefreshReady then reports not ready.
    const auto* queue = producer ? producer->GetData<ComponentJobQueueData>() : nullptr;
    const ItemCraftData* recipe = queue ? queue->GetRecipe(Item.Get()) : nullptr;
    recipeComponents = recipe ? recipe->Components : ItemList();
    // What is still being built makes nothing.
    const PlayerEntities* farm = PlayerEntities::Current();
    gotProducer = !producer || (farm && std::ranges::any_of(farm->GetEntities(producer.Get()), [](EntityBase* entity) {
                                    return !dynamic_cast<EntityBuilder*>(entity);
                                }));
    // Buildings matter only until one stands, because gotProducer doesn't go back to false within
    // a run. It is also true when no producer is known, but then the empty recipe keeps the step
    // from being ready.
    if (!gotProducer) heard.To<&QuestLogicUseRecipe::OnBuilt>(EntityBuilder::OnGlobalBuilt);
    heard.To<&QuestLogicUseRecipe::OnEnqueue>(ComponentJobQueueData::OnGlobalProduceEnqueue);
    if (!recipeComponents.empty()) heard.To<&QuestLogicUseRecipe::OnItemChanged>(PlayerItems::OnGlobalItemsUpdate);
    RefreshReady();
}

void QuestLogicUseRecipe::OnQuestEnd() {
    Base::OnQuestEnd();
    producer = nullptr;
    recipeComponents.clear();
}

void QuestLogicUseRecipe::OnEnqueue(ComponentJobQueueData& queue, EntityJob& job) {
    // The job's id is the product's id, so other products of the same building don't count. A job
    // counts when it is queued, not when it is done.
    if (!Item || job.ID() != Item->id || !queue.Entity() || !ObjectiveParts::IsLocal(*queue.Entity())) return;
    Advance();
}

void QuestLogicUseRecipe::OnBuilt(EntityBase& entity, bool built) {
    if (!built || &entity.GetEntityData() != producer || !ObjectiveParts::IsLocal(entity)) return;
    gotProducer = true;
    RefreshReady();
}

void QuestLogicUseRecipe::OnItemChanged(int itemId, double, SceneObject*) {
    // Only the recipe's own items can change the answer, so other item changes skip the full test.
    if (std::ranges::count(recipeComponents, itemId, &::Item::Id)) RefreshReady();
}

void QuestLogicUseRecipe::RefreshReady() {
    const PlayerItems* items = PlayerItems::Current();
    // The order matters: without an Item the recipe is empty, which ends the test before
    // Item->Level is read.
    SetIsProgressReady(gotProducer && !recipeComponents.empty() && Player::Current()->Level() >= Item->Level &&
                       std::ranges::all_of(recipeComponents,
                                           [&](const ::Item& component) { return items->CanRemoveItem(component); }));
}

std::optional<QuestActions::Objective> QuestLogicUseRecipe::GetObjectivesInfo() {
    const std::string name = Item ? Item->Name() : "null";
    return QuestActions::Objective(this, Language::Get("QuestUseRecipe") + ": " + ExLocalization::CapitalLocalize(name),
                                   ObjectiveParts::HintOf(Item), Item ? Item->icon.Get() : nullptr, Progress, Count);
}

void QuestLogicUseRecipe::Show() {
    const PlayerEntities* farm = PlayerEntities::Current();
    EntityData* maker = MakerOf(Item);
    if (!maker) return SoaringText::ShowTag("QuestProducerNotFound");
    // The shop opens only if PointAt returns false for the farm's buildings of that kind. Without
    // a farm nothing happens.
    if (farm && !ObjectiveParts::PointAt(*this, farm->GetEntities(maker))) ShopWindow::Show(maker);
}
