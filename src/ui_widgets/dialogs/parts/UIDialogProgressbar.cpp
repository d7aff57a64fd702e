/*
 * Shows a fixed amount or a running countdown on one bar. Init fills it, and for a timer
 * ClockTicked repaints it on each tick while the part is enabled. currentTimer holds a timer that
 * has no answer yet; reaching the end and speeding up both empty it, so at most one of the two
 * answers runs.
 */
#include "ui_widgets/dialogs/parts/UIDialogProgressbar.h"

#include "core/language/Language.h"
#include "core/text/ShortNumbers.h"
#include "core/time/Clocks.h"
#include "economy/pricing/GamePricing.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ui/bars/UIValueSlider.h"
#include "ui_widgets/dialogs/UIDialog.h"

FIELDS(UIDialogProgressbar, Icon, slider, FillText, SpeedUpButton, SpeedUpPrice)

static int SecondsUntil(int64_t time) { return std::max(TruncateTo(double(time) - double(Clocks::Time())), 0); }

// A disabled part hears no ticks, so one that is parked in the dialog's pool doesn't count on.
void UIDialogProgressbar::OnEnable() { Clocks::OnTick.AddOnce<&UIDialogProgressbar::ClockTicked>(this); }
void UIDialogProgressbar::OnDisable() { Clocks::OnTick.Remove<&UIDialogProgressbar::ClockTicked>(this); }

void UIDialogProgressbar::Init(UIDialog& dialog, const Element& record) {
    auto bar = Expect<UIDialog::Progressbar>(record);
    // Null for any other bar, which also makes later ticks pass without effect.
    currentTimer = std::dynamic_pointer_cast<UIDialog::TimerProgressbar>(bar);
    if (Icon) {
        Icon->GetObject().SetActive(bool(bar->Icon));
        Icon->SetSprite(bar->Icon);
    }
    if (SpeedUpButton) {
        SpeedUpButton->GetObject().SetActive(currentTimer && currentTimer->OnSpeedup);
        SpeedUpButton->RemoveAllListeners();
        SpeedUpButton->AddListener({this, [this, &dialog, record] { SpeedUp(dialog, record); }});
    }

    // A timer begins here too, or it would count on from what the last dialog left.
    slider->Set(bar->Current, bar->Max, true);
    // The first tick is made by hand, so the time stands there at once. A timer that is already
    // over answers right here, during UIDialog::Init.
    if (currentTimer) ClockTicked();
    else ShowAmount(*bar);
}

void UIDialogProgressbar::ShowAmount(const UIDialog::Progressbar& bar) {
    auto* storage = dynamic_cast<const UIDialog::StorageProgressbar*>(&bar);
    // With 100 now, a storage that gains 50 reads 100+50, while a plain bar with a maximum of 150
    // reads 100/150.
    FillText->SetText(ToText(bar.Current) + (storage ? "+" + ToText(storage->Addition) : "/" + ToText(bar.Max)));
}

void UIDialogProgressbar::ClockTicked() {
    if (!currentTimer) return;
    const int remaining = SecondsUntil(currentTimer->TargetTime);
    // The bar grows as time runs out: with a Max of 60 and 45 seconds left it stands at 15.
    slider->Set(currentTimer->Max - remaining, currentTimer->Max, false);
    FillText->SetText(Language::SecToTime(remaining));
    if (SpeedUpButton && SpeedUpButton->GetObject().IsActive())
        SpeedUpPrice->SetText(ToStringShortened(GamePricing::SpeedUpPrice(remaining)));
    // Emptied before the call, since the answer may open a dialog that reuses this part and sets a
    // new timer, which emptying afterwards would wipe out.
    if (remaining == 0) std::exchange(currentTimer, nullptr)->OnTimerReached();
}

// Once the timer is reached there is nothing left to pay for.
void UIDialogProgressbar::SpeedUp(UIDialog& dialog, const Element& record) {
    if (auto timer = std::exchange(currentTimer, nullptr)) timer->OnSpeedup();
    dialog.CloseIfShowing(record);
}
