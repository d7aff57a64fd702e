#include "side_features/interiors/AdEvents.h"

#include "services/statistics/Statistics.h"
#include "side_features/interiors/InteriorController.h"

static void ReportUnlock(const std::string& room, const std::string& item, const std::string& variant,
                         std::string_view lockType) {
    Statistics::SetEvent(StatEvent::ROOM_UNLOCK, Format("{0}_{1}_{2}_{3}", room, item, variant, lockType));
}

static void ReportPick(const std::string& room, const std::string& item, const std::string& variant) {
    Statistics::SetEvent(StatEvent::ROOM_PICK, Format("{0}_{1}_{2}", room, item, variant));
}

static void ReportGift(const std::string& room, int ordinal) {
    static const StatEvent gifts[] = {StatEvent::ROOM_GIFT_1, StatEvent::ROOM_GIFT_2, StatEvent::ROOM_GIFT_3};
    if (ordinal >= 1 && ordinal <= std::ssize(gifts)) Statistics::SetEvent(gifts[ordinal - 1], room);
}

void interiors::AdEvents::SubscribeEvents() {
    InteriorController::OnVariantUnlocked.AddOnce<&ReportUnlock>();
    InteriorController::OnVariantPicked.AddOnce<&ReportPick>();
    InteriorController::OnRoomCollectReward.AddOnce<&ReportGift>();
}
