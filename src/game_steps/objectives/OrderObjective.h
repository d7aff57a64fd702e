#pragma once

#include "game_steps/objectives/CountingObjective.h"
#include "quests/orders/QuestInfo.h"

class EntityBase;
class Tasks;

// The base of objectives that count filled orders. They are ready while the player holds what an open one asks for.
class OrderObjective : public CountingObjective {
    OBJECT(OrderObjective, CountingObjective)
public:
    int Count = 1;

    // Whoever gives such orders.
    void Show() override;

protected:
    // Which orders count, by their kind; it may be none.
    virtual bool Accepts(const TaskData* generator) const = 0;

    void StartListening() override;

    // The first that is seen and gives such orders; none when there is nobody.
    EntityBase* FindSource() const;
    // After the orders have changed.
    void LookAnew();

private:
    int Goal() const override { return Count; }
    void OnOrderComplete(Tasks& book, const SharedOrder& order);
    void OnOrderChange(Tasks& book, const SharedOrder& order);
    void OnBookUpdate();
    void OnItemChanged(int itemId, double, SceneObject*);
    void LookAnewNextFrame();
    void RefreshReady();

    std::optional<std::vector<SharedOrder>> targetQuests;  // the open orders that count, until they change
};
