#pragma once

#include "camera/InputRestrictions.h"
#include "quests/steps/TutorialStage.h"

// Sets what the player may touch, in place of the last such step. It holds until the controller that keeps the targets
// ends, which lifts it.
class TutorialActionCtrl : public TutorialAction {
    OBJECT(TutorialActionCtrl, TutorialAction)
public:
    static constexpr std::string_view Name = "Camera/SetRestrictions";

    InputRestrictions::Restrictions Restrictions = InputRestrictions::Restrictions::Everything;
    InputRestrictions::Restrictions Permissions = InputRestrictions::Restrictions::None;  // lifted, whoever blocks them
    bool AllowTargets = true, AllowUITargets = true;  // also those that later steps choose

protected:
    void Begin() override;

private:
    void Restrict(const Object& key) const;
};
