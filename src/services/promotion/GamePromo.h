#pragma once

#include "services/promotion/LoadedBase.h"

// Another game that is promoted in this one.
class GamePromo : public Object {
    OBJECT(GamePromo, Object)
public:
    using Files = std::vector<Owned<LoadedBase>>;

    explicit GamePromo(int id = 0) : GameID(id) {}

    std::string Bundle;  // its package
    std::string StoreLink, Name;
    uint8_t Percent = 0, Mode = 0;  // Percent is the weight in a pick
    int GameID = 0;
    Files _files;
    // On the device; its reward was paid; clicked before it was on the device.
    bool Installed = false, Rewarded = false, Clicked = false;

    // When one of its pictures was last picked, on the game clock; 0 before.
    int64_t MinShownTime() const { return _lastShowTime; }
    // It has a cached picture of that type.
    bool PromoReady(PromoType type) const { return !ReadyPromos(type).empty(); }
    // Any of those, or none. It counts as shown.
    LoadedBase* RandomPromo(PromoType type);
    std::vector<Ref<LoadedBase>> NotLoadedPromos() const;
    // It may still earn the reward for its installation.
    bool CanBeRewarded() const;

    // With its pictures.
    void Delete();

    JsonObject Serialize() const;
    void Deserialize(const JsonObject& json);
    // What the list omits goes; with no list, all goes, though the cached pictures stay.
    static void UpdatePromo(Files& files, const JsonArray& listed);

private:
    std::vector<LoadedBase*> ReadyPromos(PromoType type) const;

    int64_t _lastShowTime = 0;
};
