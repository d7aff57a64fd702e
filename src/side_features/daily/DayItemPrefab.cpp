/*
 * Fills one row of a daily reward list from values its caller has worked out, and keeps the day
 * and reward for later reading. Show sets the texts and marks and picks a single mode, which
 * SetMode hands to the switcher. It leaves the panel's visibility to SetActive.
 */
#include "side_features/daily/DayItemPrefab.h"

#include "core/language/ExLocalization.h"
#include "core/language/Language.h"
#include "core/text/ShortNumbers.h"
#include "engine/object/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/switching/ModeSwitcher.h"
#include "state/items/ItemData.h"

FIELDS(DayItemPrefab, countText, dayText, nameText, rewardImage, decor, tick, activePanel, modeSwitcher)

void DayItemPrefab::Show(int day, int currentDay, const Item& reward, bool isCollected, bool, bool isLastDay,
                         bool isVipPrize) {
    Init();
    myDay = day;
    myReward = reward;
    countText->SetText(ToStringShortened(reward.Count()));
    // A reward without an icon leaves the picture as it was.
    if (Sprite* icon = reward.Icon()) rewardImage->SetSprite(icon);
    if (nameText) nameText->SetText(reward.Data() ? ExLocalization::CapitalLocalize(reward.Data()->Name()) : "");
    // Days count from 0, so day 0 is told as 1.
    dayText->SetText(Language::Get("stday", day + 1));
    tick->SetActive(isCollected);
    decor->SetActive(day >= currentDay);
    // The first match wins. A collected day is Take even if it is today's, and a last day with a
    // VIP prize is VIPDay, not LastDay.
    SetMode(isCollected         ? DayModes::Take
            : day == currentDay ? DayModes::CurrentDay
            : isVipPrize        ? DayModes::VIPDay
            : isLastDay         ? DayModes::LastDay
                                : DayModes::FutureDay);
}

void DayItemPrefab::SetMode(DayModes value) {
    _mode = value;
    modeSwitcher->SetMode(value);
}

void DayItemPrefab::SetActive(bool value) { activePanel->SetActive(value); }
Frame& DayItemPrefab::GetFrame() const { return *GetComponent<Frame>(); }
