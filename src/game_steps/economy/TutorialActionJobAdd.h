#pragma once

#include "quests/steps/TutorialStage.h"

class ComponentJobQueueData;
class ItemData;

// Has the entity targets make a product, free and without a sound.
class TutorialActionJobAdd : public TutorialAction {
    OBJECT(TutorialActionJobAdd, TutorialAction)
public:
    static constexpr std::string_view Name = "Entities/JobAdd";

    Ref<ItemData> Job;
    bool FreeOnly = true;         // passes over those that have a job or a product
    bool InstantFinished = true;  // also what they were making before

protected:
    void Begin() override;

private:
    void AddJobs();
    void AddJob(EntityBase& entity, ComponentJobQueueData& queue);
};
