#include "game_steps/progress/TutorialConditionFewSeeds.h"

#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "entities/producers/SeedReminder.h"
#include "quests/steps/Tutorial.h"
#include "quests/steps/Tutorials.h"
#include "state/items/PlayerItems.h"

FIELDS(TutorialConditionFewSeeds, Seeds)
CONSTANTS(TutorialConditionFewSeeds, Name)

// The scene outlives the profile's loads, and every way home from a friend is one.
bool TutorialConditionFewSeeds::HasHelped() {
    const int played = Tutorials::PlayCount(dynamic_cast<const Tutorial*>(Root()));
    if (!playedBefore) playedBefore = played;
    return played > *playedBefore;
}

void TutorialConditionFewSeeds::Begin() {
    if (HasHelped()) return;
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
