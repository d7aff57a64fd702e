#pragma once

#include "quests/steps/TutorialBranch.h"

// The linear branch: plays its steps in order, passing over those that are complete already. Steps that are added
// while it runs, as derived kinds do in OnBegin, last only for that run.
class TutorialPrefab : public TutorialBranch {
    OBJECT(TutorialPrefab, TutorialBranch)
public:
    static constexpr std::string_view Name = "Branch/Linear";

    // Holds the branch there until it is completed, or jumps, from outside.
    TutorialStage& AddPause();
    // The same in every session, for statistics.
    std::string InstanceName();

    int GetCost() const override;
    void StateChange(TutorialStage* stage) override;
    // Ends the current step, complete or not.
    void TryContinue() override;

protected:
    enum class StateRes { Continue, Repeat, Stop };

    // Whether it completes when OnBegin has left it without steps.
    virtual bool ContinueOnEmpty() const { return true; }
    virtual void OnBegin() {}
    virtual void OnEnd() {}
    virtual void OnStageChanged(TutorialStage& /*ended*/) {}
    // Asked behind the last step, and may add more. Repeat asks again; Stop waits for the next TryContinue.
    virtual StateRes OnStageChangedLast() { return StateRes::Continue; }

    void Begin() override;
    void End() override;

private:
    bool EndCurrent(Turn turn);
    void SeekOpenStage(Turn turn, bool askedHere);
    void BeginCurrentOrComplete();
    void RestoreStages();

    std::optional<std::vector<Ref<TutorialStage>>> sourceStages;  // while it runs
    bool paused = false;
    bool isEnding = false;  // nothing that the last step does as it ends moves the branch any more
};
