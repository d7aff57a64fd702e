/*
 * Offers tourists an order and a place, and shows by animation, view and bubbles how its guests
 * are doing. It stores no guests itself: on each check it asks the tourist centre of its own
 * player for the bookings, and counts a booked tourist with a running job as inside and one
 * without as waiting. While the view is enabled, the timer and booking events of tourists trigger
 * that check again. The upgrades that were taken decide how many may book at once.
 */
#include "tourists/tourists/EntityAttraction.h"

#include "camera/bubbles/BubbleNode.h"
#include "core/geometry/ExVectors.h"
#include "core/language/Language.h"
#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/upgrades/ComponentUpgradesData.h"
#include "economy/upgrades/UpgradeRecipeIncome.h"
#include "engine/object/Fields.h"
#include "engine/system/Random.h"
#include "quests/orders/TaskDatabase.h"
#include "quests/orders/Tasks.h"
#include "state/entities/ComponentAnimatorData.h"
#include "state/entities/EntityData.h"
#include "state/entities/PlayerEntities.h"
#include "tourists/tourists/EntityTourist.h"
#include "tourists/tourists/EntityTouristController.h"
#include "tourists/tourists/ViewEnableOnJob.h"
#include "ui/requests/GUIController.h"
#include "ui_widgets/bubbles/BubbleButton.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityAttraction, generator, taskCooldown)

const int32_t EntityAttraction::IsEnabledHash = NameHash("IsEnabled");

// Each kind of bubble has a group of its own, so one can be removed without touching the other.
static constexpr const char *TaskGroup = "task", *IdleGroup = "z";

// Only the map is required, because the target positions read it unchecked. The animator and the
// upgrades may stay null, so code that uses them has to test them first.
void EntityAttraction::Init() {
    map = GetData<ComponentMapObjectData>();
    anim = GetData<ComponentAnimatorData>();
    upgradesData = GetData<ComponentUpgradesData>();
    if (!map) throw std::runtime_error(Format("The attraction {0} needs a map component", Name()));
    Base::Init();
}

// It reads the kind's serialized behaviour and needs no living attraction, so an order can still
// be matched after the building is gone. Two kinds with the same generator would both match.
bool EntityAttraction::GivesOrder(const EntityData& kind, const QuestInfo& order) {
    auto* attraction = dynamic_cast<const EntityAttraction*>(&kind.SerializedBahaviour());
    return attraction && attraction->generator == order.OwnerID;
}

// Every call adds another order to the player's tasks, so it is called once per visit and not just
// to look.
SharedOrder EntityAttraction::GetTask() {
    return Tasks::Get(GetPlayer())->AddQuest(TaskDatabase::Instance()[generator]);
}

// Upgrades

int EntityAttraction::GetCapacity() const {
    // Upgrades replace each other and don't add up: with multipliers 2 and 3 both taken the
    // capacity is 3, not 5. It is 1 when none is taken or there is no upgrade component.
    int capacity = 1;
    for (int i = 0; upgradesData && i < upgradesData->UpgradeCount(); ++i) {
        if (!upgradesData->IsUpgradeTaken(i)) continue;
        auto* places = dynamic_cast<const UpgradeRecipeIncome*>(upgradesData->GetUpgrade(i)->Upgrade.Get());
        capacity = places ? TruncateTo(places->Multiplier) : 1;
    }
    return capacity;
}

bool EntityAttraction::CanUpgrade() const { return upgradesData && upgradesData->NextUpgrade(); }

void EntityAttraction::Upgrade(Callback<>) {
    if (!CanUpgrade()) return;
    const ItemList& price = upgradesData->NextUpgrade()->Items;
    // A free upgrade needs no dialog and is taken at once.
    if (price.empty()) return TakeNextUpgrade();
    GUIController::ShowDialog(Language::Get("upgrade"),
                              {GUIController::AddItemsListBuy("", Item::Clones(price)),
                               GUIController::AddButtonConfirm({this, [this] { TakeNextUpgrade(); }})});
}

void EntityAttraction::TakeNextUpgrade() {
    using Result = ComponentUpgradesData::CanTakeUpgradeResult;
    const ComponentUpgradesData::UpgradePack* next = upgradesData->NextUpgrade();
    // The first attempt passes false, and anything but NeedItems ends the matter here. Otherwise
    // the items are paid first, and the callback takes the same upgrade with true.
    if (upgradesData->TakeUpgrade(next, false) != Result::NeedItems) return;
    auto take = [this, next] { upgradesData->TakeUpgrade(next, true); };
    Payment::Pay(next->Items, {this, take}, {}, ViewGameObject());
}

// Places

