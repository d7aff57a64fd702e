#pragma once

#include "quests/steps/TutorialStage.h"

// Packs the entity targets into finished construction sites, each of which gives back what it was: a tap opens it.
class TutorialActionPackEntity : public TutorialAction {
    OBJECT(TutorialActionPackEntity, TutorialAction)
public:
    static constexpr std::string_view Name = "Entities/Pack";

protected:
    void Begin() override;

private:
    void Pack(EntityBase& entity) const;
};
