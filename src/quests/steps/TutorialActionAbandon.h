#pragma once

#include "quests/steps/TutorialStage.h"

// Ends the quest that it stands in, without reward. Outside a quest it does nothing.
class TutorialActionAbandon : public TutorialAction {
    OBJECT(TutorialActionAbandon, TutorialAction)
public:
    static constexpr std::string_view Name = "Quests/Abandon";

protected:
    void Begin() override;
};
