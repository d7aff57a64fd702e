#pragma once

#include "quests/steps/TutorialStage.h"

// Shows or hides the entity targets. Forced, nothing but this script can show them again before it is over.
class TutorialActonVisibility : public TutorialAction {
    OBJECT(TutorialActonVisibility, TutorialAction)
public:
    static constexpr std::string_view Name = "Entities/SetVisible";

    bool IsVisible = false;
    bool Forced = false;

protected:
    void Begin() override;

private:
    static void ClearOnEnd(uint64_t root);
    static void RefreshVeto(EntityBase& entity);

    // What each root holds hidden, by its Id.
    static inline std::map<uint64_t, TargetList> users;
};
