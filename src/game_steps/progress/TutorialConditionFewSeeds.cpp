#include "game_steps/progress/TutorialConditionFewSeeds.h"

#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "entities/producers/SeedReminder.h"
#include "state/items/PlayerItems.h"

FIELDS(TutorialConditionFewSeeds, Seeds)
CONSTANTS(TutorialConditionFewSeeds, Name)

void TutorialConditionFewSeeds::Begin() {
    Listen<&Self::CheckLater>(PlayerItems::ItemsUpdatedEventGlobal);
    Check();
}

// Those that are being sown have left the store, and are not yet in the field.
void TutorialConditionFewSeeds::CheckLater() {
    Delay::Call({&ThisTurn(), [this] { Check(); }});
}

void TutorialConditionFewSeeds::Check() {
    if (Player::IsAtHome() && SeedReminder::LeavesTooFew(Item(Seeds.Get(), 0))) Complete();
}
