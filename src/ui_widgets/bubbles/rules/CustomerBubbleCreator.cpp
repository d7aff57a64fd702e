#include "ui_widgets/bubbles/rules/CustomerBubbleCreator.h"

#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "engine/draw/Sprite.h"
#include "entities/characters/EntityNPC.h"
#include "state/items/ItemData.h"
#include "state/player/Player.h"
#include "tourists/tourists/EntityTourist.h"

static constexpr float CustomerBubbleSeconds = 3;

// A tourist has his order inside an attraction, which shows it.
static bool IsTourist(const EntityNPC& customer) { return dynamic_cast<const EntityTourist*>(&customer); }

void CustomerBubbleCreator::Init() {
    EntityNPC::OnQuestRemind.AddOnce<&ShowBubble>();
    EntityNPC::OnGlobalQuestComplete.AddOnce<&OnSell>();
}

void CustomerBubbleCreator::ShowBubble(EntityNPC& customer, const SharedOrder& order) {
    if (IsTourist(customer) || !customer.IsWaitingForQuest() || !Player::IsCurrent(customer.GetPlayer())) return;
    BubbleNode* anchor = customer.GetBubbleNode();
    if (!anchor) return;
    anchor->GroupRemove(GroupKey);
    BubbleGroup* group = MakeBubble(order, anchor, GroupKey);
    if (customer.CurrentEntityState() != EntityState::ATTACK) anchor->GroupRemove(group, CustomerBubbleSeconds);
}

BubbleGroup* CustomerBubbleCreator::MakeBubble(const SharedOrder& order, BubbleNode* anchor, const BubbleKey& key) {
    const ItemData* wanted = order && !order->Tasks.empty() ? order->Tasks.front().Data() : nullptr;
    if (!wanted || !anchor) return nullptr;
    BubbleGroup* group = anchor->GroupAdd(key);
    ExBubbleIcon::Icon(group, wanted->icon);
    return group;
}

void CustomerBubbleCreator::OnSell(EntityNPC& customer, const SharedOrder&, bool fulfilled) {
    BubbleNode* anchor = IsTourist(customer) ? nullptr : customer.GetBubbleNode();
    if (!anchor) return;
    anchor->GroupRemove(GroupKey);
    if (!fulfilled) return;
    BubbleGroup* group = anchor->GroupAdd(GroupKey, /*priority*/ 1);
    group->AddPrefab(BubbleType::Smile);
    group->RemoveGroup(CustomerBubbleSeconds);
}
