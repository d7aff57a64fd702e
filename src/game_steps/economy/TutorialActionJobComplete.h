#pragma once

#include "quests/steps/TutorialStage.h"

class ComponentJobQueueData;

// Finishes all jobs of the entity targets.
class TutorialActionJobComplete : public TutorialAction {
    OBJECT(TutorialActionJobComplete, TutorialAction)
public:
    static constexpr std::string_view Name = "Entities/JobComplete";

    bool CollectDrop = false;  // as far as the storages have room

    // Those that it holds now, not what its listeners add meanwhile.
    static void FinishJobs(Ref<ComponentJobQueueData> queue);

protected:
    void Begin() override;
};
