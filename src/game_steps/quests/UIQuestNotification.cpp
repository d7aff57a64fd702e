#include "game_steps/quests/UIQuestNotification.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"
#include "game_steps/dialogs/UIInvitation.h"
#include "game_steps/quests/QuestsInterface.h"
#include "game_steps/quests/UIActiveQuest.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"
#include "quests/steps/TutorialBase.h"
#include "state/entities/EntityData.h"
#include "town/units/MobPrefabPool.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/guide/UITutorialInterface.h"

FIELDS(UIQuestNotification, Panel)

static constexpr float secondsUntilSeen = 1;

void UIQuestNotification::OnWake() {
    instance = this;
    QuestManager::OnQuestPending.AddOnce<&UIQuestNotification::OnQuestPending>(this);
    Player::OnBeforeLoad.AddOnce<&UIQuestNotification::HideAll>(this);
    TutorialBase::OnGlobalStartEvent.AddOnce<&UIQuestNotification::OnRunnerStarted>(this);
    InputRestrictions::OnUpdateRestrictions.AddOnce<&UIQuestNotification::OnRestrictions>(this);
    GUIManager::OnWindowOpened.AddOnce<&UIQuestNotification::OnWindowOpened>(this);
    GUIManager::OnWindowClosed.AddOnce<&UIQuestNotification::OnWindowClosed>(this);
    HideAll();
}

bool UIQuestNotification::CanShow() const {
    return Player::IsAtHome() && !InputRestrictions::IsRestricted(InputRestrictions::Restrictions::Clicks) &&
           !GUIManager::AnyWindowsOpened(/*ignoreSecondary*/ false);
}

bool UIQuestNotification::IsShown() const { return Panel->GetObject().IsActive(); }
void UIQuestNotification::ShowPanel(bool shown) { Panel->GetObject().SetActive(shown); }

void UIQuestNotification::HideAll() {
    StopAllRoutines();
    Panel->Deinit();
    Quest = nullptr;
    ShowPanel(false);
}

void UIQuestNotification::PendQuest(QuestData* quest) {
    if (!quest) return;
    Quest = quest;
    ShowPanel(CanShow());
    if (const EntityData* giver = quest->GiverPrefab) Panel->Init(giver->Prefab());
    else Panel->Deinit();
}

void UIQuestNotification::OnPointerClick(PointerEvent&) {
    // Whoever taps her while she speaks answers that. Her quest can wait.
    if (UIInvitation* asking = UIInvitation::Instance(); asking && asking->IsShown()) return asking->Accept();
    const Ref<QuestData> offered = Quest;
    HideAll();
    QuestManager* quests = QuestManager::Current();
    if (!quests || !offered) return;
    const Ref<QuestData> begun = quests->QuestPending();
    quests->QuestPendingBegin();
    if (QuestActionsOrder* order = quests->GetActive(begun)) {
        // Whoever taps her wants to hear what she has to say, and then it is no news any more.
        UIActiveQuest::RemoveFromNew(begun);
        UIActiveQuest::ResetList();
        QuestsInterface::Show(order, true);
    }
}

void UIQuestNotification::OnQuestPending(QuestData& quest) {
    StopAllRoutines();
    if (Quest) PendQuest(&quest);
    else StartRoutine(PendSoon(&quest));
}

Routine UIQuestNotification::PendSoon(Ref<QuestData> quest) {
    co_await Seconds(secondsUntilSeen);
    PendQuest(quest);
}

void UIQuestNotification::OnWindowOpened(WindowBase& window) {
    // Who speaks in a lesson stands in the same corner, whatever else he leaves free.
    if (!window.Has(WindowSettings::Secondary) || dynamic_cast<UITutorialInterface*>(&window)) ShowPanel(false);
}

// The stage may show a window of its own. If it doesn't, none will close either.
void UIQuestNotification::OnRunnerStarted() {
    ShowPanel(false);
    if (Quest) StartRoutine(ComeBackSoon());
}

Routine UIQuestNotification::ComeBackSoon() {
    co_await Seconds(secondsUntilSeen);
    ShowPanel(Quest && CanShow());
}

void UIQuestNotification::OnWindowClosed() {
    if (Quest && !IsShown() && CanShow()) ShowPanel(true);
}
