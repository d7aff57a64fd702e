/*
 * Pulses a set of tweens while the watched items include the wanted one. Enabling and profile
 * loads lead to Watch, which subscribes to item updates and feeds itself one; an update that turns
 * ownership on calls Init, which starts Run. Losing the item only clears isRun, so Run finishes
 * its pulse and waits before the next.
 */
#include "presentation/behaviours/ItemTweenerController.h"

#include "core/time/Clocks.h"
#include "engine/object/Fields.h"
#include "presentation/tweens/UITweener.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"

FIELDS(ItemTweenerController, itemID, _tweeners, timeAnimation, timeOffset, timeOffsetBack, loop, Period)

void ItemTweenerController::OnEnable() {
    startTime = Clocks::DateTimeNow();
    isRun = false;
    heard.To<&Self::OnProfileLoaded>(Player::OnAfterLoaded);
    Watch();
}

void ItemTweenerController::OnDisable() {
    StopAllRoutines();
    // Or half a pulse would stay for good, if the item is gone by the next time.
    if (isHolding) ResetTweens();
    heard.Stop();
}

void ItemTweenerController::Watch() {
    watched = PlayerItems::Current();
    if (!watched) return;
    heard.To<&Self::OnItemUpdate>(watched->ItemsUpdatedEvent);
    // Its own id passes the check in OnItemUpdate, so the present state counts without waiting for
    // a change.
    OnItemUpdate(ItemId(), 0);
}

// A load changes the items without a word, and the interface is enabled before the first.
void ItemTweenerController::OnProfileLoaded(Player& player, bool) {
    if (Player::IsCurrent(&player)) Watch();
}

void ItemTweenerController::OnItemUpdate(int id, double) {
    if (id != ItemId()) return;
    const bool owns = OwnsItem();
    // The new state is stored either way, but Init runs only on the step from not owning to
    // owning.
    if (!std::exchange(isRun, owns) && owns) Init();
}

void ItemTweenerController::Init() {
    StopPulses();
    ResetTweens();
    if (OwnsItem()) StartPulses();
}

Routine ItemTweenerController::Run() {
    co_await NextFrame();
    co_await Seconds(timeOffset);
    do {
        while (!isRun) co_await NextFrame();
        PlayTweens(true, timeAnimation);
        co_await Seconds(timeOffsetBack);
        PlayTweens(false, timeAnimation);
        co_await Seconds(SecondsToNextPulse());
    } while (loop);
}

double ItemTweenerController::SecondsToNextPulse() const {
    // With a Period of 6 and a timeOffset of 1, a call 3.5 seconds after startTime gives 6 - 2.5 =
    // 3.5, so the next pulse is due at 7. A late frame thus doesn't shift later pulses.
    return Period > 0 ? Period - std::fmod(Clocks::DateTimeNow() - startTime - timeOffset, double(Period)) : 0;
}

void ItemTweenerController::StartPulses() {
    if (!pulses) StartRoutine(pulses, Run());
}

void ItemTweenerController::ResetTweens() { PlayTweens(false, 0); }

void ItemTweenerController::PlayTweens(bool forward, float seconds) {
    isHolding = forward;
    for (UITweener* tween : _tweeners) {
        if (!tween) continue;
        tween->duration = seconds;
        tween->Play(forward);
    }
}

int ItemTweenerController::ItemId() const { return itemID ? itemID->id : Item::NoKind; }

bool ItemTweenerController::OwnsItem() const { return watched && watched->ItemCount(ItemId()) > 0; }
