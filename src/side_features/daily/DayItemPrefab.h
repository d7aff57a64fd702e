#pragma once

#include "state/items/Item.h"
#include "ui/lists/GUIItem.h"

namespace Engine {
class Frame;
class Image;
}
class ModeSwitcher;

// One day of a run of daily rewards.
class DayItemPrefab : public GUIItem {
    OBJECT(DayItemPrefab, GUIItem)
public:
    enum class DayModes : uint8_t { Take, NotTake, CurrentDay, FutureDay, VIPDay, LastDay };

    // Days count from 0; the current one is today.
    void Show(int day, int currentDay, const Item& reward, bool isCollected, bool isBonus, bool isLastDay,
              bool isVipPrize);

    DayModes Mode() const { return _mode; }
    void SetMode(DayModes value);
    int Day() const { return myDay; }
    const Item& Reward() const { return myReward; }
    // Whether its panel is shown.
    void SetActive(bool value);
    Frame& GetFrame() const;

private:
    Ref<Text> countText, dayText, nameText;
    Ref<Image> rewardImage;
    Ref<SceneObject> decor, tick, activePanel;
    Ref<ModeSwitcher> modeSwitcher;

    DayModes _mode = DayModes::FutureDay;
    int myDay = 0;
    Item myReward;
};
ENUM(DayItemPrefab::DayModes, Take, NotTake, CurrentDay, FutureDay, VIPDay, LastDay)
