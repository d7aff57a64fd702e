#pragma once

#include "core/data/TypeSerialized.h"
#include "quests/steps/TutorialStage.h"

class UIFeedBase;

// Waits until the player has dragged a tile of the sheet of such a thing so many times in a row, and always done
// something with it, or always in vain.
class TutorialConditionDragged : public TutorialCondition {
    OBJECT(TutorialConditionDragged, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/Dragged";

    TypeSerialized Behaviour;  // of what the sheet was opened for
    bool Basket = false;       // the tile that gathers, or strokes; else any other
    bool InVain = false;
    int Times = 1;

protected:
    void Begin() override;

private:
    void OnDragged(UIFeedBase& sheet, int tile, bool hasReached);

    int inRow = 0;
};
