#pragma once

#include "quests/steps/TutorialStage.h"

// Never completes by itself: it holds its owner until other code completes it, jumps or stops.
class TutorialActionPause : public TutorialAction {
    OBJECT(TutorialActionPause, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/Pause";
};
