/*
 * Runs the window of a fruit plant, which harvests ripe plants and tends dead ones in a drag.
 * DragHandle sends a negative id to Harvest and any other to TendDead. Harvest takes one fruit and
 * notes the plant in lastCollect and lastCollectList, which hold it back until the finger has been
 * away for a while. TendDead uses a tool or fertilizer at once or leaves the plant in the start
 * queue. OnRecipeDragEnd pays that queue, then keeps the window, closes it or gives way to the
 * progress window.
 */
#include "windows/clearing/UIPlantsInterface.h"

#include "camera/InputRestrictions.h"
#include "core/time/Delay.h"
#include "economy/boosters/BonusItem.h"
#include "economy/boosters/VIP.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "entities/collectables/EntityPlant.h"
#include "entities/producers/ITableItem.h"
#include "state/items/ItemData.h"
#include "ui/requests/GUIController.h"

FIELDS(UIPlantsInterface, PossibleTargets, useMultitool, useFertilizer)

namespace {

// How long a plant that the finger has left still gives nothing.
constexpr float SecondsBetweenPasses = 0.5f;

bool IsItemOf(const BonusItem* bonus, int itemId) { return bonus && bonus->Item && bonus->Item->id == itemId; }

bool CanRevive(const EntityPlant& plant) { return plant.IsDead() && !plant.CurrentAnimation(); }

// It serves both a direct use and the start queue, which is why it takes the base type and tells
// whether it did anything.
bool Revive(EntityBase& entity) {
    auto& plant = dynamic_cast<EntityPlant&>(entity);
    if (!CanRevive(plant)) return false;
    plant.SetLives(plant.LivesMax());
    return true;
}

const ItemData* RequiredToolOf(EntityBase& plant) { return dynamic_cast<EntityPlant&>(plant).ItemRequired(); }

}

void UIPlantsInterface::OnWake() {
    UIToolWindow::OnWake();
    multitoolRef = VIP::GetBonusInfo<BonusItem>(BoosterType::Multitool);
    fertilizerRef = VIP::GetBonusInfo<BonusItem>(BoosterType::Fertilizer);
    InputRestrictions::ClickTransfer.Add<&UIPlantsInterface::PassTapToPlant>(this);
}

// A fruit has its box for the basket; it would keep a tap to itself.
void UIPlantsInterface::PassTapToPlant(SceneObject*& target, bool) {
    if (!target->GetComponent<ITableItem>()) return;
    // Writing to target sends the tap on to the plant's own view; an object of no plant keeps its
    // tap.
    if (const auto* plant = dynamic_cast<EntityPlant*>(EntityAt(*target))) target = plant->ViewGameObject();
}

void UIPlantsInterface::OnOpen() {
    UIToolWindow::OnOpen();
    // A drag that ends with the window closed returns before it clears these, so each opening
    // starts afresh.
    ForgetHarvests();
}

// What it shows

EntityPlant* UIPlantsInterface::MainPlant() const { return dynamic_cast<EntityPlant*>(Target()); }

void UIPlantsInterface::SetTargets(EntityBase& entity) {
    const auto* plant = dynamic_cast<EntityPlant*>(&entity);
    // SetUIInfo reads the main plant's Jobs without a test, so a plant that has none gets no
    // targets.
    if (plant && plant->Jobs()) SetCollectables(entity, PossibleTargets);
}

void UIPlantsInterface::SetUIInfo(FeedUIResult& info) {
    const EntityPlant& plant = *MainPlant();
    itemGroup = plant.Fruit() ? plant.Fruit()->TagMask : ItemTags();
    if (plant.IsDead()) {
        if (plant.ItemRequired()) info.AddPlainEntry(Item(plant.ItemRequired(), 1));
        if (useMultitool) info.AddBonusToRecipes(multitoolRef.Get());
        if (useFertilizer) info.AddBonusToRecipes(fertilizerRef.Get());
    } else if (plant.GotDrop()) {
        info.HarvestSprite = plant.Jobs()->Settings().CollectorImage();
    } else {
        info.ProgressbarTargets = {plant.Jobs()};
    }
}

// The drag

EntityPlant* UIPlantsInterface::CheckPlantTargets(const SceneObject& object) const {
    return dynamic_cast<EntityPlant*>(TargetAt(object));
}

bool UIPlantsInterface::DragHandle(SceneObject& object, int recipeId) {
    EntityPlant* plant = CheckPlantTargets(object);
    // Moving straight from one plant to the next counts as leaving the first, just as moving onto
    // empty ground does.
    if (lastCollect != plant) DragHandleEmpty();
    return plant && (recipeId < 0 ? Harvest(*plant, object) : TendDead(*plant, recipeId));
}

