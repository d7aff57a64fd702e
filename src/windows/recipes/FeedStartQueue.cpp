#include "windows/recipes/FeedStartQueue.h"

#include "camera/bubbles/BubbleIcon.h"
#include "camera/bubbles/BubbleNode.h"
#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueData.h"
#include "state/entities/EntityBase.h"
#include "state/items/PlayerItems.h"

namespace {

constexpr const char* StartGroup = "start";

struct PaidRecipe {
    Ref<EntityBase> entity;
    Ref<const ItemCraftData> recipe;
    ItemList components;
};

}

void FeedStartQueue::Add(EntityBase& entity, BubbleIcon* bubble, Sprite* icon) {
    waiting.push_back(&entity);
    BubbleNode* anchor = bubble ? entity.GetBubbleNode() : nullptr;
    if (!anchor) return;
    anchor->GetObject().SetActive(true);
    Bubbles::ShowCustom(anchor, StartGroup, {Bubbles::BPrefab(bubble)->Init(icon)});
}

void FeedStartQueue::Clear() {
    for (EntityBase* entity : std::exchange(waiting, {}))
        if (BubbleNode* anchor = entity ? entity->GetBubbleNode() : nullptr) Bubbles::Hide(anchor, StartGroup);
}

void FeedStartQueue::Pay(int recipeId, Object& owner, AddJob addJob) const {
    std::vector<PaidRecipe> orders;
    ItemList price;
    for (EntityBase* entity : waiting) {
        const auto* queue = entity ? entity->GetData<ComponentJobQueueData>() : nullptr;
        const ItemCraftData* recipe = queue ? queue->GetRecipe(recipeId) : nullptr;
        if (!recipe) continue;
        orders.push_back({entity, recipe, Item::Clones(recipe->Components)});
        PlayerItems::AddItemsToListWithoutDuplicates(recipe->Components, price);
    }
    if (orders.empty()) return;

    auto startOrRefund = [orders, addJob] {
        for (const PaidRecipe& order : orders)
            if (!order.entity || !order.recipe || !addJob(*order.recipe, *order.entity))
                PlayerItems::Current()->AddItems(order.components, nullptr, ProcessMethod::NoCheck);
    };
    Payment::Pay(price, {&owner, startOrRefund}, {}, orders.front().entity->ViewGameObject());
}
