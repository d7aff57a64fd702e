#pragma once

#include "core/language/StringLocale.h"
#include "world/areas/AreaInfoController.h"

// The n-th area that the player pays for has the terms of the n-th row, whichever area it is. The last row serves all
// beyond. By the time that a reward is paid the next row is current: so an area pays the Rewards of the row below.
class AreaInfoByOrder : public AreaInfoController {
    OBJECT(AreaInfoByOrder, AreaInfoController)
public:
    struct UnlockInfo {
        RECORD(UnlockInfo)
        int Level = 0, UnlockTime = 0;
        ItemList Price, Rewards;
    };

    StringLocale LevelNeededTag = "Level_needed";
    // An empty slot is a free row.
    std::vector<std::optional<UnlockInfo>> OrderedInfo{std::nullopt};

    const UnlockInfo* CurrentInfo() const;

    std::optional<std::string> GetAreaUnlockable(const Area& area) const override;
    Items GetAreaPrice(const Area& area, const Items& customPrice) const override;
    Items GetAreaReward(const Area& area, const Items& customReward) const override;
    int GetAreaUnlockTime(const Area& area, int customTime) const override;

private:
    Items CurrentList(ItemList UnlockInfo::*list, const Items& custom) const;
};
