/*
 * Runs the first recipe again and again on charges that are paid for in one go. StartJob spends a
 * charge if there is one; otherwise the components are paid, from the storages or through Payment,
 * and StartPaidRun fills up the charges. Both ways meet in StartRun, which takes off one charge
 * for each job it queues. After a claim StartNextRun goes on while charges last, and at zero the
 * producer waits to be fed.
 */
#include "entities/producers/EntityMovingProducer.h"

#include "camera/GameCamera.h"
#include "core/time/Clocks.h"
#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "presentation/effects/AudioController.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityMovingProducer, chargesMax)

static constexpr int FirstRunSeconds = 3;
static constexpr std::string_view FedSound = "exp";
static constexpr int MostSavedCharges = 10'000;

void EntityMovingProducer::PlayerOnLoaded() {
    EntityProducer::PlayerOnLoaded();
    if (!Jobs() || !Map()) return;
    Map()->IsDynamic = true;
    Map()->SetDraggable(false);
    Map()->OnSelectFirst.Add<&EntityMovingProducer::CollectOnTap>(this);
    Jobs()->OnDropsClaimed.AddOnce<&EntityMovingProducer::StartNextRun>(this);
    // A product that still waits would be pushed out by that of the next run.
    if (IsIdle()) StartNextRun();
    UpdateFocus();
}

void EntityMovingProducer::OnBuild() {
    // The view is made first, for the camera needs an object to follow.
    ViewObjectCreate();
    if (GameCamera* camera = GameCamera::Instance()) camera->Follow(ViewGameObject());
}

// While it runs about, the camera stays where the player has it.
void EntityMovingProducer::UpdateFocus() { Map()->FocusOnTap = IsHungry(); }

bool EntityMovingProducer::CollectOnTap(bool isCurrentPlayer) { return isCurrentPlayer && TryCollect(); }

// Charges

void EntityMovingProducer::SetCharges(int value) {
    charges = value;
    OnUpdate();
}

const ItemCraftData* EntityMovingProducer::FirstRecipe() const {
    const auto* queue = GetData<ComponentJobQueueData>();
    return queue && !queue->RecipeList.empty() ? queue->RecipeList.front().Get() : nullptr;
}

Item EntityMovingProducer::Request() const {
    const ItemCraftData* recipe = FirstRecipe();
    return recipe && !recipe->Components.empty() ? recipe->Components.front() : Item();
}

void EntityMovingProducer::StartNextRun() {
    // StartJob is called here only with a charge in hand, so a run that starts by itself never
    // takes items from the player.
    if (charges > 0) StartJob(FirstRecipe());
    UpdateFocus();
}

bool EntityMovingProducer::StartJob(const ItemData* food) {
    const ItemCraftData* recipe = FirstRecipe();
    auto isFood = [&](const Item& component) { return component.Data() == food; };
    // Any one of the components will do as food, but the recipe form then asks for all of them.
    return food && recipe && std::ranges::any_of(recipe->Components, isFood) && StartJob(recipe);
}

bool EntityMovingProducer::StartJob(const ItemCraftData* recipe) {
    // One run at a time: a job in progress refuses, whatever room the queue has.
    if (!Jobs() || IsWorking()) return false;
    if (!recipe) return Log::Error("Recipe not found for " + Name(), this), false;
    if (charges > 0) return StartRun(*recipe);

    if (RemoveComponents(*recipe)) {
        AudioController::Play(FedSound);
        StartPaidRun(*recipe);
        return true;
    }
    // Payment charges the local player, who owes nothing for a friend's animal.
    if (!Player::IsCurrent(GetPlayer())) return false;
    // Payment may end after this call has returned, so the recipe is held by a Ref and tested
    // again.
    auto onPaid = [this, recipe = Ref(recipe)] {
        if (recipe) StartPaidRun(*recipe);
        AudioController::Play(FedSound);
    };
    Payment::Pay(Item::Clones(recipe->Components), {this, onPaid}, {}, ViewGameObject());
    // Nothing was queued from the storages. If the payment goes through, onPaid starts the run.
    return false;
}

bool EntityMovingProducer::StartRun(const ItemCraftData& recipe) {
    // The charge is taken off only after the queue has accepted the job, so a refusal costs none.
    if (!Jobs()->AddJob(JobSeconds(recipe), recipe.Item.Id(), recipe.Item.Count())) return false;
    SetCharges(charges - 1);
    UpdateFocus();
    return true;
}

void EntityMovingProducer::StartPaidRun(const ItemCraftData& recipe) {
    // With chargesMax at 20 the charges go to 20, and StartRun makes them 19. If the queue
    // refuses, all 20 stay for later runs.
    SetCharges(chargesMax);
    if (!StartRun(recipe)) return;
    // Only the run that follows a payment is cut to FirstRunSeconds from now; those that StartRun
    // begins on a saved charge last their JobSeconds.
    if (EntityJob* job = Jobs()->GetCurrentJob()) job->endingTime = Clocks::Time() + FirstRunSeconds;
    OnStartJob();
}

// Saving

JsonObject EntityMovingProducer::Serialize() {
    JsonObject json = EntityProducer::Serialize();
    if (json) json.Set("c", charges);
    return json;
}

void EntityMovingProducer::Deserialize(const JsonObject& json) {
    EntityProducer::Deserialize(json);
    // Without "c" the count is chargesMax - 1, as just after a first run has begun: 19 of 20. The
    // upper bound is not chargesMax, so a larger count saved under a higher maximum still fits.
    SetCharges(json.GetWithin("c", chargesMax - 1, 0, MostSavedCharges));
}
