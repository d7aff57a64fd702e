#pragma once

#include "game_economy/board/OrdersView.h"
#include "state/items/PlayerItems.h"

namespace Engine {
class Animator;
}
class EntityBoard;

// On the root of an order board's view. The driver vanishes when an order is delivered, and is back once its pay has
// been collected.
class EntityBoardView : public OrdersView {
    OBJECT(EntityBoardView, OrdersView)
public:
    void Init(EntityBase* entity, EntityData& kind) override;

    void Refresh();
    // As it stands idle, with or without pay to collect.
    void ChangeStayAnimation();

protected:
    bool MayDriverStay() const override;

private:
    void OnOpened();
    void DoBeforeCollect();
    void OnCollected(bool success);
    Routine Collect(PlayerItems::EffectStack gains);
    void OnQuestComplete();
    void OnReturnEvent();
    void PlayAdsEffect(const Callback<>& action);

    // A wagon brings the pay in its own bag, and shows the gains.
    bool IsPaidFromWagon() const;
    void FadeTo(std::string_view state);

    Ref<Animator> animator;

    Ref<EntityBoard> owner;
};
