/*
 * Maps the presence of cached offers to two of the box's modes, and opens the offerwall on a tap.
 */
#include "windows/reward_quests/TapjoyQuestController.h"

#include "services/offerwall/TapjoyVostek.h"

UIQuestBox::Modes TapjoyQuestController::Status() {
    return TapjoyVostek::OffersCached() ? UIQuestBox::Modes::Ready : UIQuestBox::Modes::NotReady;
}

void TapjoyQuestController::QuestButtonPressed() { TapjoyVostek::ShowOffers(); }
