/*
 * Keeps one job queue on offer while the tap panel can be opened, and hands it over at a click.
 * Withdrawing only forgets the queue at first: the panel closes after a delay, unless a new offer
 * has arrived by then.
 */
#include "windows/tap_tap/TapTapOffer.h"

#include "core/time/Delay.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "windows/tap_tap/UITapTapPanel.h"

FIELDS(TapTapOffer)

void TapTapOffer::OnWake() { GetComponent<Button>()->OnClick.Add<&TapTapOffer::OnClick>(this); }

void TapTapOffer::Offer(ComponentJobQueueData* queue) {
    UITapTapPanel* panel = UITapTapPanel::Find();
    offered = panel && panel->TryOpen() ? queue : nullptr;
    GetObject().SetActive(offered);
    // A panel that runs a plain action serves no queue and is left alone, here and in
    // DismissPanel.
    if (!offered) DismissPanel();
    else if (panel->ServesProducer()) panel->Init(queue);
}

// Not at once: the tap that ends a job closes the window, and opens it for the next.
void TapTapOffer::Withdraw() {
    offered = nullptr;
    Delay::Call({this, [this] { DismissPanel(); }});
}

void TapTapOffer::DismissPanel() {
    UITapTapPanel* panel = UITapTapPanel::Find();
    if (!offered && panel && panel->ServesProducer()) panel->Close();
}

void TapTapOffer::OnClick() {
    UITapTapPanel* panel = UITapTapPanel::Find();
    if (offered && (panel->IsOpened() || panel->Open())) panel->Init(offered.Get());
}
