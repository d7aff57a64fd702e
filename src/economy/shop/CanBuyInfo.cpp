/*
 * Turns a set of refusal flags into one message.
 */
#include "economy/shop/CanBuyInfo.h"

CanBuyInfo::CanBuyInfo(CanBuyResult type) : Type(type) {
    // Isolates the lowest set bit: 6 & -6 is 2, so FailInsufficientLevel is told before
    // FailLimitReached.
    auto lowest = CanBuyResult(int(type) & -int(type));
    if (lowest <= CanBuyResult::FailCustom) Message = ToText(lowest);
}
