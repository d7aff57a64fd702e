#pragma once

#include "engine/object/Event.h"
#include "engine/scene/Component.h"

class Player;

// The offerwall: what the player earns there, he gets as gems. On a timer it can also show a video of the service.
class TapjoyVostek : public Component {
    OBJECT(TapjoyVostek, Component)
public:
    // Whether the offerwall has something to show to this player; whoever leads there shows his button only then.
    static bool OffersCached();
    static void ShowOffers();
    // OffersCached may answer otherwise now.
    static inline Event<> OnOffersChanged;

    bool IsConnected() const { return isConnected; }

    void OnWake() override;
    void OnApplicationPause(bool paused) override;

private:
    void Connect();
    void ConnectAgain();
    void Init();
    void OnPlayerLoaded(Player& player, bool first);
    void OnLevelUp();

    void CheckPlacementsReady();
    void RefreshPlacements();

    void OnCredit(const std::string& currency, int amount);
    void addItems(int amount);
    void AskForBalanceLater();

    void TryLaunchVideo();
    void ShowVideo();

    static inline Ref<TapjoyVostek> instance;

    int minLevel = 5;
    std::string OfferWallPlacementName = "Default", VideoPlacementName = "Banner";
    int VideoCooldown = 360;

    bool isSetUp = false, useOfferWall = false, useVideo = false, isConnected = false;
    // The placements that were made; empty for none.
    std::string offers, video;
    RoutineHandle pendingConnect, pendingRefresh;
    int64_t lastRefresh = 0, lastTimeAdd = 0;
    float timer = 180;  // until the next video
};
