#pragma once

#include "entities/characters/TutorialActionMoveReactor.h"
#include "state/entities/EntityBase.h"

// Passes by in a cutscene, which moves it; the move itself asks nothing more of it.
class EntitySubmarine : public EntityBase, public TutorialActionMoveReactor {
    OBJECT(EntitySubmarine, EntityBase)
public:
    void TutorialMoveBegin() override {}
    void TutorialMoveEnd() override {}
};
