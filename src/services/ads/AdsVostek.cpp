/*
 * Runs rewarded videos from offer to reward. RewardVideoReady checks level and limits,
 * ShowRewardVideo starts the best ready source, and Watched charges the tag or the pool, then
 * answers the caller and loads again. One request is open at a time, held in isRequested,
 * lastAction and lastRequest. Limits live in tagSettings and in the pool, which is worked out from
 * storedPool and lastShow whenever it is read. Save and Load carry the limits and show counts
 * between sessions.
 */
#include "services/ads/AdsVostek.h"

#include "camera/sound/SoundManager.h"
#include "core/platform/BundleManager.h"
#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "services/ads/BundleDataAds.h"
#include "services/ads/VideoAdsWrapper.h"
#include "services/statistics/Statistics.h"
#include "state/player/PlayerData.h"

FIELDS(AdTagSettings, tag, unlimited, showsPerDay)
FIELDS(AdsVostek, unlimited, minLevel, cooldownTimeExp, poolSizeExp, filteredSettings, tagSettings, customEventPoints)

void AdsVostek::OnWake() {
    if (instance) Destroy(this);
    else instance = this;
}

void AdsVostek::OnStart() {
    // A manager that gave way in OnWake must neither create sources nor save under the same key.
    if (instance != this) return;
    Refill();
    storedPool = PoolSize();
    CreateSources();  // first, since their counts are read at once
    PlayerData::SerializationSubscribe(
        "ads", this, [this](Player& player) { return JsonValue(Save(player)); },
        [this](Player& player, const JsonValue& saved) { Load(player, saved.AsObject()); },
        {.SavedWhileVisiting = true});
    LoadVideo();
}

void AdsVostek::CreateSources() {
    const BundleDataAds* ads = ExBundleDataAds::Ads(BundleManager::CurrentBundle());
    if (!ads) return;
    for (const AdPlacementData& placement : ads->VideoAdPlacements) {
        // An expectedCPM of 0 or less switches a placement off.
        auto* source = placement.expectedCPM > 0 ? AddSource<VideoAdsWrapper>(placement) : nullptr;
        if (!source) continue;
        source->VideoLoaded = {this, [this](bool, const AdPlacementData&) { Loaded(); }};
        source->VideoShown = {this, [this](bool isOK, const std::string& network) { Watched(isOK, network); }};
        source->VideoError = {
            this, [](const std::string& reason, const std::string& network) { OnVideoError(reason, network); }};
        // Comes after the callbacks are set, so that nothing the source reports early is lost.
        source->Init(placement);
        if (Statistics::IsFirstWaveLog()) source->SelfTest();
    }
}

// A video that ends with the scene tells nobody.
void AdsVostek::OnDestroy() {
    // A manager without an open request leaves the mute and the static lastAction alone, since
    // they may belong to another one. lastAction outlives this object and has to be cleared by
    // hand.
    if (!isRequested) return;
    lastAction.clear();
    SoundManager::ForceMute(false);
}

// The limits

bool AdsVostek::UnlimitedAds() const {
    // A row found by the filter replaces the manager's own value, even when it is the stricter of
    // the two.
    const FilteredAdSettings* row = AdFilter::Find(filteredSettings);
    return row ? row->unlimited : unlimited;
}

static int ForPlayer(const Expression& formula) {
    const PlayerValue* value = PlayerValue::Current();
    const Player* player = Player::Current();
    const float result =
        float(formula.Evaluate({{"S", value ? value->SpendingPower() : 0}, {"L", player ? player->Level() : 0}}));
    // A negative result counts as 0: an empty pool for the size, no waiting for the cooldown.
    return std::max(RoundTo(result), 0);
}

int AdsVostek::PoolSize() const {
    const FilteredAdSettings* row = AdFilter::Find(filteredSettings);
    return ForPlayer(row ? row->poolSizeExp : poolSizeExp);
}

int AdsVostek::CoolDownTime() const {
    const FilteredAdSettings* row = AdFilter::Find(filteredSettings);
    return ForPlayer(row ? row->cooldownTimeExp : cooldownTimeExp);
}

