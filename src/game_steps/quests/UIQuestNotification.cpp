/*
 * Offers one pending quest at a time through a panel that shows its giver. Quest tells whether an
 * offer stands, and the panel's visibility is kept apart from it: a window or a starting tutorial
 * can hide the panel without losing the offer, and OnWindowClosed brings it back once CanShow
 * agrees. HideAll ends the offer itself, before a load or on a tap.
 */
#include "game_steps/quests/UIQuestNotification.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"
#include "game_steps/dialogs/UIInvitation.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"
#include "quests/steps/TutorialBase.h"
#include "state/entities/EntityData.h"
#include "town/units/MobPrefabPool.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/guide/UITutorialInterface.h"

FIELDS(UIQuestNotification, Panel)

void UIQuestNotification::OnWake() {
    instance = this;
    QuestManager::OnQuestPending.AddOnce<&UIQuestNotification::OnQuestPending>(this);
    Player::OnBeforeLoad.AddOnce<&UIQuestNotification::HideAll>(this);
    TutorialBase::OnGlobalStartEvent.AddOnce<&UIQuestNotification::OnRunnerStarted>(this);
    GUIManager::OnWindowOpened.AddOnce<&UIQuestNotification::OnWindowOpened>(this);
    GUIManager::OnWindowClosed.AddOnce<&UIQuestNotification::OnWindowClosed>(this);
    HideAll();
}

// Stricter than OnWindowOpened: a secondary window may leave a visible panel standing, but it
// keeps a hidden one from appearing.
bool UIQuestNotification::CanShow() const {
    return Player::IsAtHome() && !InputRestrictions::IsRestricted(InputRestrictions::Restrictions::Clicks) &&
           !GUIManager::AnyWindowsOpened(/*ignoreSecondary*/ false);
}

bool UIQuestNotification::IsShown() const { return Panel->GetObject().IsActive(); }
void UIQuestNotification::ShowPanel(bool shown) { Panel->GetObject().SetActive(shown); }

void UIQuestNotification::HideAll() {
    // Otherwise a PendSoon still waiting would bring an offer back after this.
    StopAllRoutines();
    Panel->Deinit();
    Quest = nullptr;
    ShowPanel(false);
}

void UIQuestNotification::PendQuest(QuestData* quest) {
    // Null leaves a standing offer as it is.
    if (!quest) return;
    Quest = quest;
    ShowPanel(CanShow());
    if (const EntityData* giver = quest->GiverPrefab) Panel->Init(giver->Prefab());
    else Panel->Deinit();
}

void UIQuestNotification::OnPointerClick(PointerEvent&) {
    // Whoever taps her while she speaks answers that. Her quest can wait.
    if (UIInvitation* asking = UIInvitation::Instance(); asking && asking->IsShown()) return asking->Accept();
    // Has to be read before HideAll, which clears Quest.
    const bool hadOffer = Quest;
    HideAll();
    if (QuestManager* quests = QuestManager::Current(); quests && hadOffer) quests->QuestPendingBegin();
}

void UIQuestNotification::OnQuestPending(QuestData& quest) {
    // A newer announcement replaces one that is still waiting, and its second starts afresh. If an
    // offer already stands, it is exchanged without any wait.
    StopAllRoutines();
    if (Quest) PendQuest(&quest);
    else StartRoutine(PendSoon(&quest));
}

Routine UIQuestNotification::PendSoon(Ref<QuestData> quest) {
    co_await Seconds(1);
    PendQuest(quest);
}

void UIQuestNotification::OnWindowOpened(WindowBase& window) {
    // Who speaks in a lesson stands in the same corner, whatever else he leaves free.
    if (!window.Has(WindowSettings::Secondary) || dynamic_cast<UITutorialInterface*>(&window)) ShowPanel(false);
}

void UIQuestNotification::OnWindowClosed() {
    // Without the test of Quest, closing a window would show an empty panel.
    if (Quest && !IsShown() && CanShow()) ShowPanel(true);
}
