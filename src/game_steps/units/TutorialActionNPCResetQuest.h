#pragma once

#include "quests/steps/TutorialStage.h"

// The characters among the targets give up their orders for new ones.
class TutorialActionNPCResetQuest : public TutorialAction {
    OBJECT(TutorialActionNPCResetQuest, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/NPCResetQuest";

protected:
    void Begin() override;
};
