#include "services/store/IAPWrapper.h"

#include "core/Messages.h"
#include "core/text/StringUtils.h"
#include "economy/boosters/ExVIP.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "online/legacy/ProfilePreview.h"
#include "services/bank/BankBundles.h"
#include "services/bank/PlayerValue.h"
#include "state/entities/PlayerEntities.h"
#include "state/player/PlayerData.h"

FIELDS(IAPWrapper)

// A previewed farm is loaded into the local player, and goes again unless he keeps it: the purchase would go with it.
static bool IsAnotherFarmShown() { return !Player::IsAtHome() || ProfilePreview::IsRunning(); }

// With all his buildings standing, since a bundle may bring another.
static bool IsPlayerLoadedAtHome() {
    const Player* player = Player::Current();
    return player && !IsAnotherFarmShown() && player->Loaded() && !player->IsLoading() &&
           !PlayerEntities::Current()->IsLoading();
}

static void TellOfWaiting() {
    constexpr float messageSeconds = 3;
    Messages::ShowKey("store_waits_at_home", messageSeconds);
}

void IAPWrapper::OnStart() {
    instance = this;
    Player::OnSaved.Add<&IAPWrapper::OnPlayerSaved>(this);
    Player::OnBeforeLoad.Add<&IAPWrapper::OnBeforePlayerLoad>(this);
    PlayerData::SerializationSubscribe(
        "given", this, [this](Player&) { return given.Count() > 0 ? given : nullptr; },
        [this](Player& player, const JsonValue& json) {
            if (Player::IsCurrent(&player)) given = json.IsObject() ? json.AsObject() : JsonObject();
        },
        {.SavedWhileVisiting = true});
}

void IAPWrapper::Purchase(std::string_view sku) {
    if (!instance) return Log::Error("Store not initialized ");
    // It would be paid for, and never arrive.
    if (const Player* player = Player::Current(); player && player->HasFailedToLoad())
        return Messages::ShowKey("store_no_farm");
    if (WaitsAlone(sku)) return TellOfWaiting();
    instance->Buy(sku);
}

bool IAPWrapper::WaitsAlone(std::string_view sku) {
    const VirtualGood* good = BankBundles::getBySKU(sku);
    const bool isOffer = good && good->Page.empty();
    return instance && good && (isOffer || ExVIP::GotBooster(*good)) &&
           std::ranges::count(instance->waiting, sku, &Delivery::sku);
}

void IAPWrapper::Receive(Delivery delivery) {
    // Unconfirmed, it is refunded, or granted by a version that knows it.
    if (!BankBundles::getBySKU(delivery.sku)) return Log::Error(Format("Not found good for {0}", delivery.sku));
    if (IsHeld(delivery)) return;
    waiting.push_back(std::move(delivery));
    if (IsAnotherFarmShown()) TellOfWaiting();
    GrantWaiting();
}

bool IAPWrapper::IsHeld(const Delivery& delivery) const {
    auto isSame = [&](const Delivery& held) { return held.sku == delivery.sku && held.key == delivery.key; };
    return std::ranges::any_of(waiting, isSame) || std::ranges::any_of(unsaved, isSame);
}

void IAPWrapper::GrantWaiting() {
    while (!waiting.empty() && IsPlayerLoadedAtHome()) {
        Delivery delivery = std::move(waiting.front());
        waiting.erase(waiting.begin());
        if (Grant(delivery)) delivery.confirm();
        else unsaved.push_back(std::move(delivery));
    }
}

bool IAPWrapper::Grant(const Delivery& delivery) {
    PlayerValue& value = *PlayerValue::Current();
    // A known one is saved all the same: its record may not have reached the disk yet.
    if (delivery.record && value.IsRegistered(delivery.record->transactionId)) return Player::Current()->Save();

    GiveWhatIsMissing(delivery);
    return delivery.record ? value.RegisterPurchase(*delivery.record) : Player::Current()->Save();
}

// The record alone can't tell what he has: the goods are saved before it and before what the listeners add, such as
// a booster, and the social network's payments have none.
void IAPWrapper::GiveWhatIsMissing(const Delivery& delivery) {
    constexpr size_t remembered = 50;
    const std::string mark = StringUtils::Md5Sum(delivery.key, delivery.sku);
    const bool hasGoods = given.Has(mark);
    if (given.Get(mark, false)) return;

    if (!delivery.key.empty()) given.Set(mark, false);
    if (!hasGoods) VirtualGood::Purchase(delivery.sku);
    else if (VirtualGood* good = BankBundles::getBySKU(delivery.sku)) good->TellOfPurchase();
    if (!delivery.key.empty()) given.Set(mark, true);
    if (given.Count() > remembered) given.Remove(std::string(given.begin()->key));
}

void IAPWrapper::OnPlayerSaved() {
    if (!IsPlayerLoadedAtHome()) return;
    for (const Delivery& delivery : std::exchange(unsaved, {})) delivery.confirm();
}

// The profile that comes may hold them or not; it will tell.
void IAPWrapper::OnBeforePlayerLoad(Player& player, bool) {
    if (!Player::IsCurrent(&player)) return;
    waiting.insert(waiting.begin(), unsaved.begin(), unsaved.end());
    unsaved.clear();
}
