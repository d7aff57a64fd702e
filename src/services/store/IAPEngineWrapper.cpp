/*
 * Puts the bank's catalogue on sale through an app store. Initialize hands the store the listings,
 * with this object as listener; OnInitialized then copies prices and availability into the
 * catalogue, carries out a purchase that has waited, and tells those who wait for the load. Until
 * the first such answer, Buy only notes the item and initialises. OnPaid passes a payment on
 * together with the callback that confirms it to the store.
 */
#include "services/store/IAPEngineWrapper.h"

#include "core/Messages.h"
#include "core/platform/CurrentBundle.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "services/bank/BankBundles.h"

FIELDS(IAPEngineWrapper, store)

namespace {

std::string StoreName(PlatformType platform) {
    // Amazon and iOS have names of their own; every other platform lists its goods under Google
    // Play.
    switch (platform) {
    case PlatformType::AMAZON: return "AmazonApps";
    case PlatformType::IOS: return "AppleAppStore";
    default: return "GooglePlay";
    }
}

void CopyToCatalogue(const AppStore::Product& product) {
    constexpr float strangePrice = 0.1f;
    VirtualGood* good = BankBundles::getBySKU(product.id);
    if (!good) return Log::Error(Format("Unknown bundle [{0}]", product.id));
    good->CanPurchase = product.isAvailable;
    if (!product.isAvailable) return;

    // The finite test is for infinity, which would pass the comparison. A price of 0.1 or less, or
    // one without a text, is logged and leaves the good's earlier price in place.
    if (std::isfinite(product.price) && product.price > strangePrice && !product.priceText.empty()) {
        good->SetPriceText(product.priceText);
        good->SetPrice(product.price);
        good->SetCurrency(product.currency);
    } else {
        Log::Error(Format("Strange price for {0} - {1} - {2} - {3} - {4}", product.title, product.description,
                          product.currency, product.price, product.priceText));
    }
}

}

void IAPEngineWrapper::OnStart() {
    IAPWrapper::OnStart();
    Initialize();
}

void IAPEngineWrapper::OnApplicationPause(bool paused) {
    // Coming back to the foreground asks the store again, which also makes it deliver purchases
    // that are still unconfirmed.
    if (!paused) Initialize();
}

void IAPEngineWrapper::Initialize() {
    SetLoaded(false);
    // The listener's method is called directly, so a missing store is reported like one that
    // fails, and a waiting buyer gets the same message.
    if (!store) return OnInitializeFailed(AppStore::Failure::ServiceUnavailable);
    std::vector<AppStore::Listing> listings;
    for (const auto& [id, type] : BankBundles::AssetsList())
        listings.push_back({id, type, StoreName(CurrentBundle::Platform()), id});
    store->Initialize(std::move(listings), this);
}

void IAPEngineWrapper::ReInitWrapper(Callback<> onLoaded) {
    askedForInit.push_back(std::move(onLoaded));
    // Registered before Initialize, so that even an immediate answer would find it.
    OnLoaded.AddOnce<&IAPEngineWrapper::CallWhoAskedForInit>(this);
    Initialize();
}

void IAPEngineWrapper::CallWhoAskedForInit() {
    // The list is emptied before the calls, so a callback that asks for another initialisation
    // adds to a new list, not to the one being walked.
    for (const Callback<>& callback : std::exchange(askedForInit, {})) callback();
}

void IAPEngineWrapper::OnInitialized(std::vector<AppStore::Product> answered) {
    products = std::move(answered);
    for (const AppStore::Product& product : *products) CopyToCatalogue(product);
    // The products are set by now, so Buy goes on to the store instead of initialising again. It
    // gets a copy because it clears buyItem, into which its view would otherwise point.
    if (!buyItem.empty()) Buy(std::string(buyItem));
    OnLoaded.CallAndClear();
    OnEveryLoad();
    SetLoaded(true);
}

void IAPEngineWrapper::OnInitializeFailed(AppStore::Failure reason) {
    Log::Info("Billing failed to initialize!");
    switch (reason) {
    case AppStore::Failure::ServiceUnavailable: Log::Info("Billing disabled!"); break;
    case AppStore::Failure::NoProducts: Log::Info("No products available for purchase!"); break;
    case AppStore::Failure::UnknownApplication:
        Log::Error("Is your App correctly uploaded on the relevant publisher console?");
        break;
    }
    // The noted item stays, so a later successful initialisation still buys it. Products from an
    // earlier answer stay as well, and Buy goes on using them.
    if (!buyItem.empty()) Messages::ShowKey("store_awaited");
}

void IAPEngineWrapper::Buy(std::string_view sku) {
    if (!products) {
        buyItem = sku;
        return Initialize();
    }
    buyItem.clear();
    auto product = std::ranges::find(*products, sku, &AppStore::Product::id);
    // An unknown item and an unavailable one end in the same message to the player, but only the
    // unknown one is logged.
    if (product == products->end()) Log::Error(Format("Unknown bundle {0}", sku));
    else if (product->isAvailable) return store->Buy(*product);
    Messages::ShowKey("store_not_for_sale");
}

void IAPEngineWrapper::OnPaid(const AppStore::Purchase& purchase) {
    const AppStore::Product& product = purchase.product;
    PurchaseData record;
    record.addParams(purchase.receipt, purchase.transactionId, product.id, product.currency, product.price);
    // The purchase is captured by value, since the confirmation may come after the reference has
    // ended.
    Receive({product.id, purchase.transactionId, record, {this, [this, purchase] { store->Confirm(purchase); }}});
}

void IAPEngineWrapper::ModifyPlatform(PlatformType& platform) {
    // IOS and WEB stay whatever the target is. For the others, a target without a counterpart,
    // such as NotSpecified or GooglePlayAIDL, converts to NONE and changes nothing.
    if (platform == PlatformType::IOS || platform == PlatformType::WEB) return;
    if (PlatformType targeted = ConvertPlatform(AppStore::Target); targeted != PlatformType::NONE) platform = targeted;
}

PlatformType IAPEngineWrapper::ConvertPlatform(TargetStore target) {
    switch (target) {
    case TargetStore::GooglePlay: return PlatformType::ANDROID;
    case TargetStore::AmazonAppStore: return PlatformType::AMAZON;
    case TargetStore::SamsungApps: return PlatformType::SAMSUNG;
    case TargetStore::UDP: return PlatformType::UDP;
    case TargetStore::MacAppStore: return PlatformType::MAC;
    case TargetStore::AppleAppStore: return PlatformType::IOS;
    case TargetStore::WinRT: return PlatformType::WIN;
    case TargetStore::FacebookStore: return PlatformType::WEB;
    case TargetStore::fake: return PlatformType::FAKE;
    default: return PlatformType::NONE;
    }
}
