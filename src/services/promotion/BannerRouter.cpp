/*
 * Keeps a list of promoted games, fetches their missing pictures, picks what to show, records
 * clicks and has installations paid. OnStart restores the saved list before it asks the server for
 * a new one. A new list is merged into the old, saved, and followed by the pictures if the
 * player's level is high enough. List and pictures are downloaded through one gate. Each return
 * from the background asks for the list and checks the rewards again. BannerReward sets the same
 * marks on the games that Click and GetRandom's callers see here, and OnRewardSaved writes them
 * down.
 */
#include "services/promotion/BannerRouter.h"

#include "core/platform/CurrentBundle.h"
#include "core/platform/ExternalAppTools.h"
#include "core/platform/GCF.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/system/Preferences.h"
#include "engine/system/Random.h"
#include "engine/web/WebRequest.h"
#include "online/legacy/ProfilePreview.h"
#include "online/network/ServerAddresses.h"
#include "services/promotion/BannerReward.h"
#include "services/promotion/LoadedGif.h"
#include "services/promotion/LoadedPromo.h"
#include "services/statistics/Statistics.h"
#include "state/player/Player.h"

FIELDS(BannerRouter, level, InstallRewards)

static constexpr std::string_view statePreference = "zarvo3", nameInPattern = "{0}";
// All tries for one picture, the first included.
static constexpr int imageAttempts = 4;
// A shorter answer counts as a failure, even if the request itself succeeded.
static constexpr size_t leastImageBytes = 100;
// Far above what any server lists: each entry is looked up among all.
static constexpr size_t mostGames = 1000;

// The list's document may replace it.
static std::string _baseFileURL = "/content/images/{0}";

// One of the router's downloads at a time.
static TaskGate& NetworkAccessSlim() {
    // Static, so that a router which follows another waits at the same gate.
    static TaskGate networkAccess;
    return networkAccess;
}

// Empty without a promotion server, and LoadConfig then starts nothing.
static std::string ConfigAddress() {
    const std::string service = ServerAddresses::Of(WebService::Promotion);
    if (service.empty()) return "";
    return Format("{0}/content/{1}/{2}/art3.json", service, CurrentBundle::Platform(), CurrentBundle::Identifier());
}

static std::string ImageAddress(const LoadedBase& promo) {
    const std::string name = promo.RemoteName();
    std::string address = ServerAddresses::Resolve(WebService::Promotion, _baseFileURL);
    // Puts the name in place of each "{0}": with the name a.jpg, "/content/images/{0}" ends in
    // "/content/images/a.jpg". The search goes on behind the inserted name, so a name that
    // contains "{0}" itself can't keep the loop running.
    for (size_t place = 0; (place = address.find(nameInPattern, place)) != address.npos; place += name.size())
        address.replace(place, nameInPattern.size(), name);
    return address;
}

void BannerRouter::OnWake() {
    // A second router goes before it subscribes to anything or replaces the instance.
    if (instance) return DestroyNow(&GetObject());
    Player::OnLevelUp.Add<&BannerRouter::OnPlayerLevelUp>(this);
    instance = this;
}

void BannerRouter::OnStart() {
    Deserialize();
    LoadConfig();
}

void BannerRouter::OnApplicationPause(bool paused) {
    if (paused) return;
    LoadConfig();
    CheckRewards();
}

bool BannerRouter::IsLevelReached() const { return Player::Current() && Player::Current()->Level() >= level; }

void BannerRouter::OnPlayerLevelUp() {
    if (!IsLevelReached()) return;
    // One call is enough: from this level on, FetchConfig calls LoadBanners itself after each new
    // list.
    Player::OnLevelUp.Remove<&BannerRouter::OnPlayerLevelUp>(this);
    LoadBanners();
}

void BannerRouter::SetInitialized() {
    // The flag is static and changes once, so OnInitialized is raised a single time in a run.
    if (!std::exchange(initialized, true)) OnInitialized();
}

// Its list

void BannerRouter::LoadConfig() {
    if (const std::string address = ConfigAddress(); !address.empty() && !_config)
        StartRoutine(_config, FetchConfig(address));
}