// Without a time to wait, it is always full. With the clock set back, no time has passed.
int AdsVostek::CurrentPool() const {
    const int size = PoolSize(), cooldown = CoolDownTime();
    if (cooldown <= 0 || UnlimitedAds()) return size;
    const int64_t elapsed = std::max<int64_t>(Clocks::Time() - lastShow, 0);
    // With 1 stored, a size of 5, a cooldown of 600 and 1300 seconds gone, this is 1 + 2 = 3.
    return int(std::min<int64_t>(storedPool + elapsed / cooldown, size));
}

// What has passed of the next refill stays.
void AdsVostek::SetCurrentPool(int value) {
    const int64_t now = Clocks::Time(), cooldown = CoolDownTime();
    storedPool = std::max(value, 0);
    // In the same example 1300 % 600 = 100 seconds are kept, so the next video comes back in 500.
    // Since this moves lastShow, callers must work out value from CurrentPool before the call.
    lastShow = now - (cooldown > 0 ? std::max<int64_t>(now - lastShow, 0) % cooldown : 0);
}

AdTagSettings* AdsVostek::FindTag(std::string_view tag) {
    auto row = std::ranges::find(tagSettings, tag, &AdTagSettings::tag);
    return row == tagSettings.end() ? nullptr : &*row;
}

bool AdsVostek::IsWithinLimit(std::string_view tag) {
    const AdTagSettings* row = FindTag(tag);
    // A tag's own row decides alone: with none left it refuses even when UnlimitedAds is true.
    return row ? row->ShowsLeft() > 0 : UnlimitedAds() || CurrentPool() > 0;
}

int AdsVostek::GetLeftCount(std::string_view adTag) {
    if (!instance) return 0;
    const AdTagSettings* row = instance->FindTag(adTag);
    return row ? row->ShowsLeft() : instance->CurrentPool();
}

int AdsVostek::GetPoolSize(std::string_view adTag) {
    if (!instance) return 0;
    const AdTagSettings* row = instance->FindTag(adTag);
    return row ? row->showsPerDay : instance->PoolSize();
}

bool AdsVostek::IsVideoSkipEnabled(std::string_view actionID) {
    bool allowed = false;
    AllowSkipVideos(allowed, actionID);
    return allowed;
}

bool AdsVostek::RewardVideoReady(std::string_view tag) {
    const Player* player = Player::Current();
    if (!instance || !player || !Player::IsAtHome() || player->Level() < instance->minLevel) return false;
    // Asked before the limits, so a tag that may skip videos is offered even when its count is
    // used up.
    if (IsVideoSkipEnabled(tag)) return true;
    if (!instance->IsWithinLimit(tag)) return false;
    if (instance->IsAnyReady()) return true;
    instance->LoadVideo();
    return false;
}

// Showing

void AdsVostek::ShowRewardVideo(Callback<bool> onComplete, std::string_view actionID) {
    if (instance && instance->IsAnyReady()) instance->Show(std::move(onComplete), actionID);
    else onComplete(IsVideoSkipEnabled(actionID));
}

void AdsVostek::Show(Callback<bool> onComplete, std::string_view actionID) {
    // The request is recorded before ShowVideo, or a source that reports straight away would be
    // taken for a double call.
    isRequested = true;
    lastAction = actionID;
    lastRequest = std::move(onComplete);
    SoundManager::ForceMute(true);
    // Never null here, as the only caller has just seen IsAnyReady.
    BestReady<VideoAdsWrapper>()->ShowVideo();
}

