/*
 * Completes once the current player holds Count of the item, looking at the start if
 * instantComplete is set, and after updates of that item at home.
 */
#include "game_steps/progress/TutorialConditionsOnItemCollected.h"

#include "core/text/ShortNumbers.h"
#include "engine/object/Fields.h"
#include "state/items/ItemData.h"

FIELDS(TutorialConditionsOnItemCollected, ItemData, Count, instantComplete)
CONSTANTS(TutorialConditionsOnItemCollected, Name)

std::string TutorialConditionsOnItemCollected::Autoname() const {
    return Format("Item Collected: {0} x {1}", ItemData ? ItemData->Name() : "None", ToStringShortened(Count));
}

bool TutorialConditionsOnItemCollected::IsHeld() const {
    const PlayerItems* items = PlayerItems::Current();
    // Serves as the test for holding enough; nothing is taken.
    return ItemData && items && items->CanRemoveItem(ItemData->id, Count);
}

void TutorialConditionsOnItemCollected::Begin() {
    Listen<&Self::OnItemUpdated>(PlayerItems::ItemUpdatedEventEndGlobal);
    if (instantComplete && IsHeld()) Complete();
}

void TutorialConditionsOnItemCollected::OnItemUpdated(Player&, int id, double change, SceneObject*, DisplayType, bool) {
    // Without instantComplete a gain has to come: with Count 5 and 8 held, the step waits until a
    // ninth arrives.
    if ((change > 0 || instantComplete) && Player::IsAtHome() && ItemData && id == ItemData->id && IsHeld()) Complete();
}
