#include "game_steps/quests/QuestActionQuestWindow.h"

#include "camera/InputRestrictions.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "game_steps/quests/QuestsInterface.h"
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
    if (UIExpSlider::IsUpdating()) UIExpSlider::OnAnimationEnd.AddOnce<&QuestActionQuestWindow::OpenWindow>(this);
    else OpenWindow();
}

void QuestActionQuestWindow::OpenWindow() {
    UIExpSlider::OnAnimationEnd.Remove<&QuestActionQuestWindow::OpenWindow>(this);
    UI = GUIManager::GetWindow<QuestsInterface>();
    // Nobody could close what can't open.
    if (!UI || !quest->Orders) return Complete();
    InputRestrictions::Allow(this, InputRestrictions::Restrictions::UI);
    UI->OnThisClosed.AddOnce<&QuestActionQuestWindow::OnWindowClosed>(this);
    QuestsInterface::Show(quest->Orders, false);
}

// Another quest may have been shown in its place: then it is this one's turn.
void QuestActionQuestWindow::OnWindowClosed() {
    if (UI->Order() == quest->Orders) Complete();
    else QuestsInterface::Show(quest->Orders, false);
}

void QuestActionQuestWindow::End() {
    InputRestrictions::Disallow(this);
    UIExpSlider::OnAnimationEnd.Remove<&QuestActionQuestWindow::OpenWindow>(this);
    if (UI) UI->OnThisClosed.Remove<&QuestActionQuestWindow::OnWindowClosed>(this);
}
