#pragma once

#include "camera/GameCamera.h"
#include "core/data/TypeSerialized.h"
#include "core/language/StringLocale.h"
#include "quests/steps/TutorialPrefab.h"

class ComponentJobQueueData;
class EntityData;
class ItemData;
class WindowBase;

// Leads the player to a producer, into its window, and there to the action, again after each failure, until enough of
// the entity targets have got it. Derived kinds say which action that is.
class TutorialPrefabJobAction : public TutorialPrefab {
    OBJECT(TutorialPrefabJobAction, TutorialPrefab)
public:
    // With the step's InstanceName: an attempt has failed; enough targets have got the action, but so many have not.
    static inline Event<const std::string&> TutorialJobActionFail;
    static inline Event<const std::string&, int> TutorialJobActionSuccess;
    // The kinds of windows in which the action is done.
    static const std::vector<TypeSerialized>& WindowsUsed();

    Ref<ItemData> Item;  // whose recipe is pointed at
    bool useSpeaker = true;
    StringLocale TextTap, TextAction, TextFail;
    Ref<EntityData> SpeakerObject;
    bool UnblockOpenPart = false;  // he may touch anything while the producer is pointed at
    bool OneIsEnough = true;       // the same as RequiredActions 1
    GameCamera::ZoomLevel zoomLevel = GameCamera::ZoomLevel::Close;
    int RequiredActions = -1;  // below 1 all targets
    bool DoNotCloseWindow = false;

    void OnLoaded() override;

protected:
    // No window of a target is open.
    virtual bool CheckFailed();
    // Whether the queue's entity has got the action.
    virtual bool CheckComplete(ComponentJobQueueData& queue) = 0;
    // Done with the basket, not with something that the window's recipes need.
    virtual bool TakesBasket() const { return false; }
    // To the action's event, which is passed on to OnAction.
    virtual void Subscribe() = 0;
    // Both add the steps that point: at the producer, and at what is dragged out of its window.
    virtual TutorialStage& ShowTapArrow();
    virtual void ShowInterfaceLogic();

    void OnBegin() override;
    void OnEnd() override;

    TutorialStage& AddAction(std::function<void()> action);
    void OnAction(ComponentJobQueueData& queue);
    bool IsRightTargeted(const WindowBase& window);
    void RepeatInstructions() { StateChange(repeatStageLater); }

    std::vector<Ref<ComponentJobQueueData>> jobs;  // of those still to be served, the last one's first
    int requiredTargetCount = 0;                   // how many may stay unserved

private:
    void AddStages();
    void FilterTargets();
    void PointAgain();
    void FollowAll();
    void BeginWithMarked();
    void AllowEverything() const;
    // Its action. Whoever is led can't make room for the products himself, and would be refused for ever.
    bool IsAwaited(const ComponentJobQueueData& queue);
    bool IsWaiting() const { return !IsComplete() && waitStage && CurrentStage() == waitStage; }

    void OnWindow(WindowBase& window);
    void OnTimer(WindowBase& window);
    void CloseUseless(WindowBase& window, const Callback<>& onClosed = {});
    void OnRecipeeDragEnd(int, bool) { CheckLater(); }
    void CheckLater();
    bool IsOffered(const WindowBase& window) const;
    bool CheckWindow();
    bool CheckConditions();
    void Fail();
    void Succeed();
    void CloseUsedWindows();
    void TryAgain();

    TargetList inTargets;
    Ref<TutorialStage> firstStage, tapStage;  // he is led to the producer, and its window awaited
    Ref<TutorialStage> repeatStage, repeatStageLater, waitStage, failStage;
    bool isClosing = false;
};
