/*
 * A tutorial step that points an arrow at the claim button of an achievement whose reward is
 * ready. Begin subscribes to the window and its list, and CheckReady looks for the achievement,
 * waiting for the manager's event if there is none. The step completes as soon as one is found,
 * but the pointing goes on: CheckVisible moves the arrow as rows come and go, until the window
 * closes or the quest's undo runs StopPointing.
 */
#include "game_steps/achievements/TutorialActionAchievementSelect.h"

#include "camera/InputRestrictions.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "game_steps/achievements/AchievementManager.h"
#include "game_steps/achievements/UIAchievementInterface.h"
#include "quests/steps/TutorialBase.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui/scrolling/PooledScrollPanel.h"
#include "ui/windows/GUIManager.h"

FIELDS(TutorialActionAchievementSelect)
CONSTANTS(TutorialActionAchievementSelect, Name)

static constexpr Vector3 arrowOffset{0.5f, 0, 0};
static constexpr float arrowRotation = 90;

void TutorialActionAchievementSelect::Begin() {
    root = Root();
    selectedLine = nullptr;
    wnd = GUIManager::GetWindow<UIAchievementInterface>();
    if (wnd) {
        PooledScrollPanel* list = wnd->AchievementsPool();
        pointing.To<&TutorialActionAchievementSelect::StopPointing>(wnd->OnThisClosed);
        InputRestrictions::Allow(this, InputRestrictions::Restrictions::None, list->GetObject());
        // Behind the window's own: it knows by then which lines are in sight.
        pointing.To<&TutorialActionAchievementSelect::CheckVisible>(list->OnItemShow);
        pointing.To<&TutorialActionAchievementSelect::CheckVisible>(list->OnItemHide);
    }
    if (root)
        root->Undo().Add(this, [step = Ref<Self>(this)] {
            if (step) step->StopPointing();
        });
    CheckReady();
}

void TutorialActionAchievementSelect::CheckReady() {
    AchievementManager* manager = AchievementManager::Current();
    if (!manager) return;
    const auto& all = manager->Achivements();
    // Takes the first in the list's order, which needn't be the one with the highest rung.
    auto ready = std::ranges::find_if(all, [](const Achievement* one) { return one && one->CanClaim(); });
    achievement = ready == all.end() ? nullptr : ready->Get();
    if (!achievement) return Listen<&TutorialActionAchievementSelect::CheckReady>(manager->OnAchievementReady);
    // The arrow is placed before the step completes, as no row may appear or vanish afterwards to
    // trigger it.
    CheckVisible();
    Complete();
}

void TutorialActionAchievementSelect::CheckVisible() {
    if (!wnd || !achievement) return;
    // Once it is claimed, its button is gone.
    AchievementLine* line = achievement->CanClaim() ? wnd->GetLine(achievement, false) : nullptr;
    // Many rows can come and go without a change for this achievement; the arrow and restrictions
    // are then left alone.
    if (line != selectedLine) PointAt(line);
}

void TutorialActionAchievementSelect::PointAt(AchievementLine* line) {
    // The old button leaves the targets before the new one joins, so at most one row's button is
    // allowed by this step. A null line just takes the old one out.
    if (selectedButton) std::erase(UITargets(), selectedButton);
    selectedLine = line;
    selectedButton = line ? &line->TakeRewardButton()->GetObject() : nullptr;
    if (line) UITargets().push_back(selectedButton);
    // The restrictions are worked out from the targets, so this follows the change to the list.
    InputRestrictions::UpdateRestrictions(TargetsKey());
    if (line) FloatingGUI::ArrowShow(root, selectedButton, arrowOffset, arrowRotation);
    else FloatingGUI::Hide(root);
}

void TutorialActionAchievementSelect::StopPointing() {
    // Takes its undo entry back, as there is nothing left to clean up after this.
    if (root) root->Undo().Remove(this);
    pointing.Stop();
    FloatingGUI::Hide(root);
    InputRestrictions::Disallow(this);
    // Without a window CheckVisible returns at once, so a late call can't bring the arrow back.
    wnd = nullptr;
}
