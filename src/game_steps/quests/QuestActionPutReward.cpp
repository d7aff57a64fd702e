/*
 * Offers a quest's reward, sees to its claim and completes the step when the gains have had time
 * to show. Begin puts the reward up and listens for the claim; in the automatic modes it also
 * tries to claim by itself, and tries again on the quest's progress or after a load. The claim
 * starts Finish, a short wait that leads to Complete, or to another round if windows are still
 * open.
 */
#include "game_steps/quests/QuestActionPutReward.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "game_steps/IQuestWindow.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"
#include "state/items/PlayerItems.h"
#include "ui/bars/UIExpSlider.h"
#include "ui/windows/GUIManager.h"

FIELDS(QuestActionPutReward)
CONSTANTS(QuestActionPutReward, Name)

static constexpr float experienceSeconds = 5, otherSeconds = 0.1f;

void QuestActionPutReward::Begin() {
    quest = dynamic_cast<QuestActions*>(Root());
    if (!quest || !quest->Orders) {
        Log::Warning("Can be used in quests only!", this);
        return Complete();
    }
    // The game was left between the claim and the quest's end.
    if (quest->Orders->IsComplete) return Complete();

    // Kept for later: it decides whether the bar is listened to and how long Finish waits.
    gotExp =
        std::ranges::any_of(quest->GetReward(), [](const Item& item) { return item.Id() == Item::ExperienceID(); });
    QuestManager::Current()->PutReward(quest->Orders);
    Listen<&QuestActionPutReward::OnClaimed>(QuestManager::OnQuestClaimed);
    if (gotExp) Listen<&QuestActionPutReward::OnExperienceShown>(UIExpSlider::OnAnimationEnd);
    // Manual leaves the claim to the player, and an attempt that went ahead needs no further
    // tries.
    if (CollectMode == QuestActions::AutoCollectMode::Manual || TryAutoClaim()) return;
    progress.To<&QuestActionPutReward::OnProgress>(QuestManager::OnQuestUpdateProgress);
    progress.To<&QuestActionPutReward::OnLoadFinished>(Player::OnLoadFinished);
}

// Nothing that is still waiting may finish the step once its stage has ended.
void QuestActionPutReward::End() {
    finishing.Stop();
    progress.Stop();
    closing.Stop();
}

static std::pair<WindowBase*, IQuestWindow*> FindQuestWindow() {
    for (WindowBase* window : WindowBase::Existing())
        if (auto* shows = dynamic_cast<IQuestWindow*>(window)) return {window, shows};
    return {};
}

// Not during a load: the counters and the experience bar would begin with the reward, and tell of no new level.
bool QuestActionPutReward::TryAutoClaim() {
    if (!Player::Current()->Loaded() || !quest->IsComplete()) return false;
    // A reward that can't be added isn't claimed now; later progress or a load brings the next
    // attempt.
    if (!PlayerItems::Current()->CanAddItems(quest->GetReward(), ProcessMethod::Reject)) return false;

    auto [window, shows] = FindQuestWindow();
    // With no quest window in existence, AutoOpen claims directly as well.
    if (CollectMode != QuestActions::AutoCollectMode::AutoOpen || !window) return OnWindowClosed(), true;
    shows->Open(quest->Orders, true);
    if (!window->IsOpened()) return false;  // it was refused, and may be let in next time
    closing.To<&QuestActionPutReward::OnWindowClosed>(window->OnThisClosed);
    return true;
}

void QuestActionPutReward::OnProgress(QuestActions* stage, QuestLogic&) {
    if (stage == quest && TryAutoClaim()) progress.Stop();
}

void QuestActionPutReward::OnLoadFinished(Player& player, bool) {
    if (Player::IsCurrent(&player) && TryAutoClaim()) progress.Stop();
}

void QuestActionPutReward::OnWindowClosed() {
    closing.Stop();
    // Who is told of the claim begins to finish.
    if (!quest->Orders->IsComplete && QuestManager::Current()->GetReward(quest->Orders)) return;
    FinishSoon();
}

void QuestActionPutReward::OnClaimed(QuestData& claimed, const ItemList&) {
    // The event tells of other quests' claims too.
    if (quest && quest->OwnerQuest == &claimed) FinishSoon();
}

void QuestActionPutReward::OnExperienceShown() {
    const auto& waiting = QuestManager::Current()->GetRewardsPending();
    // While the order is still among the pending rewards, the animation that ended was for some
    // other gain.
    if (!gotExp || std::count(waiting.begin(), waiting.end(), quest->Orders.Get())) return;
    // Sends Finish down its other branch, with a wait of 0.1 seconds instead of 5.
    gotExp = false;
    FinishSoon();
}

Routine QuestActionPutReward::Finish() {
    if (gotExp) {
        // If the bar never reports its end, this wait still brings the step to a close.
        co_await Seconds(experienceSeconds);
        gotExp = false;
    } else {
        co_await Seconds(otherSeconds);
        if (GUIManager::AnyWindowsOpened()) {
            // Each closing runs Finish again: with two windows open, the first closing finds one
            // left and listens anew, and the second lets the step complete.
            closing.To<&QuestActionPutReward::OnAnyWindowClosed>(GUIManager::OnWindowClosed);
            co_return;
        }
    }
    if (!IsComplete()) Complete();
}

void QuestActionPutReward::OnAnyWindowClosed() {
    closing.Stop();
    FinishSoon();
}
