#pragma once

#include "engine/object/Listening.h"
#include "engine/scene/Component.h"
#include "quests/steps/ITutorialStage.h"
#include "quests/steps/ITutorialStageController.h"

// One step of a script. A kind derives from TutorialAction, TutorialCondition or a branch, sets to work in Begin, calls
// Complete when it is done, and takes back in End what Begin has set up. It declares its menu path,
//     static constexpr std::string_view Name = "Misc/Wait";
// and lists that in CONSTANTS.
class TutorialStage : public Component, public ITutorialStage {
    OBJECT(TutorialStage, Component)
public:
    static inline Event<TutorialStage&> OnStageBegin;

    ITutorialStageController* Owner() const { return owner; }
    void SetOwner(ITutorialStageController* value) { owner = value; }
    bool IsComplete() const override { return isComplete; }
    bool IsPlaying() const { return isPlaying; }

    // The authored label, else the automatic one: the end of the menu path, to which kinds add their settings.
    std::string GetName() const { return customName.empty() ? Autoname() : customName; }
    void SetName(std::string_view value) { customName = value; }
    virtual std::string Autoname() const;

    // The owner's. Without one they are null, and the lists empty.
    virtual TutorialBase* Root();
    virtual const Object* TargetsKey() const;
    virtual TargetList& Targets();
    virtual UITargetList& UITargets();
    template <class T> std::vector<T*> GetTargets() {
        std::vector<T*> found;
        for (const auto& target : Targets())
            if (T* fitting = dynamic_cast<T*>(Ref<Object>::FromId(target.Id()).Get())) found.push_back(fitting);
        return found;
    }
    template <class T> T* GetTarget() {
        std::vector<T*> found = GetTargets<T>();
        return found.empty() ? nullptr : found.front();
    }

    // The owner goes on inside this call, so the step has ended when it returns. Before its turn it is only marked.
    void Complete();
    // Marks it at once; the owner goes on later, unless it has moved meanwhile.
    void CompleteDelayed(float seconds);
    virtual void ResetComplete() { isComplete = false; }
    // At once.
    virtual void Destroy() { DestroyNow(this); }

    // For owners. End is called once for each Begin; a step that isn't playing is only marked complete.
    void StageBegin();
    void StageEnd();

protected:
    virtual void Begin() {}
    virtual void StageUpdate() {}
    virtual void End() {}
    // Asks for StageUpdate in every frame, until the step ends.
    void EnableUpdate();
    // Differs after each beginning and each end: tells whether a call has moved the script on.
    uint32_t Phase() const { return phase; }
    // Whether the turn that had this phase goes on. A runner that is destroyed ends no step, but does end its turn.
    bool IsStillIn(uint32_t begun);

    // Lives until the turn ends: the owner of callbacks that must not reach the next one.
    Object& ThisTurn() { return turn.Period(); }
    // A member function of the step hears the event until its turn ends. What is raised before a turn never reaches it,
    // even when it began inside that raise.
    template <auto Handler, class Event> void Listen(Event& event) { turn.To<Handler>(event); }
    void StopListening() { turn.Stop(); }

private:
    static Routine ContinueLater(Ref<TutorialStage> stage, float seconds);
    bool RecoverOwner();
    void ContinueOwner();
    void Update();

    std::string customName;

    Ref<ITutorialStageController> owner;
    bool isComplete = false, isPlaying = false;
    uint32_t phase = 0;
    Listening turn{this};
};

// A step that does something.
class TutorialAction : public TutorialStage {
    OBJECT(TutorialAction, TutorialStage)
public:
    int GetCost() const override { return 0; }
};

// A step that waits for the player or the game.
class TutorialCondition : public TutorialStage {
    OBJECT(TutorialCondition, TutorialStage)
public:
    int GetCost() const override { return 1; }
};
