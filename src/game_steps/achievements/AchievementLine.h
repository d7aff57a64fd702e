/*
 * A list row that a pooled scroll panel can use again for other achievements. SetData has to come
 * before OnShow, which draws from the stored data; the achievement and callback then stay in the
 * row until the next Init replaces them.
 */
#pragma once

#include "engine/object/Callback.h"
#include "ui/lists/GUIItem.h"
#include "ui/scrolling/IPooledScrollPanelItem.h"

namespace Engine {
class Button;
class Image;
class Text;
}
class Achievement;
class GUIList;
class Slider;
class TweenScaleMulti;

// An achievement in the window's list, with the button that claims its current rung.
class AchievementLine : public GUIItem, public IPooledScrollPanelItem {
    OBJECT(AchievementLine, GUIItem)
public:
    struct Info {
        // The leading colons name the class, since the member bears the same name.
        Ref<::Achievement> Achievement;
        Callback<> CheckDone;  // after a claim
    };

    using GUIItem::Init;
    // This would hide the base's Init(), which it calls first; hence the using-declaration.
    void Init(Achievement& achievement, Callback<> action);
    void TakeRewards();
    Achievement* Shown() const;
    Button* TakeRewardButton() const;

    RowData Data() const override { return data; }
    void SetData(RowData value) override { data = std::move(value); }
    void OnShow() override;
    // Nothing is let go here, so Shown() still names the last achievement until the row is filled
    // again.
    void OnHide() override {}

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void ShowReward(const Achievement& achievement);
    void ShowProgress(const Achievement& achievement);

    Ref<Text> achievementTitle, achievementDescription, scoreCount;
    Ref<Image> icon;
    Ref<Button> takeRewardButton;
    Ref<Slider> progressSlider;
    Ref<SceneObject> progressPanel;
    Ref<GUIList> rewardList;
    std::vector<Ref<Image>> medals;  // one for each rung
    Ref<Image> tickDone;

    Ref<Achievement> myAchieve;
    Callback<> checkDone;
    // Made in OnWake; OnEnable relies on it.
    Ref<TweenScaleMulti> tweener;
    RowData data;
};
