#pragma once

#include "engine/object/Listening.h"
#include "quests/steps/TutorialStage.h"

class Achievement;
class AchievementLine;
class IPooledScrollPanelItem;
class UIAchievementInterface;

// Waits until an achievement can be claimed, and points at the button for it. The pointer follows the list as it
// scrolls, until the script or the window ends.
class TutorialActionAchievementSelect : public TutorialAction {
    OBJECT(TutorialActionAchievementSelect, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/SelectAchievement";

protected:
    void Begin() override;

private:
    void CheckReady();
    void CheckVisible();
    void PointAt(AchievementLine* line);
    void StopPointing();

    Ref<Achievement> achievement;
    Ref<UIAchievementInterface> wnd;
    Ref<AchievementLine> selectedLine;
    Ref<SceneObject> selectedButton;
    Ref<TutorialBase> root;
    Listening pointing{this};
};
