#pragma once

#include "engine/scene/Component.h"

class Player;
class PlayerItems;
class ResourceIndicator;

// Keeps the ResourceIndicator of its object at a total of the local player's: a gain climbs in a few pulsing steps,
// a loss shows at once. An indicator that flying pieces drive has none of these.
class PlayerCounter : public Component {
    OBJECT(PlayerCounter, Component)
public:
    void OnWake() override;
    void OnDisable() override;

protected:
    virtual bool Counts(const PlayerItems& items, int id) const = 0;
    virtual double Total(const PlayerItems& items) const = 0;
    // The bar's maximum; none for a bar that knows its own.
    virtual std::optional<int> Limit(const PlayerItems&) const { return {}; }
    // After a change that was no gain.
    void Follow();

private:
    void OnLoadFinished(Player& player, bool first);
    void OnItemsUpdated(Player& player, int id, double difference);
    double ReadTotal();
    Routine Climb();

    Ref<ResourceIndicator> indicator;
};
