/*
 * Puts the rules of paying, starting and collecting around a production queue. Init waits for the
 * player; PlayerOnLoaded then fetches the queue and the map component and passes the queue's
 * events on to the static ones. The forms of StartJob lead to the one that takes a recipe, which
 * pays from the storages or hands a shortage to Payment. TryCollect holds back the effects of a
 * claim, so that all gains are shown together before OnCollect and OnIdle are told.
 */
#include "entities/producers/EntityProducer.h"

#include "camera/bubbles/BubbleNode.h"
#include "economy/boosters/DecorBonusAbility.h"
#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityProducer, Mode, ExtraDropData, ExtraDropChance)

void EntityProducer::Init() {
    EntityBase::Init();
    // Until this runs jobs and map are null, which is why the queries and starts below test them.
    GetPlayer()->WhenLoaded(this, [this] { PlayerOnLoaded(); });
}

void EntityProducer::PlayerOnLoaded() {
    jobs = GetData<ComponentJobQueueData>();
    map = GetData<ComponentMapObjectData>();
    // Without a queue nothing is subscribed: the producer counts as idle, and StartJob keeps
    // returning false.
    if (!jobs) return Log::Error(Format("The producer {0} has no production queue", Name()), this);
    if (jobs->UseBonusTime) jobs->OnBonusEnd.AddOnce<&EntityProducer::TellBonusEnd>(this);
    jobs->OnProduceBegin.AddOnce<&EntityProducer::TellStart>(this);
    jobs->OnProduceFinish.AddOnce<&EntityProducer::TellReady>(this);
}

void EntityProducer::OnViewEnable() {
    if (IsReady()) OnReady(*this);
    if (IsIdle()) OnIdle(*this);
}

bool EntityProducer::IsReady() const { return jobs && jobs->GotDrop(); }
bool EntityProducer::IsWorking() const { return jobs && jobs->GotJob(); }
bool EntityProducer::IsIdle() const { return !IsWorking() && !IsReady(); }
EntityDrops EntityProducer::GetDrop() const { return jobs ? jobs->GetDrop() : EntityDrops(); }

bool EntityProducer::DropIsFull() const {
    // Jobs and waiting products share the slots. With 3 slots, 1 job and 2 products give 1 + 2 >=
    // 3, which is full; 3 jobs without a product are not, because IsReady fails.
    return IsReady() && int(jobs->GetJobs().size() + jobs->DropCount()) >= jobs->GetQueueSlots();
}

void EntityProducer::Pump() {
    if (map) map->Pump();
}

// Starting

bool EntityProducer::CanStart(const ItemCraftData* recipe) const {
    return recipe && Storages().CanRemoveItems(recipe->Components);
}

int EntityProducer::JobSeconds(const ItemCraftData& recipe) const {
    return DecorBonusAbility::Shorten(recipe.Time, BoosterType::ReduceRecipeTime);
}

bool EntityProducer::RemoveComponents(const ItemCraftData& recipe) {
    return Storages().RemoveItems(recipe.Components, ViewGameObject(), DisplayType::Normal);
}

bool EntityProducer::StartJob() {
    // An empty recipe list is passed on as null, which the recipe form logs and refuses.
    return jobs && StartJob(jobs->RecipeList.empty() ? nullptr : jobs->RecipeList.front().Get());
}

bool EntityProducer::StartJob(const ItemData* product) {
    if (!product) return Log::Error("Item does not exists", this), false;
    return jobs && StartJob(jobs->GetRecipe(product));
}

bool EntityProducer::StartJob(const ItemCraftData* recipe) {
    if (!jobs) return false;
    if (!recipe) return Log::Error("Recipe is null for " + Name(), this), false;
    if (jobs->IsFull()) return false;

    int seconds = JobSeconds(*recipe);
    if (!RemoveComponents(*recipe)) return BuyShortage(*recipe), false;
    Pump();
    jobs->AddJob(seconds, recipe->Item.Id(), recipe->Item.Count());
    OnStartJob();
    return true;
}

// The queue may fill up while the player thinks it over.
void EntityProducer::BuyShortage(const ItemCraftData& recipe) {
    // Payment charges the local player, who owes nothing for a friend's building.
    if (!Player::IsCurrent(GetPlayer())) return;
    // Cloned now, so that a refund returns just what was charged.
    ItemList price = Item::Clones(recipe.Components);
    // The time is fixed here as well: a booster that ends while the payment is open does not
    // lengthen the job. If the queue refuses it afterwards, the bought components go to the
    // storages instead.
    auto queueOrRefund = [this, price, seconds = JobSeconds(recipe), product = recipe.Item.Clone()] {
        if (!jobs->AddJob(seconds, product.Id(), product.Count()))
            Storages().AddItems(price, ViewGameObject(), ProcessMethod::NoCheck, DisplayType::DoNotShow);
    };
    Payment::Pay(price, {this, queueOrRefund}, {}, ViewGameObject());
}

// Collecting

bool EntityProducer::TryCollect(EntityDrop* drop) {
    if (!IsReady() || !OnTryCollect.Any(true, *this)) return false;

    // Gains are held on a stack from here to EffectDelayEnd, so no return may come between the
    // two. The extra drop falls within, and is shown with the rest.
    PlayerItems::EffectDelayBegin();
    bool claimed = Claim(drop);
    if (claimed) DrawExtraDrop(*this);
    PlayerItems::EffectStack gains = PlayerItems::EffectDelayEnd();

    // A storage that runs full midway refuses the rest, but what it has taken must still reach the counters.
    if (claimed || !gains.empty()) ShowGains(std::move(gains));
    // After a claim that got only part, the gains have been shown, but there is no extra drop, and
    // neither OnCollect nor OnIdle is told.
    if (!claimed) return false;
    Pump();
    OnCollect(*this);
    OnIdle(*this);
    return true;
}

bool EntityProducer::Claim(EntityDrop* drop) {
    // No drop given means that everything waiting is asked for.
    if (!drop) return jobs->ClaimDropAll({.onlyAll = true, .display = DisplayType::Drop});
    return jobs->ClaimDrop(drop, {.byType = true, .display = DisplayType::Drop});
}

void EntityProducer::ShowGains(PlayerItems::EffectStack gains) {
    // With a bubble node the gains start from there; otherwise each keeps the object it came with.
    if (BubbleNode* anchor = GetBubbleNode())
        for (auto& gain : gains) gain.Object = &anchor->GetObject();
    PlayerItems::EffectDelayExecute(std::move(gains));
}
