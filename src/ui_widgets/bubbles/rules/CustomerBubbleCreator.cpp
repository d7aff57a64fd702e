/*
 * Turns two character events into bubbles: a reminder shows the wanted item's icon, and the end of
 * an order takes that away and may put a smile there. Both handlers use the one group under
 * GroupKey at the character's bubble node, so the smile takes the place of the request. Tourists
 * are passed over in both.
 */
#include "ui_widgets/bubbles/rules/CustomerBubbleCreator.h"

#include "camera/bubbles/BubbleIcon.h"
#include "camera/bubbles/BubbleNode.h"
#include "engine/scene/Pool.h"
#include "entities/characters/EntityNPC.h"
#include "state/items/ItemData.h"
#include "state/player/Player.h"
#include "tourists/tourists/EntityTourist.h"

static constexpr float CustomerBubbleSeconds = 3;

// A tourist has his order inside an attraction, which shows it.
static bool IsTourist(const EntityNPC& customer) { return dynamic_cast<const EntityTourist*>(&customer); }

// Null for a missing order and for one without tasks; ShowBubble and MakeBubble both rely on this
// test before they use the icon.
static const ItemData* WantedBy(const SharedOrder& order) {
    return order && !order->Tasks.empty() ? order->Tasks.front().Data() : nullptr;
}

// False for a null group or item as well, which makes ShowBubble build the bubble anew.
static bool Shows(const BubbleGroup* group, const ItemData* wanted) {
    auto* bubble = group && wanted ? group->GetBubble<BubbleIcon>() : nullptr;
    return bubble && !bubble->IsHiding() && bubble->GetSprite() == wanted->icon;
}

// Somebody reminds of something all the time, so these bubbles are used again.
static BubbleIcon* SpawnIcon(BubbleGroup& group) {
    auto* original = Bubbles::GetPrefab<BubbleIcon>(BubbleType::Icon);
    SceneObject* spawned =
        original ? Pool::Get("bubbles").Spawn(original->GetObject(), {}, {}, &group.GetObject()).Get() : nullptr;
    return spawned ? group.AddExisting(spawned->GetComponent<BubbleIcon>()) : nullptr;
}

void CustomerBubbleCreator::Init() {
    EntityNPC::OnQuestRemind.AddOnce<&ShowBubble>();
    EntityNPC::OnGlobalQuestComplete.AddOnce<&OnSell>();
}

void CustomerBubbleCreator::ShowBubble(EntityNPC& customer, const SharedOrder& order) {
    if (IsTourist(customer) || !customer.IsWaitingForQuest() || !Player::IsCurrent(customer.GetPlayer())) return;
    BubbleNode* anchor = customer.GetBubbleNode();
    if (!anchor) return;
    const bool stays = customer.CurrentEntityState() == EntityState::ATTACK;
    // IsRemoved below is only reached when Shows is true, and that needs a group, so a null one is
    // never asked. A group already on its way out can't be kept for good and is built again.
    BubbleGroup* group = anchor->GroupFind(GroupKey);
    // He reminds again when he sets out, a moment after he has arrived: then it only stays longer.
    if (!Shows(group, WantedBy(order)) || (stays && group->IsRemoved())) {
        anchor->GroupRemove(group);
        group = MakeBubble(order, anchor, GroupKey);
    }
    if (!stays) anchor->GroupRemove(group, CustomerBubbleSeconds);
}

BubbleGroup* CustomerBubbleCreator::MakeBubble(const SharedOrder& order, BubbleNode* anchor, const BubbleKey& key) {
    const ItemData* wanted = WantedBy(order);
    if (!wanted || !anchor) return nullptr;
    BubbleGroup* group = anchor->GroupAdd(key);
    // Without a prefab or a spawned object the group is still returned, only empty.
    if (BubbleIcon* bubble = SpawnIcon(*group)) bubble->Init(wanted->icon);
    return group;
}

void CustomerBubbleCreator::OnSell(EntityNPC& customer, const SharedOrder&, bool fulfilled) {
    BubbleNode* anchor = IsTourist(customer) ? nullptr : customer.GetBubbleNode();
    if (!anchor) return;
    // The request goes in either case; an order that ended unfulfilled leaves nothing in its
    // place.
    anchor->GroupRemove(GroupKey);
    if (!fulfilled) return;
    BubbleGroup* group = anchor->GroupAdd(GroupKey, /*priority*/ 1);
    group->AddPrefab(BubbleType::Smile);
    group->RemoveGroup(CustomerBubbleSeconds);
}
