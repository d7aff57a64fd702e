/*
 * Shows the quest's window once the experience bar has come to rest, and completes when it is
 * closed while showing this quest's order. Without a quest, a window or an order there is nothing
 * to wait for, and the step completes at once.
 */
#include "game_steps/quests/QuestActionQuestWindow.h"

#include "camera/InputRestrictions.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "game_steps/quests/QuestsInterface.h"
#include "quests/lines/QuestActions.h"
#include "quests/lines/QuestActionsOrder.h"
#include "ui/bars/UIExpSlider.h"

FIELDS(QuestActionQuestWindow)
CONSTANTS(QuestActionQuestWindow, Name)

void QuestActionQuestWindow::Begin() {
    quest = dynamic_cast<QuestActions*>(Root());
    if (!quest) {
        Log::Warning("Cannot open quest window from normal tutorial.", this);
        return Complete();
    }
    if (UIExpSlider::IsUpdating()) Listen<&QuestActionQuestWindow::OpenWindow>(UIExpSlider::OnAnimationEnd);
    else OpenWindow();
}

void QuestActionQuestWindow::OpenWindow() {
    // Drops the animation listener, or the bar's next animation would open the window again.
    StopListening();
    UI = GUIManager::GetWindow<QuestsInterface>();
    // Nobody could close what can't open.
    if (!UI || !quest->Orders) return Complete();
    // The player has to reach the window's buttons; End takes the permission back.
    InputRestrictions::Allow(this, InputRestrictions::Restrictions::UI);
    // Set before the window is shown, so that no closing is missed.
    Listen<&QuestActionQuestWindow::OnWindowClosed>(UI->OnThisClosed);
    QuestsInterface::Show(quest->Orders, false);
}

// Another quest may have been shown in its place: then it is this one's turn.
void QuestActionQuestWindow::OnWindowClosed() {
    if (UI->Order() == quest->Orders) Complete();
    else QuestsInterface::Show(quest->Orders, false);
}

void QuestActionQuestWindow::End() { InputRestrictions::Disallow(this); }
