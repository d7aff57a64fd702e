#pragma once

#include "engine/scene/Component.h"
#include "quests/orders/QuestInfo.h"

namespace Engine {
class Button;
class Text;
}
class Slider;

// The time until a post desk's next order can be had. It can be ended for gems.
class UIQuestProgressBar : public Component {
    OBJECT(UIQuestProgressBar, Component)
public:
    void Init(const SharedOrder& quest, int index);
    void SetProgress(int64_t end);
    void SpeedUp();
    void SetActive(bool value) { GetObject().SetActive(value); }

private:
    Routine UpdateProgress();

    Ref<Text> timeText, priceText;
    Ref<Slider> slider;
    Ref<Button> speedUpButton;

    SharedOrder questInfo;
    float max = 0;      // the seconds of the whole wait,
    int64_t delta = 0;  // and those left
    double price = 0;
    RoutineHandle updating;
};
