/*
 * Looks goods up in the scene's catalogue and keeps a purchase history as one text preference. The
 * static lookups reach the catalogue through the instance that woke last, by way of list(). The
 * history holds product ids rather than goods, so counting needs only the text, while summing
 * looks each id up in the present catalogue.
 */
#include "services/bank/BankBundles.h"

#include "core/platform/CurrentBundle.h"
#include "engine/object/Fields.h"
#include "engine/system/Preferences.h"

FIELDS(BankBundles, savedList)

static constexpr std::string_view historyPreference = "byed";

static void ReportPurchases(std::string& info) {
    info += Format("\r\nIAP: amo: {0} pcs: {1}", BankBundles::BuySum(), BankBundles::BuyCount());
}

void BankBundles::OnWake() {
    // The latest to wake wins: a second catalogue takes over all static lookups.
    instance = this;
    // The subscriber is a free function over static calls, so it works without a catalogue too:
    // the count stays and the sum is 0.
    CurrentBundle::InfoCollector.AddOnce<&ReportPurchases>();
}

std::span<const Owned<VirtualGood>> BankBundles::list() {
    if (!instance) return {};
    return instance->savedList;
}

VirtualGood* BankBundles::getByTag(std::string_view tag) {
    for (VirtualGood* good : list())
        if (good && good->Tag == tag) return good;
    return nullptr;
}

VirtualGood* BankBundles::getBySKU(std::string_view sku) {
    // ShopTag is the tag plus the bundle identifier, so the sku must carry both.
    for (VirtualGood* good : list())
        if (good && good->ShopTag() == sku) return good;
    return nullptr;
}

std::vector<std::pair<std::string, ProductType>> BankBundles::AssetsList() {
    std::vector<std::pair<std::string, ProductType>> assets;
    // Subscribers get a reference to the kind inside the vector, so what they change is what is
    // returned. It holds only until the next good is appended.
    for (VirtualGood* good : list())
        if (good) CheckProductType(*good, assets.emplace_back(good->ShopTag(), ProductType::Consumable).second);
    return assets;
}

std::string BankBundles::Buyed() { return Preferences::GetText(historyPreference); }

void BankBundles::AddBuy(std::string_view sku) {
    // One blank separates the ids, so an id must not contain one: BuyCount would take it for two.
    std::string earlier = Preferences::Has(historyPreference) ? Buyed() + ' ' : "";
    Preferences::SetText(historyPreference, earlier.append(sku));
}

int BankBundles::BuyCount() {
    const std::string history = Buyed();
    return history.empty() ? 0 : int(Split(Trim(history), ' ').size());
}

int BankBundles::BuySum() {
    const std::string history = Buyed();
    double sum = 0;
    // Prices of 4.99 and 1.99 count as 5 and 2, which makes 7; an id bought twice adds twice.
    for (std::string_view sku : Split(Trim(history), ' '))
        if (const VirtualGood* good = getBySKU(sku)) sum += RoundTo(good->DefaultPrice());
    return TruncateTo(sum);
}
