#pragma once

#include "quests/steps/TutorialStage.h"

// Waits until some friend's present can be taken. Scripts know it by this spelling.
class TutorialConditonGiftsAvailable : public TutorialCondition {
    OBJECT(TutorialConditonGiftsAvailable, TutorialCondition)
public:
    static constexpr std::string_view Name = "Social/GiftsAvailable";

protected:
    void Begin() override;

private:
    void Try();
};
