#pragma once

#include "quests/steps/TutorialStage.h"

// Brings the townsfolk, or sends them away. It stays so when the script ends.
class CitizenSpawnerTutHandle : public TutorialAction {
    OBJECT(CitizenSpawnerTutHandle, TutorialAction)
public:
    static constexpr std::string_view Name = "Entities/CitizenSpawnerStatus";

    bool IsEnabled = true;

protected:
    void Begin() override;
};