Routine BannerRouter::FetchConfig(std::string address) {
    constexpr int pause = 1000, pauseAfterFailure = 10'000;
    const TaskGate::Permit permit = co_await NetworkAccessSlim().Enter();
    co_await Milliseconds(pause);
    // The permit is kept through all tries, so pictures wait until a readable list has come. An
    // answer that arrives but can't be parsed is also asked for again after 10 seconds, only
    // without a log entry.
    for (;; co_await Milliseconds(pauseAfterFailure)) {
        const WebRequest answer = co_await WebRequest::Get(address);
        const JsonObject document = answer.Failed() ? nullptr : JsonObject::FromJson(answer.Text());
        if (document) {
            Deserialize(document);
            Serialize();
            // That routine has to wait at the gate until this one ends and gives up its permit.
            if (IsLevelReached()) LoadBanners();
            co_return;
        }
        if (answer.Failed() && Statistics::IsFirstWaveLog())
            Log::Error(Format("<color=blue>BR</color> Error loading Zarvo config {0}!\ntimeout: {1}\nisNetworkError: "
                              "{2}\nisHttpError: {3}\nresponseCode: {4}\nerror: {5}",
                              address, 0, answer.IsNetworkError(), answer.IsHttpError(), answer.Status(),
                              answer.Error()));
    }
}

void BannerRouter::Serialize() const {
    JsonArray games;
    for (size_t i = _games.size(); i-- > 0;) games.Add(_games[i]->Serialize());
    Preferences::SetText(statePreference, JsonObject{{"data", games}}.ToJson());
    Preferences::Save();
}

void BannerRouter::Deserialize() {
    if (Preferences::Has(statePreference)) Deserialize(JsonObject::FromJson(Preferences::GetText(statePreference)));
}

void BannerRouter::Deserialize(const JsonObject& document) {
    if (!document.Has("data")) return;
    // Serialize writes no "store", so a saved list doesn't bring an address with it.
    document.Read("store", _baseFileURL);
    const JsonArray listed = document.GetArray("data");
    if (listed.Count() == 0) return;

    // Percent serves as the mark for what is still listed. All go to 0, the listed games read
    // theirs anew, and whatever stays at 0 is removed. With games 1, 2 and 3 known and 2 and 4
    // listed with a share, 1 and 3 go, 2 is updated and 4 is added. A game listed with 0 goes as
    // well.
    for (GamePromo* game : _games) game->Percent = 0;
    // Entries without a readable game_id are passed over. The limit stops only new games; known
    // ones are still updated.
    for (const JsonValue& value : listed)
        if (int id; value.AsObject().Read("game_id", id))
            if (GamePromo* game = GetGame(id, _games.size() < mostGames)) game->Deserialize(value.AsObject());
    // Delete needs the games while the list still owns them, so it comes before erase_if.
    for (GamePromo* game : _games)
        if (game->Percent == 0) game->Delete();
    std::erase_if(_games, [](const Owned<GamePromo>& game) { return game->Percent == 0; });
}

// Null for an unknown id, unless create is set.
GamePromo* BannerRouter::GetGame(int id, bool create) {
    const auto known = std::ranges::find(_games, id, &GamePromo::GameID);
    if (known != _games.end()) return *known;
    return create ? _games.emplace_back(Make<GamePromo>(id)).Get() : nullptr;
}

// Their pictures

void BannerRouter::LoadBanners() {
    if (!ServerAddresses::Of(WebService::Promotion).empty()) StartRoutine(FetchBanners());
}

Routine BannerRouter::FetchBanners() {
    constexpr int pause = 1000;
    co_await Milliseconds(pause);
    const TaskGate::Permit permit = co_await NetworkAccessSlim().Enter();
    // Copied as Refs, so that the downloads outlast a change of the list; a game that is gone by
    // its turn is skipped.
    const std::vector<Ref<GamePromo>> games(_games.rbegin(), _games.rend());
    for (Ref<GamePromo> game : games) {
        if (!game) continue;
        const std::vector<Ref<LoadedBase>> missing = game->NotLoadedPromos();
        // Nothing missing counts as cached, so what waits for OnInitialized can start without a
        // download.
        if (missing.empty()) SetInitialized();
        for (Ref<LoadedBase> promo : missing) co_await FetchBanner(game, promo);
    }
    GCF::Collect();
}

