/*
 * Shows the icon of a promoted game from time to time. A timer leads to ShowIcon, which picks a
 * promo and queues ShowAndHide; that shows it for rotationPeriod, hides it and sets the timer
 * again. The first timer starts once the router has a cached picture. myGame and myPromo carry the
 * pick from one step to the next.
 */
#include "services/promotion/BannerRouterButton.h"

#include "camera/GameCamera.h"
#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "presentation/tweens/TweenScale.h"
#include "services/promotion/BannerRouter.h"
#include "services/statistics/Statistics.h"

FIELDS(BannerRouterButton, rotationPeriod, firstShowDelay, delayPeriod, scaler)

static constexpr int leastPauseWithoutIcons = 10;

void BannerRouterButton::OnWake() {
    scaler->GetObject().SetActive(false);
    // The event comes once in a run and may be over before this button wakes, so the flag is asked
    // first.
    if (BannerRouter::Initialized()) OnInitialized();
    else BannerRouter::OnInitialized.Add<&BannerRouterButton::OnInitialized>(this);
}

void BannerRouterButton::OnDestroy() {
    // The queued calls and the routine are run by Delay, so they have to be ended here.
    Delay::RemoveQueue(this);
    showing.Stop();
}

void BannerRouterButton::OnInitialized() {
    Log::Info("initialized");
    BannerRouter::OnInitialized.Remove<&BannerRouterButton::OnInitialized>(this);
    StartTimer(firstShowDelay);
}

void BannerRouterButton::StartTimer(int seconds) {
    Delay::CallInQueueLate({this, [this] { ShowIcon(); }}, this, seconds);
}

void BannerRouterButton::ShowIcon() {
    const BannerRouter::Picked picked = BannerRouter::GetRandomIcon();
    myGame = picked.game;
    myPromo = picked.promo;
    // At least 10 seconds, so that a delayPeriod of 0 doesn't ask an empty cache without pause.
    if (!myPromo) return StartTimer(std::max(delayPeriod, leastPauseWithoutIcons));
    // Not as a routine of its own: that would end whenever a window hides the main display.
    Delay::CallInQueue({this, [this] { showing = Delay::Coroutine(ShowAndHide()); }}, Delay::Priority::Normal);
}

Routine BannerRouterButton::ShowAndHide() {
    while (myPromo && GameCamera::GetRestrictions() != GameCamera::Restrictions::None) co_await Seconds(1);
    if (myPromo) co_await Init(myGame, myPromo);
    // The promo may have gone during the waits. Nothing is shown or counted then, but the timer is
    // set, so the cycle goes on.
    if (!myPromo) co_return HideAndWait();

    scaler->GetObject().SetActive(true);
    scaler->PlayForward();
    scaler->ResetToBeginning();  // of that direction: the last time it went back
    Statistics::SetEvent(StatEvent::ICON_SHOW, myPromo->Name);
    co_await Seconds(rotationPeriod);
    // The object stays active until the tween has run back, or the icon would vanish at once.
    scaler->PlayReverse();
    while (scaler->IsEnabled()) co_await NextFrame();
    HideAndWait();
}

void BannerRouterButton::HideAndWait() {
    StartTimer(delayPeriod);
    scaler->GetObject().SetActive(false);
}