Vector3 EntityAttraction::GetTargetPosition() const { return map->PreEntrancePosition(); }

// Picks a point on the edge of a rectangle around the building, each side reaching a full map size
// from the centre. With a size of 4 by 6, isBeside gives x as -4 or 4 and z between -3 and 3.
Vector3 EntityAttraction::GetTargetNearPosition() const {
    Vector3 size = map->MapSize();
    auto side = [](float length) { return Random::Range(0, 2) ? length : -length; };
    auto along = [](float length) { return Random::Range(-0.5f, 0.5f) * length; };
    bool isBeside = Random::Range(0, 2);
    float x = isBeside ? side(size.x) : along(size.x), z = isBeside ? along(size.z) : side(size.z);
    return ViewObjectWorldPosition() + Vector3(x, 0, z);
}

// What goes on inside

// A friend's guests have booked at his own centre.
static bool AnyBooked(const EntityAttraction& attraction, bool withJob) {
    const auto* centre = attraction.Controller()->GetEntity<EntityTouristController>();
    return centre && std::ranges::any_of(centre->GetAttached(attraction), [&](const auto& booking) {
               return booking.Tourist && booking.Tourist->Job() && booking.Tourist->Job()->GotJob() == withJob;
           });
}

// With several places both can hold at once, one guest inside and another on his way, so neither
// is the opposite of the other.
bool EntityAttraction::IsWorking() const { return AnyBooked(*this, true); }
bool EntityAttraction::IsWaiting() const { return AnyBooked(*this, false); }

void EntityAttraction::OnViewEnable() {
    Base::OnViewEnable();
    // These events are static and fire for any tourist, so the handlers look up the bookings
    // afresh. A tourist frees his place before he fires OnGlobalTimerComplete, and is no longer
    // counted by then.
    heard.To<&EntityAttraction::CheckStatus>(EntityTourist::OnGlobalTimerStarted);
    heard.To<&EntityAttraction::CheckStatus>(EntityTourist::OnGlobalTimerComplete);
    // CheckStatus uses jobView, so it has to be found first.
    jobView = GetViewComponentInChildren<ViewEnableOnJob>();
    CheckStatus();
    heard.To<&EntityAttraction::RefreshBubble>(EntityTouristController::OnSpotBooked);
    heard.To<&EntityAttraction::RefreshBubble>(EntityTouristController::OnSpotFreed);
}

void EntityAttraction::OnViewDisable() {
    heard.Stop();
    jobView = nullptr;
    Base::OnViewDisable();
}

void EntityAttraction::CheckStatus() {
    bool isWorking = IsWorking();
    if (anim) anim->SetBool(IsEnabledHash, isWorking);
    if (jobView) jobView->SetEnabled(isWorking);
    RefreshBubble();
}

// A bubble that is leaving doesn't count, so a new one can come while the old one goes.
static bool HasBubble(const BubbleGroup& group) {
    return group.GetBubble<Bubble>([](const Bubble& bubble) { return !bubble.IsLeaving(); });
}

// An anchor that is hidden would come back with the next window that closes, so while it works there is no group.
void EntityAttraction::RefreshBubble() {
    BubbleNode* anchor = GetBubbleNode();
    if (!anchor) return;
    // Waiting wins over working: with one guest inside and one still unpaid, the order bubble
    // shows. With guests inside and nobody waiting, neither bubble does.
    bool isWaiting = IsWaiting(), isIdle = !isWaiting && !IsWorking();
    // A visitor can't serve them.
    bool isToBeServed = isWaiting && Player::IsCurrent(GetPlayer());
    if (!isIdle) anchor->GroupRemove(IdleGroup);
    if (!isToBeServed) anchor->GroupRemove(TaskGroup);
    if (isToBeServed) {
        BubbleGroup* group = anchor->GroupAdd(TaskGroup, 0, false);
        if (!HasBubble(*group)) ExBubbleButton::AddOnClick(group->AddPrefab(BubbleType::QuestNote), {});
    } else if (isIdle) {
        BubbleGroup* group = anchor->GroupAdd(IdleGroup, 0, false);
        if (!HasBubble(*group)) group->AddPrefab(BubbleType::Zzz);
    }
}

// Older farms kept only how many upgrades were taken.
void EntityAttraction::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    if (!upgradesData || !json.GetObject("c")) return;
    // The saved level is cut to the upgrades that exist now: a level of 5 with 3 upgrades becomes
    // 3, and the loop takes indexes 2, 1 and 0.
    int level = std::min(UpgradeableValue::SavedLevel(json.GetObject("c")), upgradesData->UpgradeCount());
    while (level-- > 0) upgradesData->TakeUpgrade(upgradesData->GetUpgrade(level), true);
}
