/*
 * Keeps one order at a time for a creature that eats, from taking it out of the order book to
 * paying its rewards. TakeQuest accepts a premade order, while HoldNewQuest replaces whatever is
 * held and announces it through OnQuestNew. PlayComplete moves the items at once but stores their
 * visible effects in two stacks. A subscriber of OnPlayResult then plays the show and calls the
 * given callback, which releases the stacks and looks for the next order.
 */
#include "seasonal/winter/EntityGrot.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"
#include "quests/orders/TaskDatabase.h"
#include "quests/orders/Tasks.h"
#include "seasonal/winter/UIFeedGrot.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityGrot, generator, activatedQuest, acceptedItems)

void EntityGrot::Init() {
    map = GetData<ComponentMapObjectData>();
    // Without the map component there is nothing to subscribe the tap to, so Init stops with an
    // exception.
    if (!map) throw std::runtime_error(Format("The creature {0} needs a map component", Name()));
    Base::Init();
    map->OnSelectFirst.Add<&Self::OnTap>(this);
}

// What is still to be shown is in the storages already; the counters wait for it.
void EntityGrot::OnDestroy(bool isClearing) {
    Base::OnDestroy(isClearing);
    if (isClearing) return;
    ShowReturned();
    ShowReward();
}

QuestData* EntityGrot::ActivatedQuest() const { return activatedQuest; }
TaskData* EntityGrot::GetTaskGenerator() { return generator; }

bool EntityGrot::IsAwake() const {
    const QuestManager* quests = QuestHelpers::Quests(GetPlayer());
    return quests && quests->IsPlaying(activatedQuest);
}

// The quests asked here are the current player's, while IsAwake asks those of the owner.
bool EntityGrot::OnTap(bool) {
    const QuestManager* quests = QuestManager::Current();
    if (!quests || !quests->IsPlaying(activatedQuest)) return false;
    EntityWindowBase::Open<UIFeedGrot>(this);
    return true;
}

// Its orders

SharedOrder EntityGrot::MakeQuest() { return Tasks::Get(GetPlayer())->AddQuest(generator); }

// The order that it had goes back to the book, or nobody could fill it any more.
void EntityGrot::HoldNewQuest() {
    if (quest) Tasks::Get(GetPlayer())->QuestCancel(std::exchange(quest, nullptr));
    quest = MakeQuest();
    OnQuestNew(SharedOrder(quest));
}

void EntityGrot::OnViewEnable() {
    Base::OnViewEnable();
    // An awake creature gets a fresh order with each enabled view, even if it holds one already.
    // That differs from TakeQuest, which needs an empty place and a premade order.
    if (IsAwake()) HoldNewQuest();
}

bool EntityGrot::CanTakeQuest() const { return !quest && Tasks::Get(GetPlayer())->GotPremade(generator); }

void EntityGrot::TakeQuest() {
    if (CanTakeQuest()) HoldNewQuest();
}

void EntityGrot::OnAfterStateChanged(EntityState previous, EntityState taken) {
    Base::OnAfterStateChanged(previous, taken);
    if (taken == EntityState::QUEST) TakeQuest();
}

// Eating

void EntityGrot::PlayComplete() {
    // This copy keeps the order alive through the callbacks below, which may change the member.
    const SharedOrder order = quest;
    // Nothing is paid or shown unless the book accepts the completion.
    if (!order || order->Tasks.empty() || !Tasks::Get(GetPlayer())->QuestComplete(order)) return;
    const QuestTask& food = order->Tasks.front();
    const bool likes = ExList::Contains(acceptedItems, food.Data());

    // An earlier show may have been cut short.
    ShowReturned();
    // Both stacks are overwritten below, so effects left from an earlier meal must be played
    // first.
    ShowReward();
    std::ranges::copy_if(order->Rewards, std::back_inserter(rewardBuffer),
                         [](const auto& reward) { return bool(reward); });
    // Effects raised between Begin and End are kept as a stack, to be played when the show allows
    // it.
    PlayerItems::EffectDelayBegin();
    TakeReward();
    unshownReward = PlayerItems::EffectDelayEnd();
    if (!likes) {
        // It was in the storage a moment ago, however full that is.
        PlayerItems::EffectDelayBegin();
        PlayerItems::Get(GetPlayer())
            ->AddItem(food.Id(), food.Count(), ViewGameObject(), ProcessMethod::NoCheck, DisplayType::DoNotShow);
        unshownReturn = PlayerItems::EffectDelayEnd();
    }

    // ShowReturned may have run already in the middle of the show. Calling it again is harmless,
    // as its stack is empty by then.
    const Callback<> complete{this, [this] {
                                  ShowReturned();
                                  ShowReward();
                                  TakeQuest();
                              }};
    // Asked before the event is raised, so that a subscriber coming or going during the call
    // doesn't change the answer.
    const bool isShown = !OnPlayResult.IsEmpty();
    OnPlayResult(likes, food, complete);
    if (quest == order) quest = nullptr;
    // With no subscriber nobody else would call it. The place for the order has been cleared by
    // now, so TakeQuest can fill it.
    if (!isShown) complete();
}

void EntityGrot::TakeReward() {
    // The buffer is emptied before the first item is added, so no reward can be paid from it
    // twice.
    for (const QuestReward& reward : std::exchange(rewardBuffer, {}))
        PlayerItems::Get(GetPlayer())
            ->AddItem(reward.Id(), reward.Count(), ViewGameObject(), ProcessMethod::NoCheck,
                      GetRewardVisibility(reward));
}

DisplayType EntityGrot::GetRewardVisibility(const QuestReward& reward) const {
    // A hidden reward pops up, unless it is experience. One with any other visibility, such as
    // Normal, gets DoNotShow.
    const bool popsUp = reward->Visibility == QuestRewardVisibility::Hidden && reward.Id() != Item::ExperienceID();
    return popsUp ? DisplayType::Popup : DisplayType::DoNotShow;
}

void EntityGrot::ShowReturned() { PlayerItems::EffectDelayExecute(std::exchange(unshownReturn, {})); }
void EntityGrot::ShowReward() { PlayerItems::EffectDelayExecute(std::exchange(unshownReward, {})); }
