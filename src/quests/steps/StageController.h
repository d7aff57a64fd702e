#pragma once

#include "quests/steps/ITutorialStageController.h"
#include "quests/steps/UndoList.h"

// What runners and branches share: the list of steps, and the place in it.
class StageController : public ITutorialStageController {
public:
    // Where data names none, those of the object's children in their order.
    std::vector<Ref<TutorialStage>> Stages;

    std::vector<ITutorialStage*> GetStages() const override;
    TutorialStage* CurrentStage() const override;
    // -1 while idle.
    int StageIndex() const { return stageIndex; }
    UndoList& Undo() override { return undo; }

protected:
    // Steps and listeners may stop, redirect or destroy their owner from inside any call. So each move of the owner
    // takes a turn, and is given up once another has taken one.
    using Turn = uint32_t;
    Turn TakeTurn() { return ++turn; }
    bool Holds(Turn taken) const { return taken == turn; }

    int IndexOf(const TutorialStage* stage) const;
    int SumOfCosts() const;
    void AdoptChildren(const SceneObject& object);
    void LinkStages();
    void ResetStages(int from = 0);
    // Makes it the current one, and has it and all later ones played anew.
    void Rewind(const TutorialStage* to);
    // Lifts the restrictions and permissions under itself, and runs its undo list. First the same for the branches
    // below, since some are never ended.
    void Release();

    int stageIndex = -1;

private:
    UndoList undo;
    Turn turn = 0;
};
