/*
 * Fills the feeding window from the units of a yard, and serves animals one by one as a dragged
 * tile passes over them. A refresh picks the targets, sorts their queues into ready, busy and
 * free, and derives the tiles and the progress display from that. During a drag, DragHandle leads
 * through OnRecieptEnter to Feed or OnBasketEnter, which record whom they have served. An animal
 * whose feed can't be paid at once waits in the start queue until OnRecipeDragEnd.
 */
#include "windows/recipes/UIFeedAnimalInterface.h"

#include "core/language/ExLocalization.h"
#include "economy/boosters/DecorBonusAbility.h"
#include "economy/boosters/VIP.h"
#include "economy/production/ComponentJobQueue.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "entities/producers/EntityYard.h"
#include "state/entities/EntityData.h"
#include "state/items/PlayerItems.h"
#include "ui/requests/GUIController.h"
#include "ui_widgets/tiles/DragItemPrefab.h"

FIELDS(UIFeedAnimalInterface, lackPrompt)

static EntityYard* YardOf(EntityBase& entity) {
    // An animal without a yard gives null, as does anything that is neither animal nor yard;
    // SetTargets then takes the entity alone.
    const auto* animal = dynamic_cast<EntityAnimal*>(&entity);
    return animal ? animal->Yard() : dynamic_cast<EntityYard*>(&entity);
}

// What it shows

void UIFeedAnimalInterface::SetTargets(EntityBase& entity) {
    // For an empty yard no target is set, so Init closes the window once the shop has been asked
    // for. Otherwise the first unit is the main target, whichever animal the window was opened
    // for.
    const EntityYard* yard = YardOf(entity);
    if (!yard) SetTarget(entity);
    else if (yard->Units().empty()) GUIController::ShowShop(yard->UnitType());
    else SetTargetList(*yard->Units().front(), {yard->Units().begin(), yard->Units().end()});
}

void UIFeedAnimalInterface::SetUIInfo(FeedUIResult& info) {
    // Each queue sets one flag, a waiting product before a running job. With one animal ready, one
    // eating and one idle all three are true: basket and feed are active, and progress is shown.
    bool gotDrops = false, gotFree = false, gotBusy = false;
    for (const ComponentJobQueueData* queue : TargetJobs())
        if (queue) (queue->GotDrop() ? gotDrops : queue->GotJob() ? gotBusy : gotFree) = true;

    info.ShowRecipeComponent = true;
    info.AutoClose = !gotDrops && !gotFree;
    if (TargetJob()) SetDropAndReciept(info, gotFree, gotDrops);
    if (gotBusy) info.ProgressbarTargets = TargetJobs();
}

// Sprite and recipes come from the main target's queue, but the flags from all of them: the feed
// stays active while another animal is free, even if the main one is eating.
void UIFeedAnimalInterface::SetDropAndReciept(FeedUIResult& info, bool gotFree, bool gotDrops) const {
    info.HarvestSprite = TargetJob()->Settings().CollectorImage();
    info.HarvestActive = gotDrops;
    info.SetRecipes(*TargetJob());
    info.RecipesActive = gotFree;
}

std::string UIFeedAnimalInterface::PromptFor(const DragItemPrefab& tile) const {
    const ItemList* feed = tile.Recipe() ? &tile.Recipe()->Components : nullptr;
    if (feed && !feed->empty() && !PlayerItems::Current()->CanRemoveItems(*feed))
        if (const EntityData* maker = ComponentJobQueue::Instance().GetProducer(feed->front().Id()))
            return lackPrompt.Get(ExLocalization::CapitalLocalize(maker->Name()));
    return UIFeedBase::PromptFor(tile);
}

void UIFeedAnimalInterface::AfterInit() {
    // Taken out at once, so that the next refresh doesn't repeat it. A drag that starts several
    // jobs shows the effect on the last animal only.
    if (EntityBase* animal = std::exchange(entityForEffect, nullptr)) GUIController::ShowProgressBonusEffect(animal);
}

