/*
 * Presents a quest's objectives and reward, and lets the player claim from there. Show queues the
 * opening, Open checks the order and loads it, and Fill builds the rows over several frames. Fill
 * leaves the order and allDone in the window, where OnTakeClicked finds them. The take button gets
 * its listener after the last row, when allDone is settled.
 */
#include "game_steps/quests/QuestsInterface.h"

#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game_steps/quests/QuestLine.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestLogic.h"
#include "quests/lines/QuestManager.h"
#include "state/conditions/ExQueueConditions.h"
#include "state/entities/EntityData.h"
#include "town/units/MobPrefabPool.h"
#include "ui/lists/GUIList.h"
#include "ui_widgets/tiles/ItemPrefab.h"

FIELDS(QuestsInterface, titleText, descText, rewardText, questItem, rewardsItem, takeRewardButton, closeButton, mob)

void QuestsInterface::Show(QuestActionsOrder* order, bool isSkip) {
    wnd = GUIManager::GetWindow<QuestsInterface>();
    if (!wnd) return;
    // The last one asked for is the one that opens.
    ExQueueConditions::CallInTurn(wnd.Get(), {wnd.Get(), [order = Ref<QuestActionsOrder>(order), isSkip] {
                                      // The window may be gone by the time its turn comes.
                                      if (wnd) wnd->Open(order, isSkip);
                                  }});
}

void QuestsInterface::Open(QuestActionsOrder* order, bool skip) {
    // Loading reads OwnerQuest without asking, so an order that lacks one has to stop here.
    if (!order || !order->OwnerQuest) return;
    isSkip = skip;
    WindowBase::Open();
    // Opening can be refused, and a window that stayed shut isn't filled.
    if (IsOpened()) LoadData(*order);
}

void QuestsInterface::OnOpen() {
    closeButton->AddListener({this, [this] { Close(); }});
}

void QuestsInterface::OnClose() {
    // OnOpen adds its listener at each opening; left in place, they would pile up.
    closeButton->RemoveAllListeners();
    takeRewardButton->RemoveAllListeners();
}

void QuestsInterface::LoadData(QuestActionsOrder& order) {
    // A tap during the filling would otherwise act on an allDone that isn't fully counted.
    takeRewardButton->RemoveAllListeners();
    StartRoutine(loading, Fill(&order));
    // A quest without a giver must not keep the figure of the one shown before.
    if (const EntityData* giver = order.OwnerQuest->GiverPrefab) mob->Init(giver->Prefab());
    else mob->Deinit();
}

// A quest may end at any moment, and its stages with it.
Routine QuestsInterface::Fill(Ref<QuestActionsOrder> order) {
    questActionsOrder = order;
    questItem->Clear();
    rewardsItem->Clear();
    titleText->SetText(order->OwnerQuest->Title.Text());
    descText->SetText(order->OwnerQuest->Description.Text());
    co_await NextFrame();

    int rows = 0;
    bool takesGoods = false;
    // One unfinished line turns this false for good: done, open, done gives false. An order
    // without lines counts as done.
    allDone = true;
    for (size_t stage = 0; order && stage < order->Acts.size(); ++stage) {
        const QuestActions* act = order->Acts[stage];
        if (!act) continue;
        for (const QuestActions::Objective& line : act->GetObjectives()) {
            questItem->GetItem<QuestLine>(rows++)->Init(line);
            allDone = allDone && line.IsComplete();
            // A single objective that takes goods is enough to change the reward's heading.
            takesGoods = takesGoods || (line.Owner && line.Owner->TakesGoods());
            co_await NextFrame();
        }
    }
    // The order went away while the rows were being built, so there is nothing left to show.
    if (!order) co_return Close();
    // Rows count from 0, so with three of them the last is number 2.
    if (rows > 0) questItem->GetItem<QuestLine>(rows - 1)->SetActiveDivider(false);
    rewardText->SetText(Language::Get(takesGoods ? "quest_in_return" : "quest_reward"));
    if (Text* caption = takeRewardButton->GetObject().GetComponentBelow<Text>())
        caption->SetText(Language::Get(allDone ? "take_reward" : "Ok"));
    takeRewardButton->OnClick.AddOnce<&QuestsInterface::OnTakeClicked>(this);
    co_await NextFrame();

    // The rows cover all stages, but the tiles show the active stage's reward; with none active
    // the list stays empty.
    if (const QuestActions* active = order ? order->Active() : nullptr) {
        int tiles = 0;
        for (const Item& item : active->GetReward()) rewardsItem->GetItem<ItemPrefab>(tiles++)->ShowCount(item);
    }
}

void QuestsInterface::OnTakeClicked() {
    Close();
    // Without isSkip, or with a line still open, the button merely closes the window.
    if (isSkip && allDone) GetReward();
}

void QuestsInterface::GetReward() {
    if (QuestManager* quests = QuestManager::Current()) quests->GetReward(questActionsOrder);
}
