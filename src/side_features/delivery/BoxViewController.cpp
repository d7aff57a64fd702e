/*
 * Shows one wanted item and one reward, and passes taps on to a callback. Init stores the item and
 * the callback, draws the reward and goes to HasCargo; Set translates a state into the animator's
 * truth values and has RefreshItem redraw the icon and the count. Later changes to the player's
 * stock of that item redraw them too, and events in the animation switch the visibility.
 */
#include "side_features/delivery/BoxViewController.h"

#include "engine/anim/Animator.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "state/items/PlayerItems.h"
#include "ui/fonts/FontColorSettings.h"
#include "ui_widgets/switches/AnimatorEventReciever.h"

FIELDS(BoxViewController, anim, tagIsLoaded, hasReward, isVisible, eventReciever, icon, count, pattern,
       useFontColorSettings, rewardIcon, rewardCount)

void BoxViewController::OnWake() {
    if (!eventReciever) return;
    eventReciever->onEvent.Add<&BoxViewController::OnAnimationEvent>(this);
    PlayerItems::ItemsUpdatedEventGlobal.Add<&BoxViewController::OnItemsUpdate>(this);
}

void BoxViewController::OnAnimationEvent(const std::string& name) {
    if (name == "Show" || name == "Hide") SetVisible(name == "Show");
}

void BoxViewController::OnItemsUpdate(Player& player, int id, double) {
    // The event is global, so changes of other items and of other players are sorted out here;
    // without a wanted item nothing is redrawn.
    if (requestedItem && id == requestedItem.Id() && Player::IsCurrent(&player)) RefreshItem();
}

void BoxViewController::Init(const std::vector<QuestTask>& items, const std::vector<QuestReward>& rewards,
                             Callback<> action) {
    // Searched from the back, and empty entries are passed over: of A, B and an empty one, B is
    // found.
    auto item = std::ranges::find_if(items | std::views::reverse, [](const Item& each) { return bool(each); });
    auto reward = std::ranges::find_if(
        rewards, [](const QuestReward& each) { return each && each->Visibility != QuestRewardVisibility::Hidden; });
    // A search that finds nothing yields an empty Item, so an earlier order's count doesn't stay
    // on the box.
    Init(item == items.rend() ? Item() : Item(*item), reward == rewards.end() ? Item() : Item(*reward),
         std::move(action));
}

void BoxViewController::Init(const Item& item, const Item& reward, Callback<> action) {
    requestedItem = item;
    onTap = std::move(action);
    if (rewardIcon) rewardIcon->SetSprite(reward.Icon());
    if (rewardCount) rewardCount->SetText(reward ? ToText(reward.Count()) : "");
    Set(State::HasCargo);
    // Its animation is told of the new order, also when the next state follows in the same frame.
    if (anim && anim->IsInitialized()) anim->Update(0);
}

void BoxViewController::Set(State value) {
    if (!anim || !anim->IsInitialized()) return;
    // Empty gives false and false, HasCargo true and false, HasReward true and true.
    anim->SetBool(tagIsLoaded, value != State::Empty);
    anim->SetBool(hasReward, value == State::HasReward);
    RefreshItem();
}

void BoxViewController::Set(State value, bool visible) {
    Set(value);
    SetVisible(visible);
}

void BoxViewController::SetVisible(bool visible) {
    if (anim) anim->SetBool(isVisible, visible);
}

void BoxViewController::RefreshItem() {
    const double held = requestedItem ? PlayerItems::Current()->ItemCount(requestedItem.Id()) : 0;
    if (icon) icon->SetSprite(requestedItem.Icon());
    if (!count) return;
    // With the pattern "{0}/{1}", 3 held of 5 wanted reads 3/5; the default shows the 5 alone.
    count->SetText(requestedItem ? Format(pattern, held, requestedItem.Count()) : "");
    // The test for more than 0 keeps the good colour off a box that wants nothing, where 0 held
    // would otherwise be enough.
    if (useFontColorSettings)
        count->SetColor(held > 0 && held >= requestedItem.Count() ? FontColorSettings::GoodColor()
                                                                  : FontColorSettings::BadColor());
}

void BoxViewController::OnTap() {
    if (Player::IsAtHome()) onTap();
}
