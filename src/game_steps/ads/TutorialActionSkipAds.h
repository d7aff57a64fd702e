#pragma once

#include "quests/steps/TutorialStage.h"

// While its script runs, what a video would bring is given without one when none is loaded. Or takes that back.
class TutorialActionSkipAds : public TutorialAction {
    OBJECT(TutorialActionSkipAds, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/SkipAds";

    bool IsSkipped = true;
    std::string AllowedTag;  // of the videos; empty for all

    std::string Autoname() const override;

protected:
    void Begin() override;

private:
    static void Allow(Ref<TutorialBase> owner, std::string tag);
    static void Disallow(Ref<TutorialBase> owner);
    static void Skip(bool& allowed, std::string_view tag);

    static inline std::vector<std::pair<Ref<TutorialBase>, std::string>> users;
};
