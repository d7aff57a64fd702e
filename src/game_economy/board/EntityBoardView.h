#pragma once

#include "engine/scene/Component.h"
#include "state/entities/IEntityView.h"
#include "state/items/PlayerItems.h"

namespace Engine {
class Animator;
}
class BoardTaskView;
class EntityBoard;

// On the root of an order board's view: a picture for each order, and a driver, who stands before the board, vanishes
// when an order is delivered, and is back once its pay has been collected. He needs free ground 4 cells to the north.
class EntityBoardView : public Component, public IEntityView {
    OBJECT(EntityBoardView, Component)
public:
    EntityData* DriverData() const { return driverKind; }
    EntityBase* Driver() const { return shownDriver; }

    void Init(EntityBase* entity, EntityData& kind) override;

    void Refresh();
    // As it stands idle, with or without pay to collect.
    void ChangeStayAnimation();

    Vector3 GetDriverPosition() const;
    // Shows the driver, who is made if there is none yet.
    void CreateDriver();
    void RemoveDriverView();

private:
    // Every entity that comes and goes.
    void SaveDriver(EntityBase& entity);
    void RemoveDriver(EntityBase& entity, bool isClearing);
    // Whether he may be seen.
    bool DisableDriver(EntityBase& entity);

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
    bool ShowDriver();

    std::vector<Ref<BoardTaskView>> tasks;  // in the order of the board's places
    Ref<Animator> animator;
    int driver = -1;  // the id of his kind

    Ref<EntityBoard> owner;
    Ref<EntityData> driverKind;
    Ref<EntityBase> shownDriver;
    bool isDriverAway = false;
};
