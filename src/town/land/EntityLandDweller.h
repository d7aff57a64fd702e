#pragma once

#include "entities/repair/EntityTemporary.h"

class Area;
class Node;

// The base of those who live on land that is for sale. When it opens, they vanish in a puff.
class EntityLandDweller : public EntityTemporary {
    OBJECT(EntityLandDweller, EntityTemporary)
public:
    Area* GetArea() const { return area; }
    void SetArea(Area* value) { area = value; }

    void Check(Area&, bool unlocked);
    // The cells on which nothing stands, and which nothing hides.
    static std::vector<Node*> FreeNodes(Area& area);

protected:
    void Init() override;
    void OnViewEnable() override;
    void OnViewDisable() override;

private:
    Routine WaitAndDestroy();

    Ref<Area> area;
    // On the entity: whatever ends its other routines must not keep it on open land.
    RoutineHandle vanishing;
};
