/*
 * Works out which bundle an offer stands for and how much it saves. The player's spending segment
 * picks a tag, and the tag picks a good from the catalogue. Nothing is cached, so each call
 * follows the player's present state.
 */
#include "services/bank/OfferType.h"

#include "engine/object/Fields.h"
#include "quests/lines/QuestData.h"
#include "services/bank/BankBundles.h"
#include "services/bank/PlayerValue.h"

FIELDS(OfferType, BundleBySpendingTag, BaseTag, OfferTime, MaxBuyCount, Level, QuestsRequired)

std::string_view OfferType::OfferName() const {
    if (const PlayerValue* value = PlayerValue::Current()) return BundleBySpendingTag.GetByItem(value->Spending());
    // Without a player to judge by, the first authored bundle is taken.
    return BundleBySpendingTag.Values.empty() ? std::string_view() : BundleBySpendingTag.Values[0].Tag;
}

VirtualGood* OfferType::MainGood() const { return BankBundles::getByTag(OfferName()); }
VirtualGood* OfferType::BaseGood() const { return BankBundles::getByTag(BaseTag); }

int OfferType::SaleAmount() const {
    const VirtualGood *offered = MainGood(), *base = BaseGood();
    if (!offered || !base || base->Price() <= 0) return -1;
    // A price of 3 against a base of 4 gives 100 - 75 = 25.
    return RoundTo(100 - offered->Price() / base->Price() * 100);
}

int OfferType::GetSumBuyCount() const {
    int count = 0;
    // Sums over the bundles of every segment, because a purchase can move the player to another
    // one.
    if (const PlayerValue* value = PlayerValue::Current())
        for (const auto& choice : BundleBySpendingTag.Values) count += value->GetBuyCount(choice.Tag);
    return count;
}
