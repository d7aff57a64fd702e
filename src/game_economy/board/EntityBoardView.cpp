/*
 * Keeps the look of an order board in step with its EntityBoard: the order pictures, the idle
 * animation and the driver. Init subscribes to the board's events, and these drive what follows. A
 * delivered order sends the driver away; he is back after the pay has been collected, or on the
 * vehicle's return if no pay waits. Gains are held back between the events before and after the
 * payment, so that they appear during the giving animation.
 */
#include "game_economy/board/EntityBoardView.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "game_economy/board/EntityBoard.h"
#include "game_economy/vehicles/DeliveryWagon.h"
#include "state/entities/ComponentAnimatorData.h"
#include "state/entities/EntityView.h"

FIELDS(EntityBoardView, animator)

void EntityBoardView::Init(EntityBase* entity, EntityData&) {
    owner = dynamic_cast<EntityBoard*>(entity);
    if (!owner) return;
    PlayerItems::Current()->ItemsUpdatedEvent.Add<&EntityBoardView::Refresh>(this);
    owner->OnRepaired.Add<&EntityBoardView::OnOpened>(this);
    owner->OnGenerateTasks.Add<&EntityBoardView::Refresh>(this);
    owner->OnQuestComplete.Add<&EntityBoardView::OnQuestComplete>(this);
    owner->OnQuestRejected.Add<&EntityBoardView::Refresh>(this);
    owner->OnAvailable.Add<&EntityBoardView::OnReturnEvent>(this);
    owner->OnBeforeCollectReward.Add<&EntityBoardView::DoBeforeCollect>(this);
    owner->OnCollectReward.Add<&EntityBoardView::OnCollected>(this);
    owner->OnAdsWatched.Add<&EntityBoardView::PlayAdsEffect>(this);
    Refresh();
    ChangeStayAnimation();

    // FollowDriver must come first, since it finds the driver whom the next line may send away:
    // while pay waits, he stays out of sight.
    FollowDriver(*owner);
    if (owner->GotRewards()) RemoveDriverView();
}

void EntityBoardView::Refresh() {
    if (owner) ShowOrders(owner->Tasks, 0);
}

void EntityBoardView::FadeTo(std::string_view state) {
    constexpr float seconds = 0.2f;
    if (animator) animator->CrossFadeInFixedTime(state, seconds);
}

void EntityBoardView::ChangeStayAnimation() { FadeTo(owner->GotRewards() ? "stay_produkt" : "stay"); }

// Waiting pay isn't asked about here; the flag set by RemoveDriverView covers that.
bool EntityBoardView::MayDriverStay() const { return owner && owner->IsRepaired() && owner->IsAvailable(); }

// What the board tells

// A locked board has no driver, and nothing else would bring him before the first pay.
void EntityBoardView::OnOpened() {
    Refresh();
    CreateDriver();
}

bool EntityBoardView::IsPaidFromWagon() const { return dynamic_cast<DeliveryWagon*>(owner->Vehicle.Get()); }

void EntityBoardView::DoBeforeCollect() {
    if (!IsPaidFromWagon()) PlayerItems::EffectDelayBegin();
}

// Before a refusal the player may have been asked for a while, in which other things changed.
void EntityBoardView::OnCollected(bool success) {
    PlayerItems::EffectStack gains;
    if (!IsPaidFromWagon()) gains = PlayerItems::EffectDelayEnd();
    // After a refusal the held effects belong to other changes, so they run at once instead of
    // being lost.
    if (success) StartRoutine(Collect(std::move(gains)));
    else PlayerItems::EffectDelayExecute(std::move(gains));
}

Routine EntityBoardView::Collect(PlayerItems::EffectStack gains) {
    constexpr float untilGains = 0.3f, untilDriver = 1.5f;
    FadeTo("stay_give");
    // By reference, since a copy would leave the stack as it was. The driver follows after 0.3 +
    // 1.5 = 1.8 seconds in all.
    for (auto& gain : gains) gain.Object = &GetObject();
    co_await Seconds(untilGains);
    PlayerItems::EffectDelayExecute(std::move(gains));
    co_await Seconds(untilDriver);
    CreateDriver();
}

void EntityBoardView::OnQuestComplete() {
    Refresh();
    // The vehicle hasn't left yet, so MayDriverStay may still agree; the flag set in here keeps
    // him away.
    RemoveDriverView();
}

// Where pay comes at once, the driver could not return with it: the vehicle was away.
void EntityBoardView::OnReturnEvent() {
    ChangeStayAnimation();
    Refresh();
    // While pay waits, Collect brings him later. If he is already in view, a second greeting is
    // spared.
    if (!owner->GotRewards() && !(Driver() && Driver()->ViewObject())) CreateDriver();
}

void EntityBoardView::PlayAdsEffect(const Callback<>& action) {
    constexpr float sceneSeconds = 2.5f;
    ComponentAnimatorData* animations = PresentDriver();
    // With nobody to play the scene the action still has to run, so it runs now.
    if (!animations) return action();
    animations->SwitchToState("Cinematic5");
    // Captured by value, because the reference may be gone 2.5 seconds later.
    CallTimeout([action] { action(); }, sceneSeconds);
}
