/*
 * Collects entities that couldn't be served during a drag, and charges for them in one payment.
 * Add lists them, Pay or PayTools turns the list into shares of entity, price and serving
 * function, and PayShares charges the sum, then serves or refunds share by share. Paying leaves
 * the list as it is; Clear empties it and hides the bubbles.
 */
#include "windows/recipes/FeedStartQueue.h"

#include "camera/bubbles/BubbleIcon.h"
#include "camera/bubbles/BubbleNode.h"
#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueData.h"
#include "state/entities/EntityBase.h"
#include "state/items/PlayerItems.h"

namespace {

constexpr const char* StartGroup = "start";

struct PaidShare {
    Ref<EntityBase> entity;
    ItemList price;
    FeedStartQueue::Serve serve;
};

void PayShares(const std::vector<PaidShare>& shares, Object& owner, FeedStartQueue::AfterRefusal afterRefusal) {
    if (shares.empty()) return;
    ItemList price;
    for (const PaidShare& share : shares) PlayerItems::AddItemsToListWithoutDuplicates(share.price, price);

    // Holds copies of the shares, since the payment may end after this function has returned. If
    // the second of three refuses, its price comes back; then Stop refunds the third unserved,
    // while GoOn still serves it.
    auto serveOrRefund = [shares, afterRefusal] {
        bool stopped = false;
        for (const PaidShare& share : shares) {
            if (!stopped && share.entity && share.serve(*share.entity)) continue;
            PlayerItems::Current()->AddItems(share.price, nullptr, ProcessMethod::NoCheck);
            stopped = afterRefusal == FeedStartQueue::AfterRefusal::Stop;
        }
    };
    Payment::Pay(price, {&owner, serveOrRefund}, {}, shares.front().entity->ViewGameObject());
}

}

// Doesn't look for duplicates: an entity added twice is charged twice, so ask Holds first.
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
    std::vector<PaidShare> shares;
    for (EntityBase* entity : waiting) {
        const auto* queue = entity ? entity->GetData<ComponentJobQueueData>() : nullptr;
        // Looked up in each producer's own queue; one without that recipe adds nothing to the
        // price.
        const Ref<const ItemCraftData> recipe = queue ? queue->GetRecipe(recipeId) : nullptr;
        auto start = [recipe, addJob](EntityBase& producer) { return recipe && addJob(*recipe, producer); };
        if (recipe) shares.push_back({entity, Item::Clones(recipe->Components), start});
    }
    PayShares(shares, owner, AfterRefusal::GoOn);
}

void FeedStartQueue::PayTools(const ToolOf& toolOf, Object& owner, Serve serve, AfterRefusal afterRefusal) const {
    std::vector<PaidShare> shares;
    for (EntityBase* entity : waiting)
        if (const ItemData* tool = entity ? toolOf(*entity) : nullptr)
            shares.push_back({entity, {Item(tool, 1)}, serve});
    PayShares(shares, owner, afterRefusal);
}
