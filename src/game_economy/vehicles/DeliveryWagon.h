#pragma once

#include "core/text/StringHashed.h"
#include "game_economy/vehicles/GroundShadows.h"
#include "state/items/PlayerItems.h"
#include "town/vehicles/Vehicle.h"

namespace Engine {
class Animator;
}
class EntityBoard;

// An order board's wagon, drawn by horses. It takes its load, walks off and runs, and the other way round on its way
// home. Where pay waits to be collected, that is in its bag, from which the coins fly.
class DeliveryWagon : public Vehicle {
    OBJECT(DeliveryWagon, Vehicle)
public:
    // None when it serves something else.
    EntityBoard* Owner() const;

    // As it stands at home; on its way nothing changes.
    void SetStayAnim(bool playPuff = true);

    void Init(EntityBase* entity, EntityData& kind) override;
    void SummonInstant() override;
    void OnWake() override;

protected:
    using Vehicle::OnMove;
    Routine StartPathPrepareRoutine(SharedPath data) override;
    void OnPathBegin(const PathData& data) override;
    void OnMove(SceneObject& moved, Vector3 previous, Vector3 current, Quaternion rotation) override;
    void OnAway() override;
    void OnReturn() override;

private:
    void DoBeforeCollect() { PlayerItems::EffectDelayBegin(); }
    void OnCollected(bool collected);
    Routine PlayCollectRoutine(PlayerItems::EffectStack gains);
    Routine PlayGoldAppearing();
    Routine PlayGoAnimations();
    Routine PlayGoBackAnimations();

    void Play(const StringHashed& wagonState, const StringHashed& horseState);
    void FadeHorses(const StringHashed& state, float seconds);
    // What is left of the wagon's present state.
    float RestOfState() const;
    Vector3 BagPosition() const;

    std::vector<Ref<SpriteRenderer>> shadows;
    Ref<SceneObject> readyEffect, bag;
    Ref<Animator> wagonAnimator;
    StringHashed animGiveWagon = "stay_give", animIdle = "stay_1", animWaitCollectWagon = "stay_product";
    StringHashed animMoveInWagon = "go_back", animMoveOutWagon = "go";
    StringHashed animRunInWagon = "run_back", animRunOutWagon = "run", animStartWagon = "stay_takes";
    std::vector<Ref<Animator>> horses;
    StringHashed animGoHorse = "go", animRunHorse = "run", animStayHorse = "stay_1";
    StringHashed animGiveHorse = "stay_give", animTakeHorse = "stay_take";

    GroundShadows groundShadows;
    RoutineHandle legAnimations;
};
