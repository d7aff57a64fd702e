#pragma once

#include "engine/object/Listening.h"
#include "ui/requests/GUIController.h"
#include "ui/windows/EntityWindowBase.h"
#include "ui/windows/ITargetedWindow.h"
#include "windows/parts/ShownPrice.h"

namespace Engine {
class Animator;
class Button;
class Frame;
class Text;
}
class MassSpeedUpOffer;
class Slider;
class TapTapOffer;

// Tells how long a job or another timer still runs, and offers to end it at once. Of several queues it shows one, and
// also offers to end all their jobs, at a discount or for a video. It closes when what it shows is over.
class UIProgressInterface : public EntityWindowBase, public ITargetedWindow {
    OBJECT(UIProgressInterface, EntityWindowBase)
public:
    // Those that are none, gone or idle are passed over.
    using Queues = GUIController::Jobs;

    // Each tells whether it now shows what was asked for; without a running job it closes. An open window turns to
    // the new queues. It shows the job that ends first with autoMainTarget, else the first in the list.
    using EntityWindowBase::Open;
    bool Open(EntityBase* entity) override;
    bool Open(const std::vector<EntityBase*>& entities, bool autoMainTarget);
    bool Open(const Queues& queues, bool autoMainTarget);
    // A timer that ends at that second of the game clock; refused while the window is open. Without an action it
    // can't be sped up, and without a price function it costs what its time does.
    bool Open(int64_t finishTime, int length, const std::string& name, const Callback<>& action = {},
              const GUIController::SpeedUpPrice& price = {});

    // False when the player can't pay. Otherwise it goes on to select the next busy one of its sort.
    static bool TrySpeedUp(ComponentJobQueueData* queue);

    std::vector<Ref<EntityBase>> GetTargets() const override;
    void RefreshTimer();
    // Tells how much time the animals' booster saves; the second form only for one of the targets.
    void PlayBonusEffect();
    void PlayBonusEffect(EntityBase* entityForEffect);

    void OnWake() override;

protected:
    void OnClose() override;

private:
    void CallOpen(EntityBase* entity, bool /*autoMain*/) { Open(entity); }
    void CallOpenQueues(const Queues& queues, bool autoMain) { Open(queues, autoMain); }
    void CallOpenWith(const Queues& queues, WindowSettings custom, bool autoMain);
    void CallOpenTimer(Object*, int64_t finishTime, int length, const std::string& name, const Callback<>& action,
                       const GUIController::SpeedUpPrice& price, const GUIController::TapTapSpeedUp&);
    void CallBonusEffect(EntityBase* entity) { PlayBonusEffect(entity); }

    void Subscribe(const Queues& queues);
    void Unsubscribe();
    void RefreshFirstJob();
    void JobBegin();
    void OnLanguageChanged();
    void JobUpdate();
    void JobFinish();
    Routine RTimer();

    void PlacePanel();
    void ShowTitle(const std::string& title);
    void ShowBooster(const EntityBase* entity);
    void ShowTime(int seconds, bool instant);
    void SetProgress(int seconds, bool instant);
    double SpeedUpPrice(int seconds) const;

    void OnSpeedUpClick();

    Ref<Text> titleText;
    Ref<SceneObject> titlePanel;
    Ref<Frame> mainPanel;
    Vector2 secondaryPosition{0}, portraitSecondaryPosition{0};  // beside another window
    Vector2 portraitPosition{0};  // alone on an upright screen, clear of the corners' buttons
    Ref<Animator> bonusEffect;
    Ref<Text> bonusText;
    Ref<Slider> slider;
    Ref<Text> timeText;
    Ref<Button> speedUpButton;
    Ref<SceneObject> priceIcon;
    Ref<Text> priceText;
    Ref<MassSpeedUpOffer> massSpeedupPanel;
    Ref<TapTapOffer> tapTapOffer;
    Ref<SceneObject> collectionLabel;

    WindowSettings defaultWindowSettings = WindowSettings::Normal;
    Vector2 normalPosition{0}, presentPosition{0};
    int max = 60;  // the seconds of the whole bar
    ShownPrice shownPrice{0.01};

    Queues jobsData;
    Ref<ComponentJobQueueData> firstJob;
    Listening production{this};  // of that queue
    bool autoMainTarget = true;

    // Of a timer that is no job.
    int64_t finishTimeCached = 0;
    Callback<> onSpeedUp;
    GUIController::SpeedUpPrice speedUpPrice;
};
