#pragma once

#include "entities/characters/TutorialActionMoveReactor.h"
#include "state/entities/EntityBase.h"

// Stands over the view in a cutscene, which moves it; the move itself asks nothing more of it.
class EntityCameraMask : public EntityBase, public TutorialActionMoveReactor {
    OBJECT(EntityCameraMask, EntityBase)
public:
    void TutorialMoveBegin() override {}
    void TutorialMoveEnd() override {}
};
