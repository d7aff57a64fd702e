#pragma once

#include "services/bank/BundleBySpendingTag.h"

class QuestData;
class VirtualGood;

// One special offer: a bundle that is cheaper for a while. All its answers are for the local player.
class OfferType : public Object {
    OBJECT(OfferType, Object)
public:
    ::BundleBySpendingTag BundleBySpendingTag;
    std::string BaseTag;  // the same goods at their full price
    int OfferTime = 3600;
    int MaxBuyCount = -1;  // of all its bundles together; unless it is set, the offer never runs
    int Level = 1;
    std::vector<Ref<QuestData>> QuestsRequired;

    // The tag of the main good. It changes with the player's first purchase.
    std::string_view OfferName() const;
    // Either may be none.
    VirtualGood* MainGood() const;
    VirtualGood* BaseGood() const;
    // In percent; -1 where there are no two prices to compare.
    int SaleAmount() const;
    int GetSumBuyCount() const;
};
