#pragma once

#include "engine/ui/PointerEvent.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Button;
class Frame;
class Text;
}
class BubbleDialog;
class EntityBase;
class ITutorialStageController;
class MobPrefabPool;

// The panel from which a character speaks, a line at a time: beside a portrait, or with a tail toward a unit on the
// map. A close that isn't forced waits two frames, and a new line calls it off.
class UITutorialInterface : public WindowBase, public IClickHandler {
    OBJECT(UITutorialInterface, WindowBase)
public:
    // Top and Bottom slide sideways with the unit that speaks.
    enum class TutorialPosition : int32_t {
        TopLeft,
        TopRight,
        BottomLeft,
        BottomRight,
        OverHead,
        Top,
        Bottom,
        BottomCommon
    };

    static inline Event<UITutorialInterface&> onTutorialOpen, onTutorialClose;
    // Raised once, after the line's own action.
    Event<> OnNext;

    // The action brings the Next button, and runs however the line ends, also when another replaces it. A tap
    // elsewhere ends the line with closeOnAnyClick, and with forceButton when there is no action. The speaker is an
    // entity, an entity kind or a character's template.
    static void Show(std::string text, Callback<> onNext = {}, TutorialPosition position = TutorialPosition::TopLeft,
                     bool forceButton = false, Object* mob = nullptr, bool closeOnAnyClick = false);
    // A weak one spares a line that was shown in this frame.
    static void Hide(bool weak = false);
    // The line that is shown now goes when that run ends, however it does; a later line stays.
    static void HideWith(ITutorialStageController& run);
    static bool IsOpen();
    // What the panel covers, in pixels; nothing while it is away.
    static Rect Covered();
    // The lower edge of something that keeps clear of the panel, or of another cover: over its upper edge, or below the
    // lower one if that is nearer or the only way within the room. All in pixels.
    static float HeightClear(const Rect& area, const Rect& room) { return HeightClear(area, room, Covered()); }
    static float HeightClear(const Rect& area, const Rect& room, const Rect& cover);
    // While another window needs the room.
    static void StepAside(bool isAside);
    // Whether a speech bubble would be seen: no window is open but secondary ones and this one, which closes late.
    static bool IsMapInSight();
    static BubbleDialog* DialogBubblePrefab();
    static Button* NextButton();

    // One talks at a time, and only out of standing idle.
    static void StartMobTalking(const EntityBase* entity);
    static void StartMobTalking(Animator* animator);
    static void StopMobTalking();

    TutorialPosition Position() const { return position; }
    void SetPosition(TutorialPosition value);
    // With none it goes back to the portrait.
    void AttachTail(SceneObject* target);
    void NextStep();
    void CloseCancel() { closeRoutine.Stop(); }

    void OnWake() override;
    void OnPointerClick(PointerEvent&) override;

protected:
    void OnOpen() override;
    bool TryClose() override;
    void OnClose() override;

private:
    // What waits for the end of a line.
    struct Pending {
        void operator()() const { action(), listeners(); }
        Callback<> action;
        Event<> listeners;
    };

    Pending TakePending() { return {std::exchange(nextAction, {}), std::exchange(OnNext, {})}; }
    void SetClosesOnTap(bool value);
    void SetCaption(bool isCaption);
    void OnClick() { Close(); }
    // While a script waits for a certain touch, others seem to do nothing.
    void OnTapRefused();
    Routine Nod();
    void OnInterfaceClick(const SceneObject& clicked);
    void CheckWindow(WindowBase& window);
    void ShowSpeaker(Object* mob);
    void PointTailAt(const SceneObject& target, float seconds);
    Routine FollowWithTail(Ref<SceneObject> target);
    void BeginClosing();
    Routine CloseLater();

    static inline Ref<UITutorialInterface> instance;
    static inline Ref<Animator> activeUnit;
    static inline int32_t activeAnimation = 0;

    Ref<Button> nextButton;
    Ref<SceneObject> nextButtonImage;  // mirrored back, as the text is
    Ref<Text> text;
    Ref<SceneObject> dialogBubble;
    Ref<BubbleDialog> dialogBubblePrefab;
    Ref<Frame> tail;  // slides along its parent, whose origin is on its left edge
    Ref<MobPrefabPool> mobPanel;
    Ref<Frame> mainRect;   // optional: its right edge gives way to a window that opens
    Ref<Frame> mainPanel;  // authored at TopLeft, with its pivot on its left edge

    Callback<> nextAction;
    uint32_t linesShown = 0;
    bool closesOnTap = false;
    TutorialPosition position = TutorialPosition::TopLeft;
    Vector3 dialogPosition{};
    Vector2 startTailSize{};
    RoutineHandle closeRoutine, tailRoutine, justShown, nodding;
};
ENUM(UITutorialInterface::TutorialPosition, TopLeft, TopRight, BottomLeft, BottomRight, OverHead, Top, Bottom,
     BottomCommon)
