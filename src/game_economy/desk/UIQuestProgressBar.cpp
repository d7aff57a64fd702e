/*
 * Counts an order's wait down second by second, with a bar and the price in gems for ending it.
 * Both ways out, waiting and paying, lead to NeedRefresh, which tells the building's listeners to
 * look at the order again.
 */
#include "game_economy/desk/UIQuestProgressBar.h"

#include "core/language/Language.h"
#include "core/text/ShortNumbers.h"
#include "core/time/Clocks.h"
#include "economy/pricing/GamePricing.h"
#include "economy/pricing/Payment.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game_economy/desk/UIOrdersInterface.h"
#include "side_features/delivery/EntityMultiDelivery.h"
#include "side_features/delivery/MultiDeliveryController.h"
#include "ui/bars/Slider.h"

FIELDS(UIQuestProgressBar, timeText, priceText, slider, speedUpButton)

void UIQuestProgressBar::Init(const SharedOrder& quest, int) {
    EntityMultiDelivery* building = UIOrdersInterface::QuestManager();
    if (!building) return;
    questInfo = quest;
    // Has to be set before SetProgress, which divides by it.
    max = float(building->Timeout());
    SetProgress(quest->time);
    speedUpButton->OnClick.AddOnce<&UIQuestProgressBar::SpeedUp>(this);
    StartRoutine(updating, UpdateProgress());
}

void UIQuestProgressBar::SetProgress(int64_t end) {
    delta = end - Clocks::Time();
    timeText->SetText(Language::SecToTime(double(delta)));
    // With 600 s in all and 150 left, the bar stands at 0.75; a building without a wait shows it
    // full.
    slider->SetValue(max > 0 ? (max - float(delta)) / max : 1);
    if (!questInfo) return;
    price = GamePricing::SpeedUpPrice(TruncateTo(double(questInfo->time - Clocks::Time())));
    priceText->SetText(ToStringShortened(price));
}

Routine UIQuestProgressBar::UpdateProgress() {
    while (delta > 0) {
        co_await Seconds(1);
        // Read anew each second, as a paid finish moves the time to now and so ends the loop.
        SetProgress(questInfo->time);
    }
    if (EntityMultiDelivery* building = UIOrdersInterface::QuestManager())
        MultiDeliveryController::NeedRefresh(*building);
}

// The price that is shown, also when the wait grows cheaper in this very second.
void UIQuestProgressBar::SpeedUp() {
    EntityMultiDelivery* building = UIOrdersInterface::QuestManager();
    if (!building || questInfo->time <= Clocks::Time()) return;
    // Holds its own reference to the order, since questInfo may be another one by the time the
    // payment is through.
    auto finish = [building, quest = questInfo] {
        quest->time = Clocks::Time();
        MultiDeliveryController::NeedRefresh(*building);
    };
    Payment::Pay(Item(Item::GemID(), price), {building, finish}, {}, &GetObject());
}
