#pragma once

#include "core/data/TypeSerialized.h"
#include "quests/steps/TutorialStage.h"

// Opens a window by its class, for the first entity target where that is asked for. What is blocked stays shut.
class TutorialActionUIOpen : public TutorialAction {
    OBJECT(TutorialActionUIOpen, TutorialAction)
public:
    static constexpr std::string_view Name = "Windows/OpenWindow";

    TypeSerialized Target;
    bool OpenForTarget = false;

protected:
    void Begin() override;
};
