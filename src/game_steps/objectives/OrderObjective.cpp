/*
 * Counts the current player's completed orders of the accepted kinds, and reports whether one of
 * those at hand could be filled now. A completed order advances the count; new, rejected and
 * completed ones have the cached list of matching orders rebuilt a frame later, while book and
 * item updates only test the list again. Apart from this, it finds a place that gives such orders
 * and leads the player there.
 */
#include "game_steps/objectives/OrderObjective.h"

#include "camera/ExShow.h"
#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "quests/ITaskUser.h"
#include "quests/orders/Tasks.h"
#include "state/entities/PlayerEntities.h"
#include "tourists/tourists/EntityTourist.h"

FIELDS(OrderObjective, Count)

// Counting

void OrderObjective::StartListening() {
    heard.To<&OrderObjective::OnOrderComplete>(Tasks::OnGlobalQuestComplete);
    heard.To<&OrderObjective::OnOrderChange>(Tasks::OnGlobalQuestNew);
    heard.To<&OrderObjective::OnOrderChange>(Tasks::OnGlobalQuestReject);
    heard.To<&OrderObjective::OnBookUpdate>(Tasks::OnGlobalUpdate);
    heard.To<&OrderObjective::OnItemChanged>(PlayerItems::OnGlobalItemsUpdate);
    // Orders given out before the listening began raise no event here, so they are gathered once
    // by hand.
    LookAnew();
}

void OrderObjective::OnOrderComplete(Tasks& book, const SharedOrder& order) {
    // The event is global, so the books of other players have to be filtered out.
    if (&book != Tasks::Current() || !Accepts(order->Owner())) return;
    if (!Advance()) LookAnewNextFrame();
}

void OrderObjective::OnOrderChange(Tasks& book, const SharedOrder& order) {
    if (&book == Tasks::Current() && Accepts(order->Owner())) LookAnewNextFrame();
}

// Whether he could fill one

// The book tells of an order before its source holds it, or has let it go.
void OrderObjective::LookAnewNextFrame() {
    // An unset list marks it as out of date, and keeps updates that arrive before the next frame
    // from testing old orders.
    targetQuests.reset();
    Delay::Call({this, [this] { LookAnew(); }});
}

void OrderObjective::LookAnew() {
    // The delayed call may arrive after the objective was completed.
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
    // Readiness is tested again only for an item that a listed order asks for, as others can't
    // change the answer.
    if (targetQuests && std::ranges::any_of(*targetQuests, asksForIt)) RefreshReady();
}

// The list must be set: callers have either just filled it or checked for it.
void OrderObjective::RefreshReady() {
    SetIsProgressReady(std::ranges::any_of(
        *targetQuests, [](const SharedOrder& order) { return !order->IsComplete() && order->Ready(); }));
}

// Where to go

EntityBase* OrderObjective::FindSource() const {
    const PlayerEntities* farm = PlayerEntities::Current();
    for (EntityBase* entity : farm ? farm->GetEntities() : FoundEntities<EntityBase>()) {
        auto* source = dynamic_cast<ITaskUser*>(entity);
        if (!source) continue;
        // A tourist's order is the attraction's. He is served there, and isn't seen.
        const auto* tourist = dynamic_cast<const EntityTourist*>(entity);
        EntityBase* place = tourist ? tourist->CurrentTarget() : entity;
        // A tourist with a quest is judged by that quest's owner, all others by the kind of order
        // they generate.
        const TaskData* kind = tourist && tourist->Quest() ? tourist->Quest()->Owner() : source->GetTaskGenerator();
        // A tourist without an attraction gives no place and is passed over, as is a place without
        // a view to show.
        if (place && place->ViewObject() && Accepts(kind)) return place;
    }
    return nullptr;
}

void OrderObjective::Show() {
    if (EntityBase* source = FindSource()) ExShow::ShowObject(OwnerActions(), source);
}
