#pragma once

#include "quests/steps/TutorialStage.h"

// Makes the target's owner jump there. Without a target it holds like a pause.
class TutorialActionGoTo : public TutorialAction {
    OBJECT(TutorialActionGoTo, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/GoTo";

    Ref<TutorialStage> Target;
    int MostJumps = 0;  // in a run of the game, after which it lets the script go on; 0 is no limit

    std::string Autoname() const override;

protected:
    void Begin() override;

private:
    int jumps = 0;
    mutable bool isNaming = false;  // jumps may lead to each other
};
