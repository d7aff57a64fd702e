/*
 * Keeps the list of running quests in step with the quest manager: its events lead to Reset, which
 * clears the list and builds it again from QuestManager::Current(). Rows don't outlive a rebuild,
 * so _newtList remembers which quests still carry the mark of a new one. A completed quest's row
 * may play a leaving clip first; Reset does nothing meanwhile, and the row calls ResetList when it
 * has finished. Apart from that, window closings and changes of the active player switch the whole
 * list on or off.
 */
#include "game_steps/quests/UIActiveQuest.h"

#include "engine/object/Fields.h"
#include "engine/scene/Scenes.h"
#include "game_steps/quests/UiActiveQuestButton.h"
#include "quests/lines/QuestActions.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"
#include "ui/lists/GUIList.h"
#include "ui/windows/GUIManager.h"

FIELDS(UIActiveQuest, questGuiList)

// The load itself builds the list for what begins then.
static constexpr double loadingSeconds = 5;

void UIActiveQuest::OnWake() {
    instance = this;
    Player::OnBeforeLoad.AddOnce<&UIActiveQuest::ForgetNew>(this);
    Player::OnAfterLoaded.AddOnce<&UIActiveQuest::OnAfterLoaded>(this);
    Player::OnActiveChanged.AddOnce<&UIActiveQuest::OnActiveChanged>(this);
    QuestManager::OnQuestPending.AddOnce<&UIActiveQuest::Reset>(this);
    QuestManager::OnQuestBegin.AddOnce<&UIActiveQuest::OnQuestBegin>(this);
    QuestManager::OnQuestStage.AddOnce<&UIActiveQuest::Reset>(this);
    QuestManager::OnQuestComplete.AddOnce<&UIActiveQuest::OnQuestComplete>(this);
    GUIManager::OnWindowClosed.AddOnce<&UIActiveQuest::OnWindowClosed>(this);
}

void UIActiveQuest::ResetList() {
    if (instance) instance->Reset();
}

void UIActiveQuest::RemoveFromNew(const QuestData* quest) {
    // A quest that isn't in the list, or was removed before, is no error: the erase then does
    // nothing.
    if (instance && quest) std::erase(instance->_newtList, quest);
}

template <class Each> void UIActiveQuest::ForRows(Each each) const {
    for (GUIItem* entry : questGuiList->Entries())
        if (auto* row = dynamic_cast<UiActiveQuestButton*>(entry)) each(*row);
}

// The window status of the active stage decides first, and only Normal asks the stage itself. A
// ForcedVisible stage gets a row even if it isn't conditional, while a Normal one that isn't
// conditional gets none.
static bool IsSeen(const QuestActionsOrder& order) {
    // A claimed one is only left to end.
    const QuestActions* stage = order.IsComplete ? nullptr : order.Active();
    if (!stage) return false;
    switch (stage->WindowStatus) {
    case QuestActions::QuestWindowStatus::ForcedVisible: return true;
    case QuestActions::QuestWindowStatus::ForcedHidden: return false;
    case QuestActions::QuestWindowStatus::Normal: break;
    }
    return stage->IsConditionalStage();
}

void UIActiveQuest::Reset() {
    bool isLeaving = false;
    ForRows([&](const UiActiveQuestButton& row) { isLeaving = isLeaving || row.IsPlayAnim(); });
    if (isLeaving) return;

    questGuiList->Clear();
    const QuestManager* quests = QuestManager::Current();
    if (!quests) return;
    int rows = 0;
    for (const QuestList* line : quests->QuestGroups)
        for (QuestActionsOrder* order : line ? line->GetCurrents() : QuestList::Instances())
            if (order && IsSeen(*order))
                questGuiList->GetItem<UiActiveQuestButton>(rows++)->Init(
                    *order, std::count(_newtList.begin(), _newtList.end(), order->OwnerQuest.Get()));
}

void UIActiveQuest::ActivateQuestsPanel() {
    // Showing the list doesn't rebuild it.
    if (GUIManager::AnyWindowsOpened() || !Player::IsAtHome()) return;
    questGuiList->GetObject().SetActive(true);
    // A flag left over from a clip that was cut off would hold back later calls of Reset.
    ForRows([](UiActiveQuestButton& row) { row.SetIsPlayAnim(false); });
}

void UIActiveQuest::DeactivateQuestsPanel() { questGuiList->GetObject().SetActive(false); }

void UIActiveQuest::OnAfterLoaded(Player& player, bool) {
    if (!Player::IsCurrent(&player)) return DeactivateQuestsPanel();
    // Forgets once more, after OnBeforeLoad did, so that quests reported as new during the load
    // don't keep that mark.
    ForgetNew();
    Reset();
}

void UIActiveQuest::OnActiveChanged(Player& player) {
    if (Player::IsCurrent(&player)) ActivateQuestsPanel();
    else DeactivateQuestsPanel();
}

// He may have come home with a window open.
void UIActiveQuest::OnWindowClosed() {
    // A visible list is left alone, because ActivateQuestsPanel would clear the flag of a row that
    // is just playing its leaving clip.
    if (!questGuiList->GetObject().IsActive()) ActivateQuestsPanel();
}

void UIActiveQuest::OnQuestBegin(QuestActionsOrder& order, bool isNew) {
    // The mark is recorded before Reset so that the new row gets it, and even when the rebuild is
    // skipped: at 3 seconds after a load the quest is only noted, from 5 seconds on its row is
    // built here as well.
    if (isNew && !std::count(_newtList.begin(), _newtList.end(), order.OwnerQuest.Get()))
        _newtList.push_back(order.OwnerQuest);
    if (Scenes::SecondsSinceLoad() >= loadingSeconds) Reset();
}

void UIActiveQuest::OnQuestComplete(QuestActionsOrder& order) {
    UiActiveQuestButton* leaving = nullptr;
    ForRows([&](UiActiveQuestButton& row) {
        if (!leaving && row.QuestOrder() == &order) leaving = &row;
    });
    if (leaving) leaving->HideAnim();
    // If no row shows this order, or its row isn't leaving after HideAnim, nothing else would
    // rebuild the list. Otherwise the row does it through LeaveList.
    if (!leaving || !leaving->IsPlayAnim()) Reset();
}
