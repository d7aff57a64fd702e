/*
 * Listens to purchases from Begin on, and completes when the good's tag equals bundle exactly;
 * earlier purchases aren't looked up.
 */
#include "game_steps/progress/TutorialConditionBundleByed.h"

#include "engine/object/Fields.h"
#include "services/bank/VirtualGood.h"

FIELDS(TutorialConditionBundleByed, bundle)
CONSTANTS(TutorialConditionBundleByed, Name)

void TutorialConditionBundleByed::Begin() { Listen<&Self::OnPurchased>(VirtualGood::OnGlobalPurchased); }

void TutorialConditionBundleByed::OnPurchased(VirtualGood& good) {
    if (good.Tag == bundle) Complete();
}