// Tries up to four times to fetch and save one picture. A failed request waits twice 500
// milliseconds before the next try, a jpg that can't be decoded only once. The pause after a
// success spaces out the pictures.
Routine BannerRouter::FetchBanner(Ref<GamePromo> game, Ref<LoadedBase> promo) {
    constexpr int pause = 500;
    if (!promo) co_return;
    const std::string address = ImageAddress(*promo);
    bool done = false;
    for (int attempt = 1; attempt <= imageAttempts && !done; ++attempt) {
        const WebRequest answer = co_await WebRequest::Get(address);
        // The promo may have been deleted during the download.
        if (!promo) co_return;
        if (answer.Failed() || answer.Bytes().size() < leastImageBytes) {
            if (attempt == imageAttempts && Statistics::IsFirstWaveLog())
                Log::Error(Format("<color=blue>BR</color> promo {0}.{1} with URL:{2} load failed! Error: {3}",
                                  game ? game->Name : "", promo->Name, address, answer.Error()));
            co_await Milliseconds(pause);
        } else if (promo->format == PromoFormat::jpg) {
            if (std::optional<Bitmap> picture = answer.Picture()) {
                if (auto* still = dynamic_cast<LoadedPromo*>(promo.Get())) co_await still->Save(std::move(*picture));
                done = true;
            }
        } else if (auto* animated = dynamic_cast<LoadedGif*>(promo.Get())) {
            co_await animated->Save(answer.Bytes());
            done = true;
        }
        // Save waits as well, so the promo is checked once more before it is passed on by
        // reference.
        if (done && promo) OnFileLoaded(*promo);
        if (done) SetInitialized();
        co_await Milliseconds(pause);
    }
}

// What is shown

BannerRouter::Picked BannerRouter::GetRandom(PromoType type) {
    constexpr float reach = 0.75f;  // of the weights: those that were shown last are out of it, or nearly
    std::vector<GamePromo*> candidates;
    if (instance)
        for (GamePromo* game : instance->_games)
            if (game->PromoReady(type)) candidates.push_back(game);
    if (candidates.empty()) return {};

    // Those whose last showing is longest ago come first, and among equals the smaller share.
    // Times below 0 count as 0.
    std::ranges::stable_sort(candidates, {}, [](const GamePromo* game) {
        return std::pair(std::max<int64_t>(game->MinShownTime(), 0), game->Percent);
    });
    float target = 0;
    for (const GamePromo* game : candidates) target += float(game->Percent);
    // With shares 50, 30 and 20 in sorted order and a random value of 0.8, the target is 100 * 0.8
    // * 0.75 = 60. Taking off 50 leaves 10, taking off 30 goes below 0, so the second is picked.
    // The third would need a target of 80, but 75 is the highest. The check for the end keeps the
    // walk on the last candidate at the latest.
    target *= Random::Value() * reach;
    auto picked = candidates.begin();
    while ((target -= float((*picked)->Percent)) >= 0 && std::next(picked) != candidates.end()) ++picked;
    return {*picked, (*picked)->RandomPromo(type)};
}

BannerRouter::Picked BannerRouter::GetRandomBanner() {
    // Released before the pick, which may fall on the same promo again.
    if (_curBanner) _curBanner->UnTexture();
    const Picked picked = GetRandom(PromoType::lanscape);
    _curBanner = picked.promo;
    return picked;
}

void BannerRouter::Click(GamePromo* game, const LoadedBase* promo) {
    if (!game) return Log::Info("Empty file ");
    // Only the first click on a game that isn't installed is marked, saved and counted; without
    // this mark BannerReward pays nothing. The store or the app is opened on every click.
    if (!game->Rewarded && !game->Installed && !game->Clicked) {
        game->Clicked = true;
        if (instance) instance->Serialize();
        Statistics::SetEvent(StatEvent::BANNER_STORE, promo ? promo->Name : "");
    }
    ExternalAppTools::OpenAppOrLink(game->Bundle, game->StoreLink);
}

void BannerRouter::CheckRewards() { StartRoutine(_payment, PayRewards()); }

void BannerRouter::OnRewardSaved() {
    // Meant for the one save that holds the reward; later saves needn't write the list.
    Player::OnSaved.Remove<&BannerRouter::OnRewardSaved>(this);
    Serialize();
}

Routine BannerRouter::PayRewards() {
    constexpr int pause = 1000;
    // Waits at least one second, and then for as long as a preview is running.
    do co_await Milliseconds(pause);
    while (ProfilePreview::IsRunning());  // that farm may not be the one he keeps
    if (_games.empty()) co_return;
    const std::vector<Ref<GamePromo>> games(_games.begin(), _games.end());
    // True means that the payment is queued, not that it is done. This saves the Installed marks;
    // the Rewarded marks that Pay sets are written by OnRewardSaved.
    if (co_await BannerReward::TryReward(games, InstallRewards)) Serialize();
}
