#pragma once

#include "quests/steps/TutorialPrefab.h"

// Finishes the running job of every entity target at once.
class TutorialPrefabFinishAll : public TutorialPrefab {
    OBJECT(TutorialPrefabFinishAll, TutorialPrefab)
public:
    static constexpr std::string_view Name = "Entities/FinishAll";

    bool saveTargets = false;  // only those that had a job stay targets

protected:
    void OnBegin() override;
};
