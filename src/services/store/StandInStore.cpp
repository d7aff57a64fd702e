/*
 * Plays a store from the game's own catalogue and keeps its sales in a small JSON ledger.
 * Initialize answers with priced products and then repeats each sale still unconfirmed. Buy asks
 * on the sheet, and only an agreement leads to Pay, which records the sale before the listener
 * hears of it. Confirm strikes it from the ledger. Each step reads the file afresh, so no copy of
 * the ledger is kept between calls.
 */
#include "services/store/StandInStore.h"

#include "core/Messages.h"
#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Disk.h"
#include "engine/system/Log.h"
#include "services/bank/BankBundles.h"
#include "services/store/StandInStoreSheet.h"

FIELDS(StandInStore)

namespace {

struct Ledger {
    int sold = 0;
    NameMap<std::string> unconfirmed;  // product ids, by transaction

    static Disk::Path File() { return Disk::SaveFolder() / StandInStore::FileName; }

    static Ledger Read() {
        const JsonObject json = JsonObject::FromJson(Disk::Read(File()).value_or(""));
        // The upper bound leaves room for the increment in Pay: INT_MAX - 1 becomes INT_MAX and
        // doesn't overflow.
        Ledger ledger{json.GetWithin("sold", 0, 0, INT_MAX - 1), {}};
        for (const auto& [transaction, product] : json.GetObject("unconfirmed"))
            if (product.IsText()) ledger.unconfirmed.emplace(transaction, product.AsText());
        return ledger;
    }

    bool Write() const {
        JsonObject open;
        for (const auto& [transaction, product] : unconfirmed) open.Set(transaction, product);
        return Disk::Write(File(), JsonObject{{"sold", sold}, {"unconfirmed", open}}.ToJson());
    }
};

AppStore::Product PricedProduct(const std::string& id) {
    const VirtualGood* good = BankBundles::getBySKU(id);
    const float price = good ? good->DefaultPrice() : 0;
    // Rounded to whole cents first, since a float such as 4.99 isn't exact. Then 499 gives 4, 9
    // and 9, so "$4.99", and 5 gives 0, 0 and 5, so "$0.05". A product that isn't in the catalogue
    // costs 0.
    const int cents = RoundTo(price * 100);
    return {id, id, "", price, Format("${0}.{1}{2}", cents / 100, cents / 10 % 10, cents % 10), "USD"};
}

}

void StandInStore::Initialize(std::vector<Listing> listings, Ref<Listener> newListener) {
    listener = newListener;
    Delay::Call({this, [this, listings = std::move(listings)] { Answer(listings); }});
}

void StandInStore::Answer(const std::vector<Listing>& listings) {
    if (listings.empty()) return listener->OnInitializeFailed(Failure::NoProducts);
    std::vector<Product> products;
    for (const Listing& listing : listings) products.push_back(PricedProduct(listing.id));
    listener->OnInitialized(std::move(products));
    // The loop walks what was read once. A listener that confirms from within OnPaid changes the
    // file, not the map being walked.
    for (const auto& [transaction, product] : Ledger::Read().unconfirmed)
        listener->OnPaid({PricedProduct(product), transaction, ""});
}

void StandInStore::Buy(const Product& product) {
    auto* sheet = Scenes::Find<StandInStoreSheet>();
    const VirtualGood* good = BankBundles::getBySKU(product.id);
    if (!sheet || !good) return Log::Error(Format("The test store can't show {0}", product.id));
    sheet->Ask(*good, product.priceText, {this, [this, id = product.id] { Pay(id); }});
}

void StandInStore::Pay(const std::string& productId) {
    Ledger ledger = Ledger::Read();
    // With the time, since profiles outlive this file and travel between devices.
    const std::string transaction = Format("test-{0}-{1}", Clocks::UnixTime(), ++ledger.sold);
    ledger.unconfirmed[transaction] = productId;

    // Written before it is delivered: a sale the listener knows of is found again at the next
    // Answer if the game ends before Confirm. If the write fails, nothing is delivered.
    if (ledger.Write()) listener->OnPaid({PricedProduct(productId), transaction, ""});
    else Messages::ShowKey("store_unavailable");
}

void StandInStore::Confirm(const Purchase& purchase) {
    // An unknown or already confirmed transaction erases nothing, and the file is left alone. The
    // sold count stays, so numbers aren't used again.
    if (Ledger ledger = Ledger::Read(); ledger.unconfirmed.erase(purchase.transactionId)) ledger.Write();
}
