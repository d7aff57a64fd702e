#pragma once

#include "engine/scene/Component.h"
#include "state/items/Item.h"

class Area;

// The terms on which areas are opened. A scene names its own as the AreaManager's CustomController.
class AreaInfoController : public Component {
    OBJECT(AreaInfoController, Component)
public:
    using Items = std::optional<ItemList>;

    // Why it can't be opened now, in the player's language; none when nothing stands in the way.
    virtual std::optional<std::string> GetAreaUnlockable(const Area& area) const = 0;
    virtual Items GetAreaPrice(const Area& area, const Items& customPrice) const = 0;
    virtual Items GetAreaReward(const Area& area, const Items& customReward) const = 0;
    // In seconds.
    virtual int GetAreaUnlockTime(const Area& area, int customTime) const = 0;

protected:
    // By the area's own level and its neighbours.
    static std::optional<std::string> MissingCondition(const Area& area);
    static bool HasAny(const Items& items) { return items && !items->empty(); }
};
