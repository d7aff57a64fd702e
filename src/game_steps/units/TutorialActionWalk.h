#pragma once

#include "quests/steps/TutorialStage.h"

class Unit;

// The base of the steps that set the units of their targets walking: first the entities, then the other objects.
class TutorialActionWalk : public TutorialAction {
    OBJECT(TutorialActionWalk, TutorialAction)
public:
    bool FirstTargetOnly = true;  // of those that have a unit
    bool WaitForComplete = true;

protected:
    void Begin() override;

    virtual void BeforeMoving(EntityBase& /*entity*/) {}
    // False when the unit refuses.
    virtual bool SetWalking(Unit& /*unit*/) { return false; }
    // For subscribers of its stop event: it won't go on by itself.
    static bool IsWalkOver(const Unit& unit);

private:
    void MoveTargets();
    // Whether the object has a unit.
    bool Move(SceneObject* object);
    void StopChecker(Unit& unit);

    std::vector<Ref<Unit>> waitList;
    bool isSendingOff = false;
};
