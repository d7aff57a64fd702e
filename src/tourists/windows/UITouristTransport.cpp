/*
 * Shows either the countdown to the next train or, while no job runs in the centre's queue, news
 * of the one arriving. OnOpen takes the current centre, subscribes to its queue and chooses
 * between the two. A progress event switches to the countdown and a finished job closes the
 * window. The centre is held in ctrl only while the window is open, and the handlers that may run
 * without it test it first.
 */
#include "tourists/windows/UITouristTransport.h"

#include "core/language/Language.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "tourists/tourists/EntityTouristController.h"
#include "tourists/windows/UITouristCenter.h"
#include "ui/text/LocalizedText.h"

FIELDS(UITouristTransport, countdown, arriving, timer, speedUpButton, speedUpPriceIcon, speedUpPrice, currentCapacity,
       upgradeButton)

bool UITouristTransport::TryOpen() { return EntityTouristController::Current() && WindowBase::TryOpen(); }

void UITouristTransport::OnOpen() {
    ctrl = EntityTouristController::Current();
    if (!ctrl) return Close();
    // Added on each opening and removed in OnClose, so a tap acts once however often the window is
    // opened.
    speedUpButton->AddListener({this, [this] { SpeedUp(); }});
    upgradeButton->AddListener({this, [this] {
                                    if (ctrl) Upgrade(*ctrl);
                                }});
    heard.To<&Self::CloseAll>(ctrl->OnThisEntityDestroy);
    heard.To<&UITouristTransport::OnUpgraded>(ctrl->SpawnCount.OnUpgrade);
    ShowCapacity();

    ComponentJobQueueData& queue = *ctrl->Job();
    // The next countdown may begin while a train is still let go.
    heard.To<&UITouristTransport::RefreshTimer>(queue.OnProduceUpdate);
    heard.To<&UITouristTransport::OnFinish>(queue.OnProduceFinish);
    // With a running job the first values are shown at once rather than at the next progress
    // event; the news routine is started only without one.
    if (queue.GotJob()) return RefreshTimer(queue, *queue.GetCurrentJob());
    ShowCountdown(false);
    timer->SetText(Language::SecToTime(0));
    StartRoutine(FollowTrain());
}

// It comes in, waits for a tap, and lets its guests out; meanwhile others leave the town, and make room.
Routine UITouristTransport::FollowTrain() {
    // OnClose sets ctrl to null, which ends this loop at its next check, at most about a second
    // later.
    while (ctrl) {
        arriving->SetKey(std::string(ctrl->ArrivalNews()));
        co_await Seconds(1);
    }
}

void UITouristTransport::OnClose() {
    speedUpButton->RemoveAllListeners();
    upgradeButton->RemoveAllListeners();
    heard.Stop();
    ctrl = nullptr;
}

void UITouristTransport::ShowCapacity() {
    if (!ctrl) return;
    currentCapacity->SetText(ToText(ctrl->SpawnCount.Value()));
    upgradeButton->GetObject().SetActive(ctrl->SpawnCount.CanUpgrade());
}

void UITouristTransport::ShowCountdown(bool isRunning) {
    countdown->SetActive(isRunning);
    arriving->GetObject().SetActive(!isRunning);
}

void UITouristTransport::RefreshTimer(ComponentJobQueueData& queue, EntityJob& job) {
    // Set on each update, because the window may have opened on the arrival news and a new job is
    // noticed only here.
    ShowCountdown(true);
    timer->SetText(Language::SecToTime(job.Timer()));
    shownPrice.Show(queue.SpeedUpPrice(), *speedUpPriceIcon, *speedUpPrice);
}

// The bank may have taken its place already.
void UITouristTransport::SpeedUp() {
    // If this completes the job, OnFinish may already have closed the window and cleared ctrl.
    if (ctrl) ctrl->SpeedUp();
    if (IsOpened()) Close();
}

void UITouristTransport::Upgrade(EntityTouristController& centre) {
    UITouristCenter::OfferUpgrade(centre, centre.SpawnCount);
}
