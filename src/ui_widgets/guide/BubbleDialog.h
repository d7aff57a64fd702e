#pragma once

#include "camera/bubbles/Bubble.h"
#include "engine/ui/PointerEvent.h"

namespace Engine {
class ClipPlayer;
class Frame;
class Text;
}
class BubbleNode;
class EntityBase;
class EntityData;
class ITutorialStageController;

// A line of a script, in a bubble over the one who speaks. It closes when the run of its owner ends, however that does.
class BubbleDialog : public Bubble, public IClickHandler {
    OBJECT(BubbleDialog, Bubble)
public:
    // Those that exist, the oldest first.
    static const std::vector<Ref<BubbleDialog>>& Opened() { return opened; }
    // Who speaks: the target if it is made from that template, else the active player's first that is, else the target.
    static EntityBase* GetTarget(EntityBase* target, const SceneObject* speaker);
    // The speaker can't stand on the map, so his portrait speaks, and not whatever the script points at.
    static bool IsMetOnlyInWindows(const EntityData* speaker);

    // In the bubble that is there already, or a new one. With the button, a tap on the bubble closes it. The action
    // runs however the line ends, also when another replaces it. Null without a target, or without the guide's window.
    static BubbleDialog* Show(EntityBase* target, ITutorialStageController* owner, std::string text,
                              bool closeOnAnyClick = false, bool showButton = false, Callback<> onNext = {});
    static BubbleDialog* Show(BubbleNode* node, ITutorialStageController* owner, std::string text,
                              bool closeOnAnyClick = false, bool showButton = false, Callback<> onNext = {});
    // Closes the owner's and those of nobody; with none, all.
    static void Hide(const ITutorialStageController* owner);
    using Bubble::Hide;

    void Init(ITutorialStageController* owner, std::string text, bool closeOnAnyClick, bool showButton,
              Callback<> onNext);
    ITutorialStageController* OwnerTutorial() const;
    void SetOwnerTutorial(ITutorialStageController* owner);
    void Close();
    // The end of the clip "Hide" calls it.
    void AnimatorFinish();

    void OnPointerClick(PointerEvent& event) override;
    void OnWake() override { opened.push_back(this); }
    void OnEnable() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    static BubbleDialog* Find(BubbleNode* node);
    void RunNext() { std::exchange(nextAction, {})(); }
    void CloseWith(ITutorialStageController& owner);
    void CloseOnAnyClick() { Close(); }
    float DesiredPosition() const;
    void SetPosition(float value);

    static inline std::vector<Ref<BubbleDialog>> opened;

    Ref<Engine::Text> Text;
    Ref<ClipPlayer> Anims;
    Ref<SceneObject> NextButton;  // only its picture: the whole bubble takes the tap
    Ref<Engine::Raycaster> Raycaster;
    Ref<SceneObject> CameraTarget;  // optional
    Ref<Frame> MoveableBubble;      // slides sideways, to stay on the screen
    float kCenterForce = 3;

    Callback<> nextAction;
    Ref<ITutorialStageController> ownerTutorial;
    bool isClosing = false;
    float currentPos = 0;  // from -0.5 at the screen's left edge to 0.5
};
