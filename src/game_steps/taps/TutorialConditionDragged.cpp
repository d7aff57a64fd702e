/*
 * Counts the drags that feed sheets report and completes once enough in a row had the wanted
 * outcome.
 */
#include "game_steps/taps/TutorialConditionDragged.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"
#include "windows/recipes/UIFeedBase.h"

FIELDS(TutorialConditionDragged, Behaviour, Basket, InVain, Times)
CONSTANTS(TutorialConditionDragged, Name)

void TutorialConditionDragged::Begin() {
    inRow = 0;
    Listen<&Self::OnDragged>(UIFeedBase::OnDragged);
}

void TutorialConditionDragged::OnDragged(UIFeedBase& sheet, int tile, bool hasReached) {
    const EntityBase* target = sheet.Target();
    if (!target || !Behaviour || !target->DynamicType().IsA(*Behaviour.Type())) return;
    if ((tile == UIFeedBase::BasketId) != Basket) return;
    // With InVain false and Times 2, the outcomes reached, missed, reached, reached count 1, 0, 1,
    // 2.
    inRow = hasReached != InVain ? inRow + 1 : 0;
    if (inRow >= Times) Complete();
}
