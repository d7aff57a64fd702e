#pragma once

#include "core/formulas/Expression.h"
#include "town/vehicles/Vehicle.h"
#include "world/map/IClickable.h"

namespace Engine {
class Animator;
class ParticleSystem;
}
class Carriage;
class EntityNPC;
class EntityTouristController;

// Brings the tourists, and takes them in and lets them out. Its carriages trail it on their own, so they stand under
// an object that doesn't move with it.
class Train : public Vehicle, public IClickable {
    OBJECT(Train, Vehicle)
public:
    EntityTouristController* Owner() const;
    const std::vector<Ref<Carriage>>& Carriages() const { return carriages; }

    void Init(EntityBase* entity, EntityData& kind) override;
    // As many as the formula says.
    void InitCarriages(bool animated = true);
    void SetCarriageCount(int count, bool animated);
    // Whether that changed anything.
    bool EnableCarriage(int index, bool enabled, bool playPuff);
    void ResetCarriagePositions();
    // As on the centre itself. On a friend's farm, and while it travels, nothing happens.
    void OnTap() override;

    void OnWake() override;

protected:
    using Vehicle::OnMove;
    Routine StartPathPrepareRoutine(SharedPath data) override;
    void OnPathBegin(const PathData& data) override;
    void OnMove(SceneObject& moved, Vector3 previous, Vector3 current, Quaternion rotation) override;
    void OnAway() override;
    void OnReturn() override;

private:
    Carriage* CarriageAt(int index) const;
    Carriage* MakeCarriage(int index);
    Vector3 PlaceOf(int index) const;
    Routine SetCountRoutine(int count);
    void OnTouristCreated(EntityNPC& npc);
    void OnTouristDestroyed(EntityNPC& npc);
    // None for somebody who isn't the centre's.
    Carriage* AnyCarriageFor(const EntityNPC& npc) const;
    void SetMoving(bool moving);

    Ref<Animator> anim;              // the locomotive's
    float animatorSpeedPerUnit = 1;  // units a second at which it runs at its own pace
    Ref<SceneObject> trainView;      // seen only from its setting out to its end
    std::vector<Ref<ParticleSystem>> particles, disappearParticles, effecstArrival;
    Expression CarriageCount = "1 + Ceil(C/3)";  // of C, how many tourists it brings
    Ref<SceneObject> CarriageParent, CarriageFollowPoint;
    Ref<Carriage> defaultCarriage;
    Vector3 carriageSpacing{1, 0, 0};

    std::vector<Ref<Carriage>> carriages;
    float spacingLength = 1;
    RoutineHandle countRoutine;
};