// A drag isn't disturbed: its end refreshes the window.
void UIFeedAnimalInterface::OnProduceBegin(ComponentJobQueueData&, EntityJob&) {
    if (IsOpened() && !IsDragging()) Init(Target());
}

void UIFeedAnimalInterface::OnProduceEnd(ComponentJobQueueData&, EntityJob&) {
    if (IsOpened() && !IsDragging()) Close();
}

// The drag

// Also the animals of other yards are served.
bool UIFeedAnimalInterface::DragHandle(SceneObject& object, int recipeId) {
    EntityBase* animal = EntityAt(object);
    if (!animal || !Target() || animal->GetEntityData().Category() != Target()->GetEntityData().Category())
        return false;
    if (OnRecieptEnter(recipeId, *animal)) HidePanelAndItems();
    return true;
}

bool UIFeedAnimalInterface::OnRecieptEnter(int recipeId, EntityBase& animal) {
    // The finger rests on an animal for many frames; without this check it would be served again
    // in each.
    if (IsInCollectedItem(animal)) return false;
    return recipeId == BasketId ? OnBasketEnter(animal) : Feed(animal, recipeId);
}

bool UIFeedAnimalInterface::Feed(EntityBase& animal, int recipeId) {
    const auto* queue = animal.GetData<ComponentJobQueueData>();
    // A waiting product has to be collected before the animal eats again. It isn't recorded here,
    // so the same drag may offer it anew.
    if (!queue || queue->IsFull() || queue->GotDrop()) return false;
    if (!Target() || &animal.GetEntityData() != &Target()->GetEntityData()) return false;

    // Recorded before the recipe is looked up: a missing one is then logged once for the animal,
    // not at every step of the finger.
    AddInCollectedItem(animal);
    const ItemCraftData* recipe = queue->GetRecipe(recipeId);
    if (!recipe) return Log::Error(Format("Can't find recipe for item with it {0}", recipeId), this), false;
    if (PlayerItems::Current()->RemoveItems(recipe->Components, animal.ViewGameObject())) AddJob(*recipe, animal);
    else StartQueueAdd(animal, recipe->Components.front().Icon());
    return true;
}

bool UIFeedAnimalInterface::OnBasketEnter(EntityBase& animal) {
    const Ref<ComponentJobQueueData> queue = animal.GetData<ComponentJobQueueData>();
    if (!queue || !queue->GotDrop() || !queue->EnsureRoomForDrop()) return false;
    AddInCollectedItem(animal);

    // One by one: only then does the yard hear of a claim after the product has gone, and knows that it is idle.
    bool claimed = false;
    while (queue && queue->ClaimDrop({})) claimed = true;
    return claimed;
}

// Also after a cancelled drag, since a job may have ended meanwhile.
void UIFeedAnimalInterface::OnRecipeDragEnd(int recipeId, bool) {
    // The jobs are started before the queue is cleared, which would drop the waiting animals
    // unpaid.
    SetCollected(false);
    StartQueueJobStart(recipeId);
    StartQueueClear();
    if (ComeBack() && IsOpened()) Init(Target());
}

int UIFeedAnimalInterface::JobSeconds(const ItemCraftData& recipe, const EntityBase&) const {
    return DecorBonusAbility::Shorten(recipe.Time, BoosterType::ReduceAnimalTime);
}

// The job's beginning refreshes the window, which then shows what the booster has saved.
bool UIFeedAnimalInterface::AddJob(const ItemCraftData& recipe, EntityBase& animal) {
    // Set before the job is added, since OnProduceBegin can refresh the window from within that
    // call. A failed start takes it back.
    if (IsOpened() && VIP::BoosterIsUnlocked(BoosterType::ReduceAnimalTime)) entityForEffect = &animal;
    if (UIFeedBase::AddJob(recipe, animal)) return true;
    entityForEffect = nullptr;
    return false;
}

void UIFeedAnimalInterface::OnClose() {
    UIFeedBase::OnClose();
    entityForEffect = nullptr;
}
