#pragma once

#include "town/land/EntityLandDweller.h"

class TownUnit;
class Unit;

// Grazes on land that can be bought next: it walks to a cell, rests there, and walks to another.
class EntityAreaAnimal : public EntityLandDweller {
    OBJECT(EntityAreaAnimal, EntityLandDweller)
public:
    static constexpr float GrazingSpeed = 0.3f, MovingSpeed = 0.8f;

    // Without a cell to go to, or while it can't walk, it rests first.
    void MoveStart(float speed);
    void MoveStop();
    // It goes there at once, and faster.
    void ChangeArea(Area& newArea);

protected:
    void Init() override;
    void OnViewEnable() override;
    void OnViewDisable() override;
    virtual void OnStop(Unit& stopped);

private:
    void ApplyOnStop();
    void DisapplyOnStop();
    Node* DrawNode() const;
    Routine WaitAndStart();

    Ref<TownUnit> unit;
    Node* curNode = nullptr;  // the last that it was sent to; only compared
    bool onStopApplied = false;
    RoutineHandle resting;
};
