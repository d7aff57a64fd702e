/*
 * Carries a walking character's order from SetQuest to its end, and ties the character to the
 * walking unit of its view. TryCompleteQuest and TryRejectQuest close the order in the player's
 * book first, then let CompleteQuest drop it, and raise OnQuestComplete last. Meanwhile
 * closingQuest marks the order, so that a call coming back from a listener can't end it twice. The
 * unit is found when the view is made and let go when the view is disabled, so the methods that
 * use it test for it first.
 */
#include "entities/characters/EntityNPC.h"

#include "camera/bubbles/BubbleNode.h"
#include "engine/object/Fields.h"
#include "engine/scene/Pool.h"
#include "quests/orders/Tasks.h"
#include "state/entities/EntityData.h"
#include "town/units/TownUnit.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

FIELDS(EntityNPC)

void EntityNPC::Init() {
    map = GetData<ComponentMapObjectData>();
    if (!map) throw std::runtime_error(Format("The character {0} needs a map component", Name()));
    Base::Init();
    // Done before OnNPCCreate, so that its listeners meet a map component that is already dynamic
    // and can't be dragged.
    map->IsDynamic = true;
    map->SetDraggable(false);
    OnNPCCreate(*this);
    OnQuestComplete.Add<&EntityNPC::ForwardQuestComplete>();
    OnArrived.Add<&EntityNPC::ForwardArrived>();
}

void EntityNPC::OnDestroy(bool isClearing) {
    // While the map is being cleared, the order stays open in the book.
    if (!isClearing) TryRejectQuest();
    OnNPCDestroy(*this);
    // Its view may stay behind, and keeps its colliders for the next user.
    if (MapObject* onMap = map ? map->GetMapObject() : nullptr) onMap->SetClickable(false);
}

// The order

Tasks& EntityNPC::OrderBook() const { return *Tasks::Get(GetPlayer()); }

void EntityNPC::SetQuest(SharedOrder value) {
    // The new order is in place before the event, so a listener that asks for Quest gets it.
    // Setting the same order again raises nothing.
    if (std::exchange(quest, value) != value) OnGlobalQuestChanged(*this, value);
}

std::vector<SharedOrder> EntityNPC::GetTasks() { return quest ? std::vector{quest} : std::vector<SharedOrder>(); }

// With a copy, since a listener may change the order.
void EntityNPC::RemindOfQuest() { OnQuestRemind(*this, SharedOrder(quest)); }

// A listener of the book or of the rewards may come back here, or destroy the character: the order still ends once.
bool EntityNPC::TryCompleteQuest() {
    if (!quest || quest == closingQuest) return false;
    // The local copy keeps the order at hand for the final event, after CompleteQuest has cleared
    // quest.
    SharedOrder order = closingQuest = quest;
    Finally end([&] { closingQuest = nullptr; });
    // If the book refuses, nothing is paid and the character keeps the order, which can be tried
    // again later.
    if (!OrderBook().QuestComplete(order)) return false;
    PayRewards(*order);
    EndQuest(order, OrderEnd::Filled);
    return true;
}

bool EntityNPC::TryRejectQuest() {
    if (!quest || quest == closingQuest) return false;
    SharedOrder order = closingQuest = quest;
    Finally end([&] { closingQuest = nullptr; });
    OrderBook().QuestCancel(order);
    EndQuest(order, OrderEnd::Refused);
    return true;
}

void EntityNPC::CancelQuest() {
    // The two are also equal when both are none, so the book isn't asked without an order, nor a
    // second time while the order is being closed.
    if (quest != closingQuest) OrderBook().QuestCancel(quest);
}

void EntityNPC::PayRewards(const QuestInfo& order) {
    for (const QuestReward& reward : order.Rewards) {
        if (!reward) continue;
        auto display = reward->Visibility == QuestRewardVisibility::Mystery ? DisplayType::Drop : DisplayType::Normal;
        // The book has closed the order by now, so NoCheck takes the reward in even when the
        // storage is full.
        PlayerItems::Current()->AddItem(reward.Id(), reward.Count(), RewardSource(), ProcessMethod::NoCheck, display);
    }
}

// A script that heard of the end may have given it the next order already.
void EntityNPC::EndQuest(const SharedOrder& order, OrderEnd end) {
    // CompleteQuest clears whatever order is held. If A ends while B is already held, it is
    // skipped and B stays.
    if (!quest || quest == order) CompleteQuest(end == OrderEnd::Refused);
    closingQuest = nullptr;
    OnQuestComplete(*this, order, end == OrderEnd::Filled);
}

void EntityNPC::ForwardQuestComplete(EntityNPC& npc, const SharedOrder& order, bool completed) {
    OnGlobalQuestComplete(npc, order, completed);
}

JsonObject EntityNPC::Serialize() {
    JsonObject json = Base::Serialize();
    if (quest) json.Set("qst", quest->Serialize());
    return json;
}

void EntityNPC::Deserialize(const JsonObject& json) {
    // The order goes back into the book before the base reads its part, so whatever that sets off
    // finds the order in place. Without "qst" no change is announced.
    if (JsonObject saved = json.GetObject("qst")) SetQuest(OrderBook().AddQuest(saved));
    Base::Deserialize(json);
}

// Walking

Unit* EntityNPC::GetUnit() const { return unit; }

bool EntityNPC::CanMove() const {
    return CurrentEntityState() != EntityState::STATIC && CurrentEntityState() != EntityState::IDLE;
}

void EntityNPC::StartMoving() {
    // A unit on its way gives no reminder here; OnStop does that once it halts.
    if (unit && !unit->IsMoving() && CanMove() && quest && ViewObject()) RemindOfQuest();
}

void EntityNPC::StopMoving() {
    if (unit) unit->Stop();
}

void EntityNPC::OnStop(Unit&) {
    if (IsWaitingForQuest()) RemindOfQuest();
}

void EntityNPC::ApplyOnStop() {
    if (unit) unit->OnStop.AddOnce<&EntityNPC::OnStop>(this);
}

void EntityNPC::DisapplyOnStop() {
    if (unit) unit->OnStop.Remove<&EntityNPC::OnStop>(this);
}

// The view

SceneObject* EntityNPC::ViewObjectInstantiate(EntityData& kind) {
    SceneObject* object = kind.Prefab() ? Pool::Get(PoolName).Spawn(*kind.Prefab(), Position()).Get() : nullptr;
    if (!object) return nullptr;
    Unit* walker = object->GetComponentBelow<Unit>(true);
    // A prefab without a unit gets a TownUnit, so that each character with a view can walk.
    unit = walker ? walker : &object->AddComponent<TownUnit>();
    return object;
}

void EntityNPC::OnViewDisable() {
    // Has to come first, since it reaches the event through the unit.
    DisapplyOnStop();
    unit = nullptr;
}

static void DropBubblesOf(const SceneObject& view) {
    SceneObject* anchor = view.FindChild(Bubbles::BubbleNodeName);
    auto* node = anchor ? anchor->GetComponent<BubbleNode>() : nullptr;
    if (!node) return;
    node->SetHidden(true);
    // Loops over a copy, because removing a group may change the node's own list.
    for (BubbleGroup* group : std::vector(node->Groups()))
        if (group) group->RemoveGroupForced();
    node->UpdateHidden();
}

void EntityNPC::ViewObjectDestructor(EntityView& leaving) {
    SceneObject& object = leaving.GetObject();
    Pool* pool = Pool::Of(object);
    if (!pool) return Base::ViewObjectDestructor(leaving);
    // The view goes back to the pool for another user, who must not inherit these bubbles.
    DropBubblesOf(object);
    pool->Despawn(&object);
}
