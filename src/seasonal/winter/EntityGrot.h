#pragma once

#include "quests/ITaskUser.h"
#include "state/entities/EntityBase.h"
#include "state/items/PlayerItems.h"

class ComponentMapObjectData;
class QuestData;

// The creature in the grotto. It sleeps until its quest plays, and then asks for one thing to eat after the other. What
// it doesn't like it spits out again, and pays for all the same. Items change hands at once; what is seen of that waits
// for the show in which it eats.
class EntityGrot : public EntityBase, public ITaskUser {
    OBJECT(EntityGrot, EntityBase)
public:
    Event<const SharedOrder&> OnQuestNew;
    // Whether it likes what it was fed, and what ends the show. Without a subscriber nothing is shown.
    Event<bool, const Item&, const Callback<>&> OnPlayResult;

    const SharedOrder& Quest() const { return quest; }
    void SetQuest(SharedOrder value) { quest = std::move(value); }
    // Its quest plays, for the owner.
    bool IsAwake() const;
    QuestData* ActivatedQuest() const;

    bool OnTap(bool isOwn);
    SharedOrder MakeQuest();
    bool CanTakeQuest() const;
    // Only a premade one.
    void TakeQuest();

    // The order has been paid.
    void PlayComplete();
    // The moment at which it spits out what it doesn't like.
    void ShowReturned();

    TaskData* GetTaskGenerator() override;
    std::vector<SharedOrder> GetTasks() override { return {quest}; }

protected:
    void Init() override;
    void OnDestroy(bool isClearing) override;
    void OnViewEnable() override;
    void OnAfterStateChanged(EntityState previous, EntityState taken) override;

    virtual void TakeReward();
    virtual DisplayType GetRewardVisibility(const QuestReward& reward) const;

private:
    void HoldNewQuest();
    void ShowReward();

    Ref<TaskData> generator;
    Ref<QuestData> activatedQuest;
    std::vector<Ref<ItemData>> acceptedItems;

    SharedOrder quest;
    std::vector<QuestReward> rewardBuffer;
    PlayerItems::EffectStack unshownReward, unshownReturn;
    // The entity's own component, which stays readable as long as it does.
    ComponentMapObjectData* map = nullptr;
};
