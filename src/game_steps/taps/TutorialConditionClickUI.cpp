/*
 * Puts a trigger on each interface target that exists and opens the targets to taps while the step
 * runs. A tap on one completes the step shortly after, and End takes back both triggers and
 * permission.
 */
#include "game_steps/taps/TutorialConditionClickUI.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"
#include "game_steps/taps/UIClickTrigger.h"

FIELDS(TutorialConditionClickUI)
CONSTANTS(TutorialConditionClickUI, Name)

// The tap's own effect comes first.
static constexpr float DelayAfterClick = 0.04f;

void TutorialConditionClickUI::Begin() {
    GameCamera::Allow(this, GameCamera::Restrictions::None, [this] { return UITargets(); });
    for (SceneObject* target : UITargets()) {
        if (!target) continue;
        auto& trigger = target->AddComponent<UIClickTrigger>();
        Listen<&Self::OnClick>(trigger.OnClick);
        triggers.push_back(&trigger);
    }
}

void TutorialConditionClickUI::OnClick() { CompleteDelayed(DelayAfterClick); }

void TutorialConditionClickUI::End() {
    // The member list is emptied before the triggers are destroyed, so it never holds one that is
    // gone.
    for (UIClickTrigger* trigger : std::exchange(triggers, {})) DestroyNow(trigger);
    GameCamera::Disallow(this);
}
