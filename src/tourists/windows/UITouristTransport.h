#pragma once

#include "engine/object/Listening.h"
#include "ui/windows/WindowBase.h"
#include "windows/parts/ShownPrice.h"

namespace Engine {
class Button;
class Text;
}
class ComponentJobQueueData;
class EntityJob;
class EntityTouristController;
class LocalizedText;

// When the next train comes, and how many tourists it brings. It opens only where there is a tourist centre.
class UITouristTransport : public WindowBase {
    OBJECT(UITouristTransport, WindowBase)
public:
    void Upgrade(EntityTouristController& centre);

protected:
    bool TryOpen() override;
    void OnOpen() override;
    void OnClose() override;

private:
    void ShowCapacity();
    void OnUpgraded(int /*level*/) { ShowCapacity(); }
    void ShowCountdown(bool isRunning);
    void RefreshTimer(ComponentJobQueueData& queue, EntityJob& job);
    void OnFinish(ComponentJobQueueData&, EntityJob&) {
        if (IsOpened()) Close();
    }
    Routine FollowTrain();
    void SpeedUp();

    Ref<SceneObject> countdown;
    Ref<LocalizedText> arriving;  // in its place while no countdown runs
    Ref<Text> timer;
    Ref<Button> speedUpButton;
    Ref<SceneObject> speedUpPriceIcon;
    Ref<Text> speedUpPrice, currentCapacity;
    Ref<Button> upgradeButton;

    Ref<EntityTouristController> ctrl;  // while it is open
    ShownPrice shownPrice{0};
    Listening heard{this};
};