void UIPlantsInterface::DragHandleEmpty() {
    // lastCollect is cleared at once, but the entry in the list stays for the pause. A plant left
    // at 2.0 seconds gives again from 2.5, so a finger trembling at its edge doesn't strip it.
    if (const Ref<EntityPlant> left = std::exchange(lastCollect, nullptr))
        Delay::CallIn({this, [this, left] { std::erase(lastCollectList, left); }}, SecondsBetweenPasses);
}

void UIPlantsInterface::ForgetHarvests() {
    lastCollect = nullptr;
    lastCollectList.clear();
}

bool UIPlantsInterface::Harvest(EntityPlant& plant, const SceneObject& pointed) {
    if (!plant.GotDrop() || std::ranges::count(lastCollectList, &plant, &Ref<EntityPlant>::Get) > 0) return false;
    auto* hanging = pointed.GetComponent<ITableItem>();
    // A hanging fruit without a drop can't be claimed itself, so the plant's first drop is taken
    // instead.
    if (hanging && !hanging->Drop()) hanging = nullptr;
    const ItemData* fruit = hanging ? hanging->Drop()->AsItem() : plant.Jobs()->FirstDrop()->AsItem();
    // Fruit of another group is refused before the plant is noted, so the refusal doesn't hold the
    // plant back.
    if (!fruit || (fruit->TagMask & itemGroup) == 0) return false;

    // The plant is noted before the claim, so even a failed claim waits for the next pass.
    lastCollect = &plant;
    lastCollectList.push_back(&plant);
    AddInCollectedItem(plant);
    // Either way one fruit goes at a time; three ripe fruits take three passes.
    return hanging ? hanging->TryClaim() : plant.Jobs()->ClaimDrop({.one = true});
}

bool UIPlantsInterface::TendDead(EntityPlant& plant, int itemId) {
    if (!IsInTurn(plant) || !plant.IsCollectable() || IsInCollectedItem(plant)) return false;
    const bool isOwnTool = plant.ItemRequired() && plant.ItemRequired()->id == itemId;
    // Fertilizer is tried first. On a plant that can't be revived now, its id falls through to the
    // tools and is refused unless it matches one of them.
    if (IsItemOf(fertilizerRef, itemId) && CanRevive(plant)) Fertilize(plant);
    else if (isOwnTool || IsItemOf(multitoolRef, itemId)) UseTool(plant, itemId);
    else return false;
    return true;
}

void UIPlantsInterface::Fertilize(EntityPlant& plant) {
    // The plant counts as served before the payment is tried, so the same drag won't charge it
    // again.
    AddInCollectedItem(plant);
    if (PlayerItems::Current()->RemoveItem(fertilizerRef->Item->id, 1, plant.ViewGameObject())) Revive(plant);
    else StartQueueAdd(plant, fertilizerRef->Icon());
}

void UIPlantsInterface::PayStartQueue(int itemId) {
    auto pay = [this](const FeedStartQueue::ToolOf& toolOf, FeedStartQueue::Serve serve) {
        // A plant whose payment is refused doesn't hold up those behind it in the queue.
        StartQueue().PayTools(toolOf, *this, std::move(serve), FeedStartQueue::AfterRefusal::GoOn);
    };
    auto dragged = [itemId](EntityBase&) { return Item(itemId, 1).Data(); };
    // The dragged id decides both the price and the service: fertilizer revives, while the
    // multitool or the plant's own tool collects by force.
    if (useFertilizer && IsItemOf(fertilizerRef, itemId)) pay(dragged, Revive);
    else if (useMultitool && IsItemOf(multitoolRef, itemId)) pay(dragged, CollectForced);
    else pay(RequiredToolOf, CollectForced);
    StartQueueClear();
}

void UIPlantsInterface::OnRecipeDragEnd(int recipeId, bool isCanceled) {
    PayStartQueue(recipeId);
    UIToolWindow::OnRecipeDragEnd(recipeId, isCanceled);
    ShowPanelAndItems();
    if (!IsOpened()) return;

    // The plant is fetched before any Close, because the progress window still needs it
    // afterwards.
    EntityPlant* plant = MainPlant();
    if (!plant || plant->IsTemporary()) {
        Close();
    } else if (plant->GotDrop() || plant->IsDead()) {
        // There is more to pick or to revive, so the window stays and offers what fits the plant's
        // new state.
        UpdateUI();
    } else {
        Close();
        GUIController::ShowProgress(plant);
    }
    ForgetHarvests();
}