// A source may report the reward and then the closing of one video: only the first counts.
void AdsVostek::Watched(bool isOK, const std::string& network) {
    if (!std::exchange(isRequested, false)) {
        OnVideoError("double_call", network);
        return Delay::Call({this, [this] { LoadVideo(); }});
    }
    // Emptied now, so LastAction no longer names this video when the caller gets its answer; the
    // copy serves the steps below.
    const std::string action = std::exchange(lastAction, {});
    if (isOK) {
        // Charged before the answer goes out, so onComplete already sees the lower count.
        if (AdTagSettings* row = FindTag(action)) row->showsLeft = std::max(row->showsLeft - 1, 0);
        else if (!UnlimitedAds()) SetCurrentPool(CurrentPool() - 1);
    }
    // The callback is moved out of lastRequest, which leaves room for a request made from inside
    // it. The sound comes back first for the same reason: unmuting afterwards would undo the mute
    // of that next video.
    Delay::Call({this, [this, isOK, action, network, onComplete = std::exchange(lastRequest, {})] {
                     SoundManager::ForceMute(false);
                     Guarded(this, [&] { onComplete(isOK); });  // which may ask for the next one
                     OnVideoShown(isOK, action, network);
                     CountView();
                     LoadVideo();
                 }});
}

void AdsVostek::CountView() {
    if (totalViews < INT_MAX) ++totalViews;
    // With the default points the fifth view raises the event with 5, and the sixth raises none.
    if (std::ranges::count(customEventPoints, totalViews)) OnTotalAdsWatched(totalViews);
}

// Loading

void AdsVostek::Loaded() {
    if (IsAnyReady()) OnVideoReady();
    LoadVideo();
}

void AdsVostek::LoadVideo() {
    // Without sources nothing could become ready, and the poll would never end.
    if (Sources().empty()) return;
    if (!readinessPoll && !IsAnyReady()) StartRoutine(readinessPoll, PollReadiness());
    LoadMissing();
}

Routine AdsVostek::PollReadiness() {
    for (co_await NextFrame(); !IsAnyReady();) co_await Seconds(1);
    // Cleared before the event, so that a listener that leads back to LoadVideo can start a new
    // poll. Loaded raises the same event, so listeners may hear it twice for one video.
    readinessPoll = {};
    OnVideoReady();
}

// Saving

void AdsVostek::Refill() {
    for (AdTagSettings& row : tagSettings) row.showsLeft = row.showsPerDay;
    for (AdBase* source : Sources()) source->SetShowCount(0);
}

static std::string KeyOf(const AdTagSettings& row) { return "tag_" + row.tag; }
static std::string KeyOf(const AdBase& source) { return Format("shows_{0}", source.ProviderNameShort()); }

JsonObject AdsVostek::Save(const Player& player) {
    if (lastShow > Clocks::Time()) SetCurrentPool(storedPool);  // or a clock set back would stop the refill
    JsonObject saved{{"last", lastShow}, {"pool", storedPool}, {"sum", totalViews}};
    // On a new game day only the pool and the total are written; tags and show counts start
    // afresh.
    if (player.IsDateChangedNow()) return Refill(), saved;
    // Full and unlimited rows are left out, and Load takes showsPerDay for a key that is absent.
    for (const AdTagSettings& row : tagSettings)
        if (row.ShowsLeft() < row.showsPerDay) saved.Set(KeyOf(row), row.showsLeft);
    for (const AdBase* source : Sources()) saved.Set(KeyOf(*source), source->ShowCount());
    return saved;
}

// Friends' profiles come here too. Nothing of a profile that was loaded before stays.
void AdsVostek::Load(const Player& player, const JsonObject& saved) {
    if (!Player::IsCurrent(&player)) return;
    constexpr int mostShows = 1'000'000;
    Refill();
    const int64_t now = Clocks::Time();
    const int size = PoolSize();
    lastShow = saved.GetWithin("last", now, 0, Clocks::LastSecond);
    storedPool = saved.GetWithin("pool", size, 0, size);
    totalViews = saved.GetWithin("sum", 0, 0, INT_MAX);
    // On a later day the values from Refill above stand.
    if (!player.IsDateChanged()) {
        for (AdTagSettings& row : tagSettings)
            row.showsLeft = saved.GetWithin(KeyOf(row), row.showsPerDay, 0, row.showsPerDay);
        for (AdBase* source : Sources()) source->SetShowCount(saved.GetWithin(KeyOf(*source), 0, 0, mostShows));
    }
    // Adds what came back while the game was closed, and moves a lastShow that lies in the future
    // to now.
    SetCurrentPool(CurrentPool());
}
