#pragma once

#include "quests/steps/StageController.h"
#include "quests/steps/TutorialStage.h"

// A step that owns steps. What it doesn't keep itself is its owner's.
class TutorialBranch : public TutorialAction, public StageController {
    OBJECT(TutorialBranch, TutorialAction)
public:
    // A new step on the branch's own object: at that position, or else at the end. It throws for a class that is none.
    TutorialStage& AddStage(const TypeInfo& type, int position = -1);
    template <std::derived_from<TutorialStage> T> T& AddStage(int position = -1) {
        return static_cast<T&>(AddStage(T::StaticType(), position));
    }
    // Both destroy the step, at once.
    void RemoveStage(const TutorialStage* stage) { RemoveStage(IndexOf(stage)); }
    void RemoveStage(int position);
    TutorialStage* LastStage() const { return Stages.empty() ? nullptr : Stages.back().Get(); }

    // With it, the steps below have lists of targets and a key of their own. The lists begin empty.
    bool PrivateTargetStorage() const { return privateTargetStorage; }
    void SetPrivateTargetStorage(bool value);

    void RefreshLinks() override;
    int GetCost() const override { return SumOfCosts(); }
    void ResetComplete() override;
    TutorialBase* Root() override { return TutorialAction::Root(); }
    bool IsWeak() const override { return Owner() && Owner()->IsWeak(); }
    void SetIsWeak(bool value) override;
    ConditionList& Conditions() override { return Owner() ? Owner()->Conditions() : conditions; }
    TargetList& Targets() override { return privateTargetStorage ? targets : TutorialAction::Targets(); }
    UITargetList& UITargets() override { return privateTargetStorage ? uiTargets : TutorialAction::UITargets(); }
    const Object* TargetsKey() const override { return privateTargetStorage ? this : TutorialAction::TargetsKey(); }

    void OnLoaded() override { AdoptChildren(GetObject()); }
    void OnEnable() override;
    void OnDestroy() override;

private:
    void ClearOwnTargets();

    bool privateTargetStorage = false;

    TargetList targets;
    UITargetList uiTargets;
    ConditionList conditions;
};
