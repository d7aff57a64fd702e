#include "game_steps/objectives/OrderObjective.h"

#include "core/time/Delay.h"
#include "economy/production/ComponentJobQueue.h"
#include "engine/object/Fields.h"
#include "game_steps/objectives/ObjectiveParts.h"
#include "quests/ITaskUser.h"
#include "quests/orders/QuestHelper.h"
#include "quests/orders/Tasks.h"
#include "state/entities/PlayerEntities.h"
#include "tourists/tourists/EntityTourist.h"
#include "ui_widgets/hints/ExItems.h"
#include "ui_widgets/messages/SoaringText.h"

FIELDS(OrderObjective, Count)

// Counting

void OrderObjective::StartListening() {
    heard.To<&OrderObjective::OnOrderComplete>(Tasks::OnGlobalQuestComplete);
    heard.To<&OrderObjective::OnOrderChange>(Tasks::OnGlobalQuestNew);
    heard.To<&OrderObjective::OnOrderChange>(Tasks::OnGlobalQuestReject);
    heard.To<&OrderObjective::OnBookUpdate>(Tasks::OnGlobalUpdate);
    heard.To<&OrderObjective::OnItemChanged>(PlayerItems::OnGlobalItemsUpdate);
    LookAnew();
}

void OrderObjective::OnOrderComplete(Tasks& book, const SharedOrder& order) {
    if (&book != Tasks::Current() || !Accepts(order->Owner())) return;
    if (!Advance()) LookAnewNextFrame();
}

void OrderObjective::OnOrderChange(Tasks& book, const SharedOrder& order) {
    if (&book == Tasks::Current() && Accepts(order->Owner())) LookAnewNextFrame();
}

// Whether he could fill one

// The book tells of an order before its source holds it, or has let it go.
void OrderObjective::LookAnewNextFrame() {
    targetQuests.reset();
    Delay::Call({this, [this] { LookAnew(); }});
}

void OrderObjective::LookAnew() {
    if (IsComplete()) return;
    targetQuests.emplace();
    if (const PlayerEntities* farm = PlayerEntities::Current())
        for (EntityBase* entity : farm->GetEntities())
            if (auto* source = dynamic_cast<ITaskUser*>(entity))
                for (const SharedOrder& order : source->GetTasks())
                    if (order && Accepts(order->Owner())) targetQuests->push_back(order);
    RefreshReady();
}

// One may have been paid, whose reward comes later.
void OrderObjective::OnBookUpdate() {
    if (targetQuests) RefreshReady();
}

void OrderObjective::OnItemChanged(int itemId, double, SceneObject*) {
    auto asksForIt = [itemId](const SharedOrder& order) { return std::ranges::count(order->Tasks, itemId, &Item::Id); };
    if (targetQuests && std::ranges::any_of(*targetQuests, asksForIt)) RefreshReady();
}

void OrderObjective::RefreshReady() {
    SetIsProgressReady(std::ranges::any_of(
        *targetQuests, [](const SharedOrder& order) { return !order->IsComplete() && order->Ready(); }));
}

// Where to go

EntityBase* OrderObjective::FindSource() const {
    const PlayerEntities* farm = PlayerEntities::Current();
    EntityBase* best = nullptr;
    int bestRank = -1;
    for (EntityBase* entity : farm ? farm->GetEntities() : FoundEntities<EntityBase>()) {
        auto* source = dynamic_cast<ITaskUser*>(entity);
        if (!source) continue;
        bool hasOrder = false, isReady = false;
        for (const SharedOrder& order : source->GetTasks()) {
            if (!order || order->IsComplete() || !Accepts(order->Owner())) continue;
            hasOrder = true;
            isReady = isReady || order->Ready();
        }
        // A tourist's orders are of the attraction's kind, and he has none himself.
        if (!hasOrder && !Accepts(source->GetTaskGenerator())) continue;
        const int rank = (entity->ViewObject() ? 4 : 0) + (isReady ? 2 : 0) + (hasOrder ? 1 : 0);
        if (rank > bestRank) best = entity, bestRank = rank;
    }
    return best;
}

// What the order that lacks the least asks for, best one that the farm can fill.
ItemList OrderObjective::NearestGoods() {
    if (!targetQuests) LookAnew();
    auto isWithinReach = [](const Item& item) {
        return item.Data() && ComponentJobQueue::Instance().IsWithinReach(*item.Data());
    };
    ItemList nearest;
    std::pair least(true, std::numeric_limits<double>::max());
    for (const SharedOrder& order : targetQuests ? *targetQuests : std::vector<SharedOrder>()) {
        const ItemList goods = QuestHelper::ToItems(order->Tasks);
        const ItemList lacking = PlayerItems::Current()->NotEnought(goods);
        if (order->IsComplete()) continue;
        double worth = 0;
        for (const Item& item : lacking) worth += item.Count() * (item.Data() ? item.Data()->BasicPrice : 0);
        const std::pair lack(!std::ranges::all_of(lacking, isWithinReach), worth);
        if (lack < least) least = lack, nearest = goods;
    }
    return nearest;
}

// Who comes on foot isn't there yet while a load begins the quests.
bool OrderObjective::CanBeDoneNow() {
    const EntityBase* source = FindSource();
    return !source || ComponentJobQueue::IsInUse(*source);
}

void OrderObjective::Show() {
    EntityBase* source = FindSource();
    // He is served where he has gone, and isn't seen there.
    if (auto* tourist = dynamic_cast<EntityTourist*>(source)) source = tourist->CurrentTarget();
    if (!source || !source->ViewObject()) return SoaringText::ShowTag("QuestNobodyThere");
    // Whoever can serve nobody yet is led to what they ask for: their bubbles tell the rest.
    if (IsProgressReady() || !ExItems::ShowFirstStepTo(NearestGoods())) ExShow::ShowObject(OwnerActions(), source);
}
