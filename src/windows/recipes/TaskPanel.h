#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Listening.h"
#include "engine/scene/Component.h"
#include "windows/parts/ShownPrice.h"

namespace Engine {
class Animator;
class Button;
class Image;
class Text;
}
class ComponentJobQueueData;
class EntityJob;
class GUIList;
class Slider;

// A production queue inside a window: the running job with its time and its speed-up, the waiting places, and the
// offer of one more. Its window opens and closes it, and calls Init or Refresh when the jobs have changed.
class TaskPanel : public Component {
    OBJECT(TaskPanel, Component)
public:
    void Open();
    void Close();
    // Without the two functions, places are sold by the queue's own prices.
    void Init(ComponentJobQueueData& queue, std::function<bool()> canBuy = {}, Callback<> onPurchase = {});
    void Refresh();

    void SetTimer();
    void RefreshTimer();
    void SpeedUp();
    void BuySlot();
    void OnBuySlotDefault();

    void OnLoaded() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void Follow(ComponentJobQueueData* queue);
    EntityJob* RunningJob() const;
    void ShowVideoOffer();
    void ShowRunningJob();
    void ShowPlaces();
    void InitSlotUp();
    int NextSlotPrice() const;
    double SpeedUpPrice() const;
    void SpeedUpByVideo();
    Callback<> FinishingOfRunningJob();
    void ClockTick() { SetTimer(); }
    void PlayBonusEffect(ComponentJobQueueData& queue, EntityJob& job);

    Ref<Text> titleText, EmptyText;
    Ref<Image> CurrentJobImage;
    Ref<Text> CurrentJobCountText, TimerText;
    Ref<Slider> progress;        // optional
    Ref<GUIList> SlotItemsList;  // of TaskItems

    Ref<Button> SpeedUpButton;
    Ref<Text> boostPrice;
    Ref<Image> SpeedupPriceIcon;
    Ref<Button> adsSpeedUpButton;  // optional, as its panel is
    Ref<SceneObject> adsSpeedButtonPanel;
    std::string adsTag;

    // For the booster that shortens recipes.
    Color bonusColor;
    Ref<Animator> bonusEffect;
    Ref<Text> bonusText;

    Ref<ComponentJobQueueData> jobData;
    Listening heard{this}, production{this};  // the second, of that queue
    std::function<bool()> canBuySlot;
    Callback<> onSlotPurchase;
    Ref<EntityJob> shownJob;
    ShownPrice shownPrice{0.1};
    Color timerColor;
};
