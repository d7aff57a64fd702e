#pragma once

#include "engine/object/Callback.h"
#include "engine/system/Json.h"
#include "services/ads/AdManagerBase.h"
#include "services/ads/FilteredAdSettings.h"

class Player;

// How many videos one tag gets on a game day.
struct AdTagSettings {
    RECORD(AdTagSettings)

    std::string tag;
    bool unlimited = false;
    int showsPerDay = 3;

    int ShowsLeft() const { return unlimited ? INT_MAX : showsLeft; }
    int showsLeft = 0;
};

// Rewarded videos, asked for under a tag of the feature's choice. A tag with a row of its own has a number of videos a
// day; all others share a pool that refills with time. The first manager works, later ones leave.
class AdsVostek : public AdManagerBase {
    OBJECT(AdsVostek, AdManagerBase)
public:
    static inline Event<> OnVideoReady;
    // Whether the reward was earned, the tag and the network.
    static inline Event<bool, const std::string&, const std::string&> OnVideoShown;
    // The reason and the network.
    static inline Event<const std::string&, const std::string&> OnVideoError;
    // Certain totals of videos that were shown.
    static inline Event<int> OnTotalAdsWatched;
    // Rules that may raise the flag: the tag's reward is then given without a video, when there is none.
    static inline Event<bool&, std::string_view> AllowSkipVideos;

    // Whether one may be offered now. It may start loading; it is cheap enough to be asked in every frame.
    static bool RewardVideoReady(std::string_view tag);
    // The reward is granted only when the answer is true. It comes at once when there is no video. Limits aren't
    // checked here: callers ask RewardVideoReady first.
    static void ShowRewardVideo(Callback<bool> onComplete, std::string_view actionID);
    // INT_MAX when there is no limit.
    static int GetLeftCount(std::string_view adTag);
    // What the count is at most.
    static int GetPoolSize(std::string_view adTag);
    static bool IsVideoSkipEnabled(std::string_view actionID);
    // The tag of the video that plays; empty when none does.
    static const std::string& LastAction() { return lastAction; }

    void OnWake() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    bool UnlimitedAds() const;
    int PoolSize() const;
    int CoolDownTime() const;
    int CurrentPool() const;
    void SetCurrentPool(int value);
    AdTagSettings* FindTag(std::string_view tag);
    bool IsWithinLimit(std::string_view tag);

    void Show(Callback<bool> onComplete, std::string_view actionID);
    void Watched(bool isOK, const std::string& network);
    void CountView();

    void CreateSources();
    void Loaded();
    void LoadAds() override { LoadVideo(); }
    void LoadVideo();
    Routine PollReadiness();

    void Refill();
    JsonObject Save(const Player& player);
    void Load(const Player& player, const JsonObject& saved);

    static inline Ref<AdsVostek> instance;
    static inline std::string lastAction;

    bool unlimited = false;
    int minLevel = 0;
    Expression cooldownTimeExp, poolSizeExp;  // of "S", the spending power, and "L", the level
    std::vector<FilteredAdSettings> filteredSettings;
    std::vector<AdTagSettings> tagSettings;
    std::vector<int> customEventPoints{1, 5, 10, 15, 20, 25, 30, 40, 50};

    // The pool holds what it held at lastShow, and what has come back since.
    int64_t lastShow = 0;
    int storedPool = 0;
    int totalViews = 0;

    bool isRequested = false;  // also by a caller that wants no answer
    Callback<bool> lastRequest;
    RoutineHandle readinessPoll;
};
