#pragma once

#include "core/data/CustomEnum.h"

// The name of a statistics event that carries a price.
struct StatPurchaseEvent : CustomEnum<StatPurchaseEvent, std::string> {
    using CustomEnum::CustomEnum;

    static const StatPurchaseEvent inapp_valid, ad_reward;
};
