#pragma once

#include "quests/steps/PerRun.h"
#include "quests/steps/TutorialStage.h"

// Shows or hides the entity targets. Forced, nothing but this script can show them again before it is over.
class TutorialActonVisibility : public TutorialAction {
    OBJECT(TutorialActonVisibility, TutorialAction)
public:
    static constexpr std::string_view Name = "Entities/SetVisible";

    bool IsVisible = false;
    bool Forced = false;

protected:
    void Begin() override;

private:
    static void ShowAgain(TutorialBase& root, TargetList& held);
    static void RefreshVeto(EntityBase& entity);

    static inline PerRun<TargetList> heldHidden{&ShowAgain};
};
