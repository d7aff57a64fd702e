#pragma once

#include "quests/steps/TutorialStage.h"

class Tutorial;

// Makes its tutorial weak from the start up to here: while that waits for its moment, the game is saved, and it doesn't
// count as played. It must stand directly under the tutorial; in a branch it does nothing.
class TutorialActionConditionsEnd : public TutorialAction {
    OBJECT(TutorialActionConditionsEnd, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/ConditionsEnd";

    void OnEnable() override;
    void OnDisable() override;

protected:
    void Begin() override;

private:
    void OnTutorialBegin(Tutorial& tutorial, int playCount);
};
