#pragma once

#include "engine/object/TaskGate.h"
#include "engine/scene/Component.h"
#include "services/promotion/GamePromo.h"
#include "state/items/Item.h"

// Promotes other games in this one: it keeps the list of them with their pictures up to date, picks what is shown,
// and rewards the player who installs one that he has clicked. What it knows outlasts the program.
// It reads the player's level, so it starts after the first load. Only one works at a time.
class BannerRouter : public Component {
    OBJECT(BannerRouter, Component)
public:
    // Both are none when nothing of that type is cached.
    struct Picked {
        Ref<GamePromo> game;
        Ref<LoadedBase> promo;
    };

    static BannerRouter* Instance() { return instance; }
    // A picture is known to be cached; it stays so.
    static bool Initialized() { return initialized; }
    static inline Event<> OnInitialized;
    static inline Event<LoadedBase&> OnFileLoaded;

    // Weighted, and those that were shown last rarely come again.
    static Picked GetRandom(PromoType type);
    // It frees the one before.
    static Picked GetRandomBanner();
    static Picked GetRandomIcon() { return GetRandom(PromoType::icon); }
    static void Click(GamePromo* game, const LoadedBase* promo);

    const ItemList& GetInstallRewards() const { return InstallRewards; }
    const std::vector<Owned<GamePromo>>& Games() const { return _games; }

    // Unless that is under way. A server that doesn't answer is asked again until it does.
    void LoadConfig();
    // The missing pictures of all games.
    void LoadBanners();
    void CheckRewards();
    void OnRewardSaved();

    void Serialize() const;
    void Deserialize();
    // Brings the games up to date; what the player has earned with them stays. An empty list changes nothing.
    void Deserialize(const JsonObject& document);
    GamePromo* GetGame(int id, bool create = false);

    void OnWake() override;
    void OnStart() override;
    void OnApplicationPause(bool paused) override;

private:
    void OnPlayerLevelUp();
    bool IsLevelReached() const;
    static void SetInitialized();

    // Routines, so that they end with the router, and leave the network to the next one.
    Routine FetchConfig(std::string address);
    Routine FetchBanners();
    Routine FetchBanner(Ref<GamePromo> game, Ref<LoadedBase> promo);
    Routine PayRewards();

    static inline Ref<BannerRouter> instance;
    static inline bool initialized = false;
    static inline Ref<LoadedBase> _curBanner;

    int level = 5;  // from which on pictures are fetched
    ItemList InstallRewards;

    std::vector<Owned<GamePromo>> _games;
    RoutineHandle _config, _payment;
};
