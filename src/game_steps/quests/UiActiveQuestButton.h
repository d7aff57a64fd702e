#pragma once

#include "engine/object/Listening.h"
#include "ui/lists/GUIItem.h"

namespace Engine {
class Button;
class ClipPlayer;
class Image;
class Text;
}
class QuestActions;
class QuestActionsOrder;
class QuestLogic;
class ResourceIndicator;

// A running quest on the main display. Its marks tell that it is new, has moved on, or is done; a tap opens its window.
// Once its reward is claimed it leaves, by the clip "HideAnimation", whose end calls HideAnimEnd.
class UiActiveQuestButton : public GUIItem {
    OBJECT(UiActiveQuestButton, GUIItem)
public:
    using GUIItem::Init;
    void Init(QuestActionsOrder& order, bool isNew);
    void Deinit() override;

    QuestActionsOrder* QuestOrder() const { return _questActionsOrder; }
    // All that its stages ask for is done; the reward may still wait.
    bool IsComplete() const;
    // What one of them asks for is there.
    bool IsReady() const;

    void ShowDone();
    void ShowNew();
    void ShowUpdate();
    void ShowReady(bool ready);
    void HideIndicators();
    void HideAllIndicators();

    // While it holds, the list isn't built anew.
    bool IsPlayAnim() const { return isPlayAnim; }
    void SetIsPlayAnim(bool value) { isPlayAnim = value; }
    void HideAnim();
    void HideAnimEnd();

    void OnEnable() override;
    void OnDisable() override { isPlayAnim = false; }

private:
    void OnClick();
    void OnProgress(QuestActions* stage, QuestLogic& moved);
    void OnReady(QuestActions* stage, QuestLogic&, bool);
    bool IsRunning(const QuestActions* stage) const;
    Routine Check();
    void LeaveList();
    void HideMarks();

    Ref<Image> image;
    Ref<Button> button;
    Ref<ResourceIndicator> indicatorDone, indicatorUpdate;
    Ref<Text> updateText;
    Ref<SceneObject> indicatorNew, shineAnimation;
    Ref<ClipPlayer> anim;

    Ref<QuestActionsOrder> _questActionsOrder;
    bool isPlayAnim = false;
    RoutineHandle checking;
    Listening heard{this};
};
