#pragma once

#include "state/items/ItemDynamic.h"
#include "world/areas/AreaInfoController.h"

// The terms follow from formulas of S, the area's own cells; C, how many areas are open or paid for; and T, the cells
// that the player has paid for. A reward knows only S.
class AreaInfoBySize : public AreaInfoController {
    OBJECT(AreaInfoBySize, AreaInfoController)
public:
    static float TotalSpaceUnlocked();

    std::optional<std::string> GetAreaUnlockable(const Area& area) const override { return MissingCondition(area); }
    Items GetAreaPrice(const Area& area, const Items& customPrice) const override;
    Items GetAreaReward(const Area& area, const Items& customReward) const override;
    int GetAreaUnlockTime(const Area& area, int customTime) const override;

private:
    static std::array<Expression::Arg, 3> ArgumentsFor(const Area& area);

    std::vector<ItemDynamic> areaPrice, areaReward;
    Expression UnlockTime = "(S + T/50) * 180";
};
